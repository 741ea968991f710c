#include "abilities/loot/ChestService.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/ScrollView.h"
#include "framework/IContext.h"
#include "inventory/CurrencyFlyoverService.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "quests/screens/QuestBigRewardWidget.h"
#include "quests/screens/QuestTabWidget.h"
#include "quests/screens/SimpleQuestWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// The player's quests, a tab for each kind of them.
class QuestScreen final : public SimpleScreen, public IStarteableWithContext {
    DESCRIBED(QuestScreen, SimpleScreen)
    FIELD(std::vector<eng::Handle<QuestTabWidget>>, m_Tabs);
    FIELD(eng::Handle<QuestBigRewardWidget>, m_QuestBigRewardWidget);
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);
    FIELD(eng::Handle<eng::Object>, m_TimerGroup); // hidden for quests that stay
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<SimpleQuestWidget>, m_SimpleQuestWidget); // what each row is a copy of
    FIELD(ScenerySettingId, m_RewardScenery); // for all but chests, which open
    QuestSystemService* m_QuestSystemService = nullptr;
    IQuestNavigationService* m_QuestNavigationService = nullptr;
    ChestService* m_ChestService = nullptr;
    CurrencyFlyoverService* m_CurrencyFlyoverService = nullptr;
    ISceneryService* m_SceneryService = nullptr;
    eng::Handle<QuestTabWidget> m_OpenTab;
    bool m_IsOutdated = false;

    void OnStart(IContext& context) override
    {
        m_QuestSystemService = context.Services().Require<QuestSystemService>();
        m_QuestNavigationService = context.Services().Require<IQuestNavigationService>();
        m_ChestService = context.Services().Require<ChestService>();
        m_CurrencyFlyoverService = context.Services().Require<CurrencyFlyoverService>();
        m_SceneryService = context.Services().Require<ISceneryService>();
        m_QuestSystemService->Changed.add({this, &QuestScreen::OnChanged});
        m_QuestBigRewardWidget->Clicked.add({this, &QuestScreen::OnClaimBigReward});
        for (const auto& tab : m_Tabs)
            tab->Clicked.add({this, &QuestScreen::Open});
    }

    /// Where a reward waits, or else the first one.
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        for (const auto& tab : m_Tabs)
            tab->Refresh();
        const auto isOpen = [](const auto& tab) { return tab->Vendor() != nullptr; };
        const auto hasReward
            = [](const auto& tab) { return tab->Vendor() && tab->Vendor()->GetClaimableCount() > 0; };
        auto tab = std::ranges::find_if(m_Tabs, hasReward);
        if (tab == m_Tabs.end())
            tab = std::ranges::find_if(m_Tabs, isOpen);
        if (tab != m_Tabs.end())
            Open(**tab);
        return eng::finished();
    }

    void Open(QuestTabWidget& opened)
    {
        m_OpenTab = &opened;
        Refresh();
        ScrollToTop();
    }
    void OnShow(bool) override
    {
        Refresh();
        ScrollToTop();
    }

    void ScrollToTop()
    {
        eng::Canvases::current().layoutNow(m_ScrollRect->content()); // the top depends on the rows
        m_ScrollRect->setNormalisedPosition({0, 1});
    }

    void OnChanged() { m_IsOutdated = true; } // in the middle of a claim, perhaps
    void OnUpdate(float, bool) override
    {
        if (std::exchange(m_IsOutdated, false))
            Refresh();
    }

    void Refresh()
    {
        for (const auto& tab : m_Tabs) {
            tab->Refresh();
            tab->SetOpen(m_OpenTab == tab);
        }
        const QuestVendor* vendor = m_OpenTab ? m_OpenTab->Vendor() : nullptr;
        if (!vendor)
            return;
        m_QuestBigRewardWidget->SetVendor(*vendor);
        m_TimerGroup->setActive(vendor->GetResetTime() != eng::DateTime::max());
        m_TimerWidget->SetEndTime(vendor->GetResetTime());

        std::vector<const Quest*> quests;
        for (const QuestStatus status : {QuestStatus::Done, QuestStatus::Ready, QuestStatus::Claimed})
            std::ranges::copy_if(vendor->GetQuests(), std::back_inserter(quests),
                [&](const Quest* quest) { return quest->Status() == status; });
        const auto rows
            = PopulateChildWidgets(*m_Content, *m_SimpleQuestWidget, quests.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < rows.size(); ++i) {
            const bool hasWay = m_QuestNavigationService->CanNavigate(quests[i]->SettingsId());
            rows[i]->SetQuest(
                *quests[i], hasWay ? SimpleQuestWidget::Way::Known : SimpleQuestWidget::Way::None);
            rows[i]->ClaimClicked.clear();
            rows[i]->ClaimClicked.add({this, &QuestScreen::OnClaim});
            rows[i]->GoClicked.clear();
            rows[i]->GoClicked.add({this, &QuestScreen::OnGo});
        }
    }

    void OnClaim(SimpleQuestWidget& row)
    {
        ShowReward(m_OpenTab->Vendor()->ClaimReward(row.QuestId()), row.RewardPosition());
    }
    void OnClaimBigReward(size_t index) { ShowReward(m_OpenTab->Vendor()->ClaimBigReward(index), {}); }
    void OnGo(SimpleQuestWidget& row) { m_QuestNavigationService->Navigate(row.SettingsId()); }

    /// Chests open, what counts for the bar flies there, and all else is shown on a screen of its own.
    void ShowReward(const std::optional<RewardInfo>& reward, eng::Vec3 from)
    {
        if (!reward || reward->Rewards.empty())
            return;
        const InventoryItemCreateData& first = reward->Rewards.front();
        if (m_ChestService->HasChestInInventory())
            eng::detach(m_ChestService->CollectAllChestFromInventory({}));
        else if (first.Sid.GetGuid() == m_OpenTab->Vendor()->Settings().BigRewardCurrency.GetGuid())
            m_CurrencyFlyoverService->Fly(first, from);
        else
            m_SceneryService->Show(m_RewardScenery, {*reward});
    }
};

} // namespace Corvane
