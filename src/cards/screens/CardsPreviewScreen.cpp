#include "abilities/bonus/BonusDetails.h"
#include "abilities/bonus/HeroCardLookupService.h"
#include "cards/CardUpgradeService.h"
#include "cards/screens/CardItem.h"
#include "cards/screens/CardTileWidget.h"
#include "cards/screens/UnitHeaderWidget.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/ScrollView.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

#include <map>

namespace Corvane {

using Cards = HeroCardLookupService::Cards;

/// The cards that a unit offers once it has come so far in a battle.
class TierCardsGroupWidget final : public ScreenWidget {
    DESCRIBED(TierCardsGroupWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_TierName);
    FIELD(LocalizedTermId, m_TierTerm); // {0}: the tier, {1}: cards that are open, {2}: of how many
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<CardTileWidget>, m_CardTemplate);

public:
    std::vector<CardTileWidget*> Show(int tier, const Cards& cards)
    {
        const auto& upgrades = Service<CardUpgradeService>();
        m_TierName->SetText(m_TierTerm.GetTranslationFormatted(tier,
            std::ranges::count_if(cards, [&](const auto* card) { return upgrades.IsUnlocked(*card); }),
            cards.size()));
        const auto tiles
            = PopulateChildWidgets(*m_Content, *m_CardTemplate, cards.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < cards.size(); ++i)
            tiles[i]->SetCard(*cards[i]);
        return tiles;
    }
};

/// All cards that battles offer for one unit, tier by tier. Those that belong to a chain lead to it.
class CardsPreviewScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(CardsPreviewScreen, SimpleScreen)
    FIELD(eng::Handle<UnitHeaderWidget>, m_UnitHeader);
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<TierCardsGroupWidget>, m_GroupTemplate);
    FIELD(ScenerySettingId, m_ChainPreviewScenery);

    BonusAbilitySettingId m_SelectedAbility; // it is marked and seen first; may be none

    void Initialize(IContext&) override { m_UnitHeader->Changed.add({this, &CardsPreviewScreen::ShowUnit}); }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* item = dataDelivery.Get<CardItem>();
        m_UnitHeader->Open(item ? item->Unit : UnitSettingId());
        const auto* card = dataDelivery.Get<ShownBonusAbility>();
        m_SelectedAbility = card ? card->Card : BonusAbilitySettingId();
        return eng::finished();
    }
    void OnShow(bool) override
    {
        const CardTileWidget* selected = PopulateCards(); // the unit may have risen meanwhile
        if (HasJustCome()) // else the list stays where the player has left it
            ScrollTo(selected);
    }
    void ShowUnit()
    {
        m_SelectedAbility = {}; // that was one of another unit's
        ScrollTo(PopulateCards());
    }

    std::map<int, Cards> GetTiers() const
    {
        constexpr int HighestTier = 4;
        std::map<int, Cards> tiers;
        for (const BonusAbilitySetting* card :
            Service<HeroCardLookupService>().GetCardsForHero(m_UnitHeader->Shown().GetGuid()))
            if (!card->IsExclusive && card->GetSettingType() != BonusAbilitySettingType::SpawnUnit)
                tiers[std::clamp(card->GetCardTier(), 1, HighestTier)].push_back(card);
        const auto& upgrades = Service<CardUpgradeService>();
        for (auto& [tier, cards] : tiers)
            std::ranges::sort(cards, {}, [&](const BonusAbilitySetting* card) { // what can be had soon first
                const int level = CardUpgradeService::GetRequiredLevel(*card), elite = card->IsElite;
                const bool isOpen = upgrades.IsUnlocked(*card);
                return std::tuple(!isOpen, isOpen ? elite : level, isOpen ? level : elite, card->GetGuid());
            });
        return tiers;
    }

    const CardTileWidget* PopulateCards() // answers the selected one, or none
    {
        const std::map<int, Cards> tiers = GetTiers();
        const auto groups
            = PopulateChildWidgets(*m_Content, *m_GroupTemplate, tiers.size(), Widgets(), Surplus::Hide);
        const CardTileWidget* selected = nullptr;
        size_t i = 0;
        for (const auto& [tier, cards] : tiers)
            for (CardTileWidget* tile : groups[i++]->Show(tier, cards)) {
                const bool isSelected = tile->GetCard() == m_SelectedAbility;
                tile->SetSelected(isSelected);
                selected = isSelected ? tile : selected;
                tile->Clicked.clear();
                tile->Clicked.add({this, &CardsPreviewScreen::OnCardClicked});
            }
        return selected;
    }

    void ScrollTo(const CardTileWidget* tile) // or to the top
    {
        eng::Canvases::current().layoutNow(m_ScrollRect->content());
        m_ScrollRect->setNormalisedPosition({0, 1});
        if (!tile)
            return;
        const eng::Rectangle& content = *m_ScrollRect->content();
        const eng::Vec2 corner
            = content.toLocal(eng::Vec2(eng::Rectangle::require(tile->object()).corners()[1]))
                  .value_or(eng::Vec2(0));
        const float below = content.area().y + content.area().height - corner.y,
                    hidden = content.size().y - m_ScrollRect->viewport().size().y;
        if (hidden > 0)
            m_ScrollRect->setNormalisedPosition({0, 1 - std::clamp(below / hidden, 0.f, 1.f)});
    }

    void OnCardClicked(CardTileWidget& tile)
    {
        const BonusAbilitySettingId& card = tile.GetCard();
        if (Service<HeroCardLookupService>().GetUnlockType(*card) != CardUnlockType::None)
            Service<ISceneryService>().Show(m_ChainPreviewScenery, {ShownBonusAbility(card)});
        else
            OpenBonusDetails(Context(), card);
    }
};

} // namespace Corvane
