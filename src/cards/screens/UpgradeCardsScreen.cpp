#include "cards/CardService.h"
#include "cards/CardUpgradeService.h"
#include "cards/screens/BasicCardWidget.h"
#include "cards/screens/CardItem.h"
#include "cards/screens/CardUpgradeWidget.h"
#include "engine/ui/ScrollView.h"
#include "framework/IContext.h"
#include "inventory/items/UnitInventory.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// The bonus cards of one hero, weapon or trap at a time, to be made better for all later battles.
class UpgradeCardsScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(UpgradeCardsScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Object>, m_UnitContent);
    FIELD(eng::Handle<BasicCardWidget>, m_UnitTemplate);
    FIELD(eng::Handle<BasicCardWidget>, m_UnitHeader); // the one whose cards are shown
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<CardUpgradeWidget>, m_CardTemplate);
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<TextHandler>, m_UnlockedCount);
    FIELD(LocalizedTermId, m_UnlockedCountText); // {0}: cards that are open, {1}: of how many

    const CardService* m_CardService = nullptr;
    const CardUpgradeService* m_UpgradeService = nullptr;
    std::vector<BasicCardWidget*> m_Units;
    std::vector<CardUpgradeWidget*> m_Widgets;
    UnitSettingId m_Shown; // none before the first time

    void Initialize(IContext& context) override
    {
        m_CardService = context.Services().Require<CardService>();
        m_UpgradeService = context.Services().Require<CardUpgradeService>();
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        if (const auto* item = dataDelivery.Get<CardItem>())
            m_Shown = item->Unit;
        std::vector<UnitSettingId> units;
        for (const UnitCardType type : {UnitCardType::Weapon, UnitCardType::Hero, UnitCardType::Trap})
            for (const int uid : m_CardService->GetCompleteCardList(type, CardService::Unlocked::Any))
                units.emplace_back(m_CardService->GetCard(uid)->GetSettingsID().GetGuid());
        m_Units
            = PopulateChildWidgets(*m_UnitContent, *m_UnitTemplate, units.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < units.size(); ++i) {
            m_Units[i]->SetCard(units[i]);
            m_Units[i]->Clicked.clear();
            m_Units[i]->Clicked.add({this, &UpgradeCardsScreen::OnUnitClicked});
        }
        if (!units.empty())
            SelectUnit(std::ranges::find(units, m_Shown) == units.end() ? units.front() : m_Shown);
        return eng::finished();
    }

    void OnUnitClicked(BasicCardWidget& unit) { SelectUnit(unit.GetCard()); }

    void SelectUnit(const UnitSettingId& unit)
    {
        m_Shown = unit;
        m_UnitHeader->SetCard(unit);
        for (BasicCardWidget* other : m_Units)
            other->SetSelected(other->GetCard() == unit);
        const auto cards = m_UpgradeService->GetCards(unit);
        m_Widgets = PopulateChildWidgets(*m_Content, *m_CardTemplate, cards.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < cards.size(); ++i) {
            m_Widgets[i]->SetCard(cards[i]);
            m_Widgets[i]->Upgraded.clear();
            m_Widgets[i]->Upgraded.add({this, &UpgradeCardsScreen::Refresh});
        }
        const auto isOpen
            = [this](const auto& card) { return m_UpgradeService->IsUnlocked(*card.operator->()); };
        m_UnlockedCount->SetText(
            m_UnlockedCountText.GetTranslationFormatted(std::ranges::count_if(cards, isOpen), cards.size()));
        m_ScrollRect->setNormalisedPosition({0, 1});
    }

    void Refresh() // what one card has cost the others may lack
    {
        for (CardUpgradeWidget* card : m_Widgets)
            card->Refresh();
    }
};

} // namespace Corvane
