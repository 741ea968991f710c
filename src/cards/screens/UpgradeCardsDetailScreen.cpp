#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/HeroCardLookupService.h"
#include "cards/CardUpgradeService.h"
#include "cards/screens/CardUpgradeWidget.h"
#include "engine/ui/ScrollView.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// One card, beside all that it can become.
class UpgradeCardsDetailScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(UpgradeCardsDetailScreen, SimpleScreen)
    FIELD(eng::Handle<CardUpgradeWidget>, m_Original);
    FIELD(eng::Handle<eng::Object>, m_UpgradesContent);
    FIELD(eng::Handle<CardPreviewItemWidget>, m_CardTemplate);
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<eng::Object>, m_UpgradeArrow); // while there is more to buy
    FIELD(eng::Handle<eng::Object>, m_MaxUpgradeMessage);
    FIELD(eng::Handle<GuiButton>, m_PreviousButton);
    FIELD(eng::Handle<GuiButton>, m_NextButton);
    FIELD(eng::Handle<GuiButton>, m_ChainButton); // of cards that others open, or that open others
    FIELD(ScenerySettingId, m_ChainPreviewScenery);

    std::vector<SettingsID<BonusAbilityAttributes>> m_Cards; // of the unit

    void Initialize(IContext&) override
    {
        m_PreviousButton->SetListener({this, &UpgradeCardsDetailScreen::NavigatePrevious});
        m_NextButton->SetListener({this, &UpgradeCardsDetailScreen::NavigateNext});
        m_ChainButton->SetListener({this, &UpgradeCardsDetailScreen::OpenChain});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const BonusAbilitySettingId& card = dataDelivery.Require<ShownBonusAbility>()->Card;
        m_Cards = Service<CardUpgradeService>().GetCards(card->GetUnit());
        Select(SettingsID<BonusAbilityAttributes>(card.GetGuid()));
        return eng::finished();
    }

    void OnShow(bool) override
    {
        Follow(Service<CardUpgradeService>().Changed, {this, &UpgradeCardsDetailScreen::Refresh});
    }
    void Refresh()
    {
        m_Original->Refresh();
        ShowUpgrades();
    }

    void Select(const SettingsID<BonusAbilityAttributes>& card)
    {
        m_Original->SetCard(card);
        m_ChainButton->object().setActive(
            Service<HeroCardLookupService>().GetUnlockType(*card) != CardUnlockType::None);
        ShowUpgrades();
    }

    void ShowUpgrades()
    {
        const BonusAbilityAttributes& card = *m_Original->GetCard();
        const int tier = Service<CardUpgradeService>().GetTier(card), left = card.GetMaxUpgradeTier() - tier;
        m_UpgradeArrow->setActive(left > 0);
        m_MaxUpgradeMessage->setActive(left == 0);
        const std::vector<CardPreviewItemWidget*> upgrades = PopulateChildWidgets(
            *m_UpgradesContent, *m_CardTemplate, static_cast<size_t>(left), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < upgrades.size(); ++i)
            upgrades[i]->SetCard(card, tier + static_cast<int>(i) + 1);
        m_ScrollRect->setNormalisedPosition({0, 0});
    }

    void NavigatePrevious() { NavigateTo(m_Cards.size() - 1); }
    void NavigateNext() { NavigateTo(1); }
    void NavigateTo(size_t way) // round and round
    {
        const auto at
            = static_cast<size_t>(std::ranges::find(m_Cards, m_Original->GetCard()) - m_Cards.begin());
        Select(m_Cards[(at + way) % m_Cards.size()]);
    }

    void OpenChain()
    {
        Service<ISceneryService>().Show(m_ChainPreviewScenery, {ShownBonusAbility(*m_Original->GetCard())});
    }
};

} // namespace Corvane
