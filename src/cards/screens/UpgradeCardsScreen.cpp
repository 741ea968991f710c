#include "abilities/bonus/BonusDetails.h"
#include "cards/CardUpgradeService.h"
#include "cards/screens/CardItem.h"
#include "cards/screens/CardUpgradeWidget.h"
#include "cards/screens/UnitHeaderWidget.h"
#include "cards/screens/UpgradeResourcesWidget.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/ScrollView.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// The bonus cards of one hero, weapon or trap at a time, to be made better for all later battles.
class UpgradeCardsScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(UpgradeCardsScreen, SimpleScreen)
    FIELD(eng::Handle<UnitHeaderWidget>, m_UnitHeader);
    FIELD(eng::Handle<UpgradeResourcesWidget>, m_Resources);
    FIELD(eng::Handle<TextHandler>, m_UnlockedCount); // of the cards that the unit has
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<CardUpgradeWidget>, m_CardTemplate);
    FIELD(eng::Handle<eng::Object>, m_NoneGroup); // for those whose cards stay as they are
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(ScenerySettingId, m_DetailScenery);

    std::vector<CardUpgradeWidget*> m_Widgets;

    void Initialize(IContext&) override { m_UnitHeader->Changed.add({this, &UpgradeCardsScreen::ShowCards}); }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* item = dataDelivery.Get<CardItem>();
        m_UnitHeader->Open(item ? item->Unit : UnitSettingId());
        return eng::finished();
    }

    void OnShow(bool) override
    {
        Follow(Service<CardUpgradeService>().Changed, {this, &UpgradeCardsScreen::Refresh});
        if (HasJustCome())
            ScrollToTop(); // before, the list had no size yet
    }

    void ShowCards()
    {
        const auto cards = Service<CardUpgradeService>().GetCards(m_UnitHeader->Shown());
        m_Widgets = PopulateChildWidgets(*m_Content, *m_CardTemplate, cards.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < cards.size(); ++i) {
            m_Widgets[i]->SetCard(cards[i]);
            m_Widgets[i]->Clicked().clear();
            m_Widgets[i]->Clicked().add({this, &UpgradeCardsScreen::OpenDetail});
        }
        m_NoneGroup->setActive(cards.empty());
        const auto unlocked = std::ranges::count_if(
            cards, [this](const auto& card) { return Service<CardUpgradeService>().IsUnlocked(*card); });
        m_UnlockedCount->SetText(std::to_string(unlocked) + "/" + std::to_string(cards.size()));
        ScrollToTop();
        m_Resources->Show(m_UnitHeader->Shown());
    }

    void ScrollToTop()
    {
        eng::Rectangle& list = *m_ScrollRect->content();
        eng::Canvases::current().layoutNow(&list);
        list.setPosition({0, 0}); // in the middle, where a short one stays
        m_ScrollRect->setNormalisedPosition({0, 1});
    }

    void Refresh() // what one card has cost the others may lack
    {
        for (CardUpgradeWidget* card : m_Widgets)
            card->Refresh();
        m_Resources->Show(m_UnitHeader->Shown());
    }

    void OpenDetail(CardTileWidget& card)
    {
        Service<ISceneryService>().Show(m_DetailScenery, {ShownBonusAbility(card.GetCard())});
    }
};

} // namespace Corvane
