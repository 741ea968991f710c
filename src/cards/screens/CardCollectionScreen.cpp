#include "abilities/bonus/BonusDetails.h"
#include "abilities/bonus/HeroCardLookupService.h"
#include "cards/CardMessages.h"
#include "cards/CardService.h"
#include "cards/screens/CardItem.h"
#include "cards/screens/CardKindWidget.h"
#include "cards/screens/CardTileWidget.h"
#include "cards/screens/UnitCardWidget.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "framework/IContext.h"
#include "inventory/items/UnitInventory.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/IShowsThings.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// All heroes, weapons and traps that players can get, kind by kind, and the boosts that belong to none of
/// them. A tap on a unit that they have opens its card, one on a boost its details.
class CardCollectionScreen final : public SimpleScreen, public IInitializeWithContext, public IShowsThings {
    DESCRIBED(CardCollectionScreen, SimpleScreen)
    FIELD(std::vector<eng::Handle<CardKindWidget>>, m_Kinds);
    FIELD(eng::Handle<eng::Object>, m_UnitCardContent);
    FIELD(eng::Handle<UnitCardWidget>, m_CardTemplate);
    FIELD(eng::Handle<eng::Object>, m_BoostContent); // cards of no unit
    FIELD(eng::Handle<CardTileWidget>, m_BoostTemplate);
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);

    ScenerySettingId m_CardUpgradeScreen;
    UnitCardType m_Shown = UnitCardType::Hero;
    std::vector<UnitCardWidget*> m_UnitCardWidgets;

    void Initialize(IContext& context) override
    {
        m_CardUpgradeScreen
            = context.Settings().Require<GameScenerySettingCollection>()->m_UpgradeUnitScenery;
        for (const eng::Handle<CardKindWidget>& kind : m_Kinds)
            kind->Clicked.add({this, &CardCollectionScreen::OnKindClicked});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* item = dataDelivery.Get<CardItem>();
        m_Shown = item ? item->Unit->m_CardType : UnitCardType::Hero; // those like it
        ShowCards();
        return eng::finished();
    }
    void OnShow(bool) override
    {
        // all of them happen on pages above
        Follow(CardMessages::UNIT_UNLOCK, {this, &CardCollectionScreen::Refresh});
        Follow(CardMessages::UNIT_UPGRADE, {this, &CardCollectionScreen::Refresh});
        Follow(CardMessages::WEAPON_CHOSEN, {this, &CardCollectionScreen::Refresh});
    }
    /// On slim phones the page is longer than its cards: the pack below them takes the rest.
    void OnUpdate(float, bool) override
    {
        auto* all = m_ScrollRect->content()->object().get<eng::LayoutElement>();
        const float room = m_ScrollRect->viewport().size().y;
        if (all && all->minimum().y != room)
            all->setMinimum({-1, room});
    }
    void Refresh()
    {
        for (UnitCardWidget* card : m_UnitCardWidgets)
            card->Refresh();
        ShowKinds();
    }
    void ShowKinds()
    {
        const auto& cards = Service<CardService>();
        using Unlocked = CardService::Unlocked;
        for (const eng::Handle<CardKindWidget>& kind : m_Kinds) {
            kind->SetCanRise(cards.CanLevelUpAnyCard(kind->Type()));
            if (kind->Type() != UnitCardType::None)
                kind->SetCounts(cards.GetCompleteCardList(kind->Type(), Unlocked::Only).size(),
                    cards.GetCompleteCardList(kind->Type(), Unlocked::Any).size());
        }
    }

    void OnKindClicked(CardKindWidget& kind)
    {
        m_Shown = kind.Type();
        ShowCards();
    }

    eng::Task<eng::Handle<eng::Object>> ShowThing(eng::Guid unit) override
    {
        const UnitSettingId wanted(unit);
        if (wanted.IsValid(Report::Silent) && wanted->m_CardType != m_Shown) {
            m_Shown = wanted->m_CardType;
            ShowCards();
        }
        const auto card = std::ranges::find(m_UnitCardWidgets, wanted, &UnitCardWidget::GetCard);
        if (card == m_UnitCardWidgets.end())
            return eng::finished(eng::Handle<eng::Object>());
        eng::Canvases::current().layoutNow(m_ScrollRect->content());
        m_ScrollRect->setNormalisedPosition(
            m_ScrollRect->positionCentredOn(eng::Rectangle::require((*card)->object())));
        return eng::finished(eng::Handle<eng::Object>(&(*card)->object()));
    }

    void ShowCards()
    {
        auto& cardService = Service<CardService>();
        const HeroCardLookupService::Cards boosts = Service<HeroCardLookupService>().GetCardsForHero({});
        for (const eng::Handle<CardKindWidget>& kind : m_Kinds)
            kind->SetOpen(kind->Type() == m_Shown);
        ShowKinds();
        ShowBoosts(m_Shown == UnitCardType::None ? boosts : HeroCardLookupService::Cards());
        std::vector<int> cards = cardService.GetCompleteCardList(m_Shown, CardService::Unlocked::Any);
        const std::vector<int> announced
            = cardService.GetCompleteCardList(m_Shown, CardService::Unlocked::NotYet);
        cards.insert(cards.end(), announced.begin(), announced.end());
        m_UnitCardWidgets = PopulateChildWidgets(
            *m_UnitCardContent, *m_CardTemplate, cards.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < cards.size(); ++i) {
            const UnitSettingId unit = cardService.GetUnitSettingsID(cards[i]);
            m_UnitCardWidgets[i]->SetCard(unit);
            m_UnitCardWidgets[i]->Clicked().clear();
            m_UnitCardWidgets[i]->Clicked().add({this, &CardCollectionScreen::OnCardClicked});
        }
        m_ScrollRect->setNormalisedPosition({0, 1});
    }

    void ShowBoosts(const HeroCardLookupService::Cards& boosts)
    {
        m_BoostContent->setActive(!boosts.empty());
        m_UnitCardContent->setActive(boosts.empty());
        const std::vector<CardTileWidget*> tiles = PopulateChildWidgets(
            *m_BoostContent, *m_BoostTemplate, boosts.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < boosts.size(); ++i) {
            tiles[i]->SetCard(*boosts[i]);
            tiles[i]->Clicked.clear();
            tiles[i]->Clicked.add({this, &CardCollectionScreen::OnBoostClicked});
        }
    }

    void OnBoostClicked(CardTileWidget& boost) { OpenBonusDetails(Context(), boost.GetCard()); }

    void OnCardClicked(BasicCardWidget& card)
    {
        if (Service<CardService>().IsUnlocked(card.GetCard()))
            Service<ISceneryService>().Show(m_CardUpgradeScreen, {CardItem(card.GetCard())});
    }
};

} // namespace Corvane
