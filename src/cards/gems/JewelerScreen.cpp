#include "abilities/loot/ChestSetting.h"
#include "cards/CardMessages.h"
#include "cards/CharacterInventoryService.h"
#include "cards/GemForge.h"
#include "cards/gems/GemInfoWidget.h"
#include "cards/gems/GemListWidget.h"
#include "device/ISoundService.h"
#include "engine/motion/Tweens.h"
#include "engine/tasks/Join.h"
#include "engine/ui/ScrollView.h"
#include "framework/IContext.h"
#include "inventory/items/GemInventory.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"

#include <algorithm>

namespace Corvane {

/// What the gem does that was tapped, and whether it joins the others.
class JewelerGemSlotWidget final : public ScreenWidget {
    DESCRIBED(JewelerGemSlotWidget, ScreenWidget)
    FIELD(eng::Handle<GemInfoWidget>, m_GemInfo);
    FIELD(eng::Handle<GuiButton>, m_EquipButton);
    FIELD(eng::Handle<GuiButton>, m_RemoveButton);

public:
    enum class Offers { Add, Remove };
    void SetGem(int uid, Offers offers)
    {
        m_GemUid = uid;
        object().setActive(uid >= 0);
        m_EquipButton->object().setActive(offers == Offers::Add);
        m_RemoveButton->object().setActive(offers == Offers::Remove);
        m_GemInfo->SetGem(uid);
    }
    eng::Notice<int> Added, Removed;

private:
    void created() override
    {
        m_EquipButton->SetListener({this, &JewelerGemSlotWidget::OnAdd});
        m_RemoveButton->SetListener({this, &JewelerGemSlotWidget::OnRemove});
    }
    void OnAdd() { Added.tell(m_GemUid); }
    void OnRemove() { Removed.tell(m_GemUid); }

    int m_GemUid = -1;
};

/// Gambles two to five gems for a better one. The more of them, the safer.
class JewelerScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(JewelerScreen, SimpleScreen)
    FIELD(eng::Handle<GemListWidget>, m_Gems);
    FIELD(std::vector<eng::Handle<GemItemWidget>>, m_CombineGemWidgets); // as many as may be combined at once
    FIELD(eng::Handle<JewelerGemSlotWidget>, m_JewelerGemSlotWidget);
    FIELD(eng::Handle<eng::Object>, m_ChooseMessage); // while no gem is tapped
    FIELD(eng::Handle<TextHandler>, m_SuccesRateText);
    FIELD(LocalizedTermId, m_SuccesRateTerm); // {0}: per cent
    FIELD(eng::Handle<GuiButton>, m_CombineButton);
    FIELD(ScenerySettingId, m_ConfirmCombineScenery);
    FIELD(LocalizedTermId, m_GemCombineContinueWithCombineText); // {0}: per cent
    FIELD(LocalizedTermId, m_GemCombineUnableText); // a gem that is locked or in use
    FIELD(LocalizedTermId, m_FailedText);
    FIELD(ScenerySettingId, m_RewardScenery);
    FIELD(ChestSettingId, m_SoldChest);
    FIELD(eng::Handle<TextHandler>, m_SoldText);
    FIELD(LocalizedTermId, m_SoldTerm); // {0}: how many jewels are in it
    FIELD(AudioActionSettingsId, m_AudioJewelerCombine);
    FIELD(AudioActionSettingsId, m_AudioJewelerCombineFail);

    std::vector<int> m_GemCombine; // the chosen ones

    void Initialize(IContext&) override
    {
        m_CombineButton->SetListener({this, &JewelerScreen::OnCombineButton});
        m_Gems->Clicked.add({this, &JewelerScreen::OnGemClicked});
        m_Gems->FilterChanged.add({this, &JewelerScreen::Refresh});
        m_JewelerGemSlotWidget->Added.add({this, &JewelerScreen::AddGem});
        m_JewelerGemSlotWidget->Removed.add({this, &JewelerScreen::RemoveGem});
        for (const auto& gem : m_CombineGemWidgets)
            gem->Clicked.add({this, &JewelerScreen::OnChosenGemClicked});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_GemCombine.clear();
        m_SoldText->SetText(m_SoldTerm.GetTranslationFormatted(m_SoldChest->m_RollTableId->GetItemCount().y));
        return eng::finished();
    }
    void OnShow(bool) override { Messages::Publish(CardMessages::VISIT_JEWELER); }
    void OnStackChange(bool visible, int positionFromTop) override
    {
        if (!visible || positionFromTop != 0)
            return;
        // The player may come back from the armoury, where they were needed, or with more of them.
        const GemForge forge(Context());
        std::erase_if(m_GemCombine, [&](int uid) { return !forge.IsLoose(uid); });
        Refresh();
    }

    // --- choosing

    const GemInventoryItem* GetGem(int uid) const { return Service<CharacterInventoryService>().GetGem(uid); }
    /// The first one decides about the rarity and the piece of gear.
    bool IsGemAllowed(const GemInventoryItem& gem) const
    {
        const GemInventoryItem* first = m_GemCombine.empty() ? nullptr : GetGem(m_GemCombine.front());
        return !first
            || (gem.GetRarity() == first->GetRarity() && gem.GetEquipSlot() == first->GetEquipSlot());
    }

    void OnGemClicked(GemItemWidget& gem)
    {
        if (!IsGemAllowed(*GetGem(gem.GetGem())) || m_GemCombine.size() == m_CombineGemWidgets.size())
            return;
        if (GemForge(Context()).IsLoose(gem.GetGem()))
            ShowGem(gem.GetGem(), JewelerGemSlotWidget::Offers::Add);
        else
            Tell(m_GemCombineUnableText);
    }
    void OnChosenGemClicked(GemItemWidget& gem)
    {
        ShowGem(gem.GetGem(), JewelerGemSlotWidget::Offers::Remove);
    }
    void ShowGem(int uid, JewelerGemSlotWidget::Offers offers)
    {
        m_JewelerGemSlotWidget->SetGem(uid, offers);
        m_ChooseMessage->setActive(uid < 0);
    }

    void AddGem(int uid)
    {
        m_GemCombine.push_back(uid);
        Refresh();
        if (m_GemCombine.size() == 1) // what fits it has moved to the top
            m_Gems->object().get<eng::ScrollView>()->setNormalisedPosition(eng::Axis::Vertical, 1);
    }
    void RemoveGem(int uid)
    {
        std::erase(m_GemCombine, uid);
        Refresh();
    }

    // --- what the player sees

    int GetSuccessPercent() const
    {
        return static_cast<int>(std::lround(100 * GemForge::GetJewelerySuccessRate(m_GemCombine.size())));
    }

    void Refresh()
    {
        ShowGem(-1, JewelerGemSlotWidget::Offers::Add);
        for (size_t i = 0; i < m_CombineGemWidgets.size(); ++i) {
            m_CombineGemWidgets[i]->object().setActive(i < m_GemCombine.size());
            if (i < m_GemCombine.size())
                m_CombineGemWidgets[i]->SetGem(m_GemCombine[i]);
        }
        m_SuccesRateText->SetText(m_SuccesRateTerm.GetTranslationFormatted(GetSuccessPercent()));
        m_CombineButton->setInteractable(GetSuccessPercent() > 0);
        RefreshList();
    }

    void RefreshList()
    {
        const GemForge forge(Context());
        std::vector<int> uids, foreign;
        for (const GemInventoryItem* gem : forge.GetMeltableGems())
            if (std::ranges::count(m_GemCombine, gem->ItemUID()) == 0)
                (IsGemAllowed(*gem) ? uids : foreign).push_back(gem->ItemUID());
        uids.insert(uids.end(), foreign.begin(), foreign.end());
        constexpr float InUse = 0.45f, Foreign = 0.1f;
        for (const GemItemWidget* gem : m_Gems->SetGems(std::move(uids)))
            gem->SetAlpha(!IsGemAllowed(*GetGem(gem->GetGem())) ? Foreign
                    : forge.IsLoose(gem->GetGem())              ? 1
                                                                : InUse);
    }

    void Tell(const LocalizedTermId& text) const { Service<IFlyOverManager>().Hint(text.GetTranslation()); }

    // --- the gamble

    void OnCombineButton() { eng::detach(Combine()); }

    eng::Task<> Combine()
    {
        const eng::Handle<JewelerScreen> self(this);
        auto& sceneries = Service<ISceneryService>();
        const int percent = GetSuccessPercent();
        if (percent < 100
            && !co_await AskPlayer(sceneries, m_ConfirmCombineScenery,
                m_GemCombineContinueWithCombineText.GetTranslationFormatted(percent)))
            co_return;
        if (!self)
            co_return;
        const eng::Subscription blocker = Service<IInputBlockingService>().Block();
        Messages::Publish(CardMessages::JEWELER_GEM_COMBINED);
        const GemForge::Attempt attempt = GemForge(Context()).JeweleryCombineGems(m_GemCombine);
        ISoundService::PlayNow(m_AudioJewelerCombine, SoundOf::Interface);
        co_await MeetInTheMiddle();
        if (!self)
            co_return;
        m_GemCombine.clear();
        Refresh();
        if (attempt.Success) {
            sceneries.Show(m_RewardScenery, {attempt.Reward});
        } else {
            ISoundService::PlayNow(m_AudioJewelerCombineFail, SoundOf::Interface);
            Tell(m_FailedText);
        }
    }

    eng::Task<> MeetInTheMiddle()
    {
        constexpr double Seconds = 0.45;
        const eng::Vec3 middle = m_CombineGemWidgets[m_CombineGemWidgets.size() / 2]->object().position();
        std::vector<eng::Task<>> moves;
        for (size_t i = 0; i < m_GemCombine.size(); ++i) {
            const eng::Handle<eng::Object> gem(&m_CombineGemWidgets[i]->object());
            const eng::Vec3 home = gem->localPosition();
            const eng::Sequence way = eng::tween::sequence();
            way.append(eng::tween::move(*gem, middle, Seconds).ease(eng::Ease::InBack));
            way.join(eng::tween::scale(*gem, 0.4f, Seconds).ease(eng::Ease::InBack));
            way.call([gem, home] {
                gem->setLocalPosition(home);
                gem->setLocalScale(eng::Vec3(1));
                gem->setActive(false);
            });
            moves.push_back(way.ended());
        }
        return eng::all(std::move(moves));
    }
};

} // namespace Corvane
