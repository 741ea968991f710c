#include "abilities/loot/ClaimedReward.h"
#include "core/ui/ImageExtensions.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/ScrollView.h"
#include "inventory/IInventoryController.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "offers/passes/BattlePassService.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/ProgressBarWidget.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// What one pass gives for one level.
class BattlePassRewardSlotWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(BattlePassRewardSlotWidget, ScreenWidget)
    FIELD(eng::Handle<ItemSlotWidget>, m_SimpleRewardSlot);
    FIELD(eng::Handle<GuiButton>, m_Button); // over the slot, while there is something to claim
    FIELD(eng::Handle<eng::Object>, m_LockGroup); // the pass itself isn't held
    FIELD(eng::Handle<eng::Object>, m_CheckMarkGroup);
    FIELD(eng::Handle<eng::Object>, m_NotificationGroup);
    BattlePassVendorSettingId m_Vendor;
    BattlePassSettingId m_Pass;
    int m_Level = 0;

public:
    void Show(const BattlePassVendorSettingId& vendor, const BattlePassSettingId& pass, int level)
    {
        m_Vendor = vendor;
        m_Pass = pass;
        m_Level = level;
        const InventoryItemCreateData& reward = pass->m_Rewards[static_cast<size_t>(level)];
        object().setActive(!reward.Sid.IsEmpty());
        if (reward.Sid.IsEmpty())
            return;
        m_SimpleRewardSlot->SetItem(reward);
        const auto& passes = Service<BattlePassService>();
        const RewardState state = passes.GetSlotState(vendor, pass, level);
        m_LockGroup->setActive(!passes.IsPassUnlocked(pass));
        m_CheckMarkGroup->setActive(state == RewardState::Claimed);
        m_NotificationGroup->setActive(state == RewardState::ReadyToClaim);
        m_Button->object().setActive(state == RewardState::ReadyToClaim);
    }

private:
    void Initialize(IContext&) override
    {
        m_Button->SetListener({this, &BattlePassRewardSlotWidget::OnClicked});
    }
    void OnClicked()
    {
        ShowClaimed(Context(), Service<BattlePassService>().ClaimReward(m_Vendor, m_Pass, m_Level),
            object().position());
    }
};

/// One level of a season, with what each pass gives for it.
class BattlePassPanelWidget final : public ScreenWidget {
    DESCRIBED(BattlePassPanelWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_LevelText);
    FIELD(eng::Handle<eng::Object>, m_LevelFull); // reached
    FIELD(eng::Handle<eng::Object>, m_CurrentGroup); // the present one
    FIELD(std::vector<eng::Handle<BattlePassRewardSlotWidget>>, m_Rewards); // by pass

public:
    void Show(const BattlePassVendorSettingId& vendor, int level, int current)
    {
        m_LevelText->SetText(std::to_string(level + 1));
        m_LevelFull->setActive(level <= current);
        m_CurrentGroup->setActive(level == current);
        for (size_t pass = 0; pass < m_Rewards.size(); ++pass)
            m_Rewards[pass]->Show(vendor, vendor->m_BattlePasses.at(pass), level);
    }
};

/// Opens one season, where several run at once.
class BattlePassTabWidget final : public ScreenWidget {
    DESCRIBED(BattlePassTabWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Object>, m_Open);
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(std::vector<eng::Handle<TextHandler>>, m_Names); // closed and open
    FIELD(eng::Handle<eng::Object>, m_Notification);
    BattlePassVendorSettingId m_Vendor;

public:
    void Show(const BattlePassVendorSettingId& vendor, bool isOpen)
    {
        m_Vendor = vendor;
        const auto& passes = Service<BattlePassService>();
        for (const auto& name : m_Names)
            name->SetText(passes.GetSeasonName(vendor));
        eng::detach(LoadSprite(m_Icon, vendor->m_Icon));
        m_Open->setActive(isOpen);
        m_Notification->setActive(!isOpen && passes.HasRewardsToClaim(vendor)); // else a button says so
    }
    eng::Notice<const BattlePassVendorSettingId&> Clicked;

private:
    void created() override { m_Button->SetListener({this, &BattlePassTabWidget::OnClicked}); }
    void OnClicked() { Clicked.tell(m_Vendor); }
};

/// The tower of a season: its levels, the highest on top, with the rewards of two passes beside them.
class BattlePassScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(BattlePassScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_PassName); // of the only season; several have tabs in its place
    FIELD(eng::Handle<eng::Object>, m_TabsRoot);
    FIELD(eng::Handle<BattlePassTabWidget>, m_BattlePassTabTemplate); // what each of them is a copy of
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);
    FIELD(eng::Handle<eng::Image>, m_ProgressIcon);
    FIELD(eng::Handle<ProgressBarWidget>, m_ProgressBar);
    FIELD(eng::Handle<TextHandler>, m_ProgressText);
    FIELD(eng::Handle<TextHandler>, m_NextLevelText);
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<BattlePassPanelWidget>, m_BattlePassPanelWidget); // what each level is a copy of
    FIELD(eng::Handle<eng::Object>, m_Buttons); // around these two
    FIELD(float, m_ButtonsHeight) = 0; // that the levels leave them
    FIELD(eng::Handle<GuiButton>, m_ClaimButton);
    FIELD(eng::Handle<PayButtonWidget>, m_BuyButton); // the first pass that isn't held
    FIELD(
        eng::Handle<GuiButton>, m_ManualResetButton); // once all is claimed, where the levels may begin anew
    FIELD(eng::Handle<eng::Object>, m_ManualResetGroup); // on it, where they also do so by themselves
    FIELD(eng::Handle<TimerWidget>, m_ManualResetTimer); // until then
    BattlePassVendorSettingId m_Vendor; // none: no season has begun

    void Initialize(IContext&) override
    {
        m_ClaimButton->SetListener({this, &BattlePassScreen::OnClaimAll});
        m_ManualResetButton->SetListener({this, &BattlePassScreen::OnManualReset});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        const auto running = Service<BattlePassService>().GetRunning();
        m_Vendor = running.empty() ? BattlePassVendorSettingId() : running.back();
        return eng::finished();
    }
    void OnShow(bool) override
    {
        Follow(Service<BattlePassService>().Changed, {this, &BattlePassScreen::Refresh});
        Follow(InventoryMessages::ITEM_CHANGE, {this, &BattlePassScreen::Refresh}); // the pass may have come
        if (HasJustCome())
            ScrollToLevel();
    }

    void Open(const BattlePassVendorSettingId& vendor)
    {
        m_Vendor = vendor;
        Refresh();
        ScrollToLevel();
    }

    void Refresh()
    {
        const auto& passes = Service<BattlePassService>();
        const BattlePassVendorData* season = passes.GetSeason(m_Vendor);
        if (!season)
            return;
        ShowTabs();
        const int count = m_Vendor->GetMaxLevel(), current = season->GetKnownLevel();
        m_TimerWidget->SetEndTime(season->ResetTime);
        m_TimerWidget->object().setActive(season->ResetTime != eng::DateTime::max());
        const std::vector<BattlePassPanelWidget*> rows = PopulateChildWidgets(
            *m_Content, *m_BattlePassPanelWidget, static_cast<size_t>(count), Widgets(), Surplus::Hide);
        for (int i = 0; i < count; ++i)
            rows[static_cast<size_t>(i)]->Show(m_Vendor, count - 1 - i, current);
        ShowProgress(*season);
        const bool hasRewards = passes.HasRewardsToClaim(m_Vendor);
        const ShopProductSettingsId forSale = GetPassForSale();
        const bool canReset = !hasRewards && passes.CanUserManualReset(m_Vendor);
        m_Buttons->setActive(hasRewards || !forSale.IsEmpty() || canReset);
        auto& list = eng::Rectangle::require(m_ScrollRect->object());
        list.setOffsets({list.offsetMin().x, m_Buttons->isActive() ? m_ButtonsHeight : 0}, list.offsetMax());
        // It stays, or the offer would spread under the finger that has just claimed something.
        m_ClaimButton->object().setActive(hasRewards || (!forSale.IsEmpty() && !canReset));
        m_ClaimButton->setInteractable(hasRewards);
        m_BuyButton->SetProduct(forSale);
        m_ManualResetButton->object().setActive(canReset);
        m_ManualResetGroup->setActive(season->ManualResetTime != eng::DateTime::min());
        m_ManualResetTimer->SetEndTime(season->ManualResetTime);
    }

    void ShowTabs()
    {
        const auto& passes = Service<BattlePassService>();
        const std::vector<BattlePassVendorSettingId> running = passes.GetRunning();
        const bool isOnly = running.size() == 1;
        m_PassName->SetText(isOnly ? passes.GetSeasonName(m_Vendor) : "");
        const std::vector<BattlePassTabWidget*> tabs = PopulateChildWidgets(
            *m_TabsRoot, *m_BattlePassTabTemplate, isOnly ? 0 : running.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < tabs.size(); ++i) {
            tabs[i]->Show(running[i], running[i] == m_Vendor);
            tabs[i]->Clicked.clear();
            tabs[i]->Clicked.add({this, &BattlePassScreen::Open});
        }
    }

    void ShowProgress(const BattlePassVendorData& season)
    {
        const int level = season.GetKnownLevel(), cost = m_Vendor->m_LevelDatas[static_cast<size_t>(level)];
        const bool isLast = level + 1 >= m_Vendor->GetMaxLevel();
        const int shown = isLast ? cost : std::min(season.Progress.Count, cost);
        eng::detach(LoadSprite(m_ProgressIcon, m_Vendor->m_Icon));
        m_ProgressBar->SetProgress(static_cast<float>(shown) / static_cast<float>(std::max(1, cost)));
        m_ProgressText->SetText(isLast ? "" : std::to_string(shown) + " / " + std::to_string(cost));
        m_NextLevelText->SetText(std::to_string(std::min(level + 2, m_Vendor->GetMaxLevel())));
    }

    ShopProductSettingsId GetPassForSale() const
    {
        for (const BattlePassSettingId& pass : m_Vendor->m_BattlePasses)
            if (!Service<BattlePassService>().IsPassUnlocked(pass))
                return pass->m_ShopProduct;
        return {};
    }

    void ScrollToLevel()
    {
        const BattlePassVendorData* season = Service<BattlePassService>().GetSeason(m_Vendor);
        if (!season)
            return;
        eng::Canvases::current().layoutNow(m_ScrollRect->content());
        const float last = static_cast<float>(std::max(1, m_Vendor->GetMaxLevel() - 1));
        m_ScrollRect->setNormalisedPosition({0, static_cast<float>(season->GetKnownLevel()) / last});
    }

    void OnClaimAll()
    {
        ShowClaimed(Context(), Service<BattlePassService>().ClaimAllRewards(m_Vendor),
            m_ClaimButton->object().position());
    }
    void OnManualReset() { eng::detach(AskAndReset()); }
    eng::Task<> AskAndReset()
    {
        const eng::CancelToken life = eng::life(*this);
        const bool isSure = co_await AskPlayer(Service<ISceneryService>(),
            Settings<GameScenerySettingCollection>().ConfirmDefaultButtonsScenery,
            m_Vendor->m_ResetMessage.GetTranslation());
        life.throwIfCancelled();
        auto& passes = Service<BattlePassService>();
        if (isSure && passes.CanUserManualReset(m_Vendor)) // else a new season has begun meanwhile
            passes.ResetManually(m_Vendor);
    }
};

/// Whether there is something to claim, of this season or of those that are over.
class ConditionBattlePassReward final : public Condition {
    DESCRIBED(ConditionBattlePassReward, Condition)
    FIELD(bool, m_OfEndedSeasons) = false;

    bool Holds(const IContext& context) const override
    {
        return m_OfEndedSeasons ? context.Service<BattlePassService>().HasUnclaimedRewards()
                                : context.Service<BattlePassService>().HasAnyRewardsToClaim();
    }
};

class ConditionBattlePassActive final : public Condition {
    DESCRIBED(ConditionBattlePassActive, Condition)
    FIELD(BattlePassVendorSettingId, m_Vendor);

    bool Holds(const IContext& context) const override
    {
        return context.Service<BattlePassService>().GetSeason(m_Vendor) != nullptr;
    }
};

} // namespace Corvane
