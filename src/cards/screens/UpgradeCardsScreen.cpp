#include "abilities/bonus/BonusAbilityService.h"
#include "cards/CardService.h"
#include "cards/CardUpgradeService.h"
#include "cards/screens/BasicCardWidget.h"
#include "cards/screens/CardItem.h"
#include "cards/screens/CardUpgradeWidget.h"
#include "cards/screens/ElementFuseItemWidget.h"
#include "engine/ui/ScrollView.h"
#include "framework/IContext.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/UnitInventory.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// The bonus cards of one hero, weapon or trap at a time, to be made better for all later battles.
class UpgradeCardsScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(UpgradeCardsScreen, SimpleScreen)
    FIELD(eng::Handle<BasicCardWidget>, m_UnitHeader);
    FIELD(eng::Handle<GuiButton>, m_PreviousButton);
    FIELD(eng::Handle<GuiButton>, m_NextButton);
    FIELD(std::vector<eng::Handle<ElementFuseItemWidget>>, m_Resources); // of its element, then for all
    FIELD(ScenerySettingId, m_FusionScenery); // a tap on one of them leads there
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<CardUpgradeWidget>, m_CardTemplate);
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<TextHandler>, m_UnlockedCount);
    FIELD(LocalizedTermId, m_UnlockedCountText); // {0}: cards that are open, {1}: of how many
    FIELD(ScenerySettingId, m_DetailScenery);

    const CardService* m_CardService = nullptr;
    CardUpgradeService* m_UpgradeService = nullptr;
    const CardUpgradeSettings* m_UpgradeSettings = nullptr;
    const IInventoryController* m_InventoryController = nullptr;
    ISceneryService* m_SceneryService = nullptr;
    std::vector<UnitSettingId> m_NavigableCards;
    std::vector<CardUpgradeWidget*> m_Widgets;
    UnitSettingId m_Shown; // none before the first time

    void Initialize(IContext& context) override
    {
        m_CardService = context.Services().Require<CardService>();
        m_UpgradeService = context.Services().Require<CardUpgradeService>();
        m_UpgradeSettings = context.Settings().Require<CardUpgradeSettings>();
        m_InventoryController = context.Services().Require<IInventoryController>();
        m_SceneryService = context.Services().Require<ISceneryService>();
        m_PreviousButton->SetListener({this, &UpgradeCardsScreen::NavigatePrevious});
        m_NextButton->SetListener({this, &UpgradeCardsScreen::NavigateNext});
        for (const eng::Handle<ElementFuseItemWidget>& resource : m_Resources)
            resource->Clicked.add({this, &UpgradeCardsScreen::OpenFusion});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_NavigableCards.clear();
        for (const UnitCardType type : {UnitCardType::Hero, UnitCardType::Weapon, UnitCardType::Trap})
            for (const int uid : m_CardService->GetCompleteCardList(type, CardService::Unlocked::Any))
                m_NavigableCards.push_back(m_CardService->GetUnitSettingsID(uid));
        if (const auto* item = dataDelivery.Get<CardItem>())
            m_Shown = item->Unit;
        if (std::ranges::find(m_NavigableCards, m_Shown) == m_NavigableCards.end())
            m_Shown = m_NavigableCards.front();
        SelectCard(m_Shown);
        return eng::finished();
    }

    void OnShow(bool) override { Follow(m_UpgradeService->Changed, {this, &UpgradeCardsScreen::Refresh}); }

    void NavigatePrevious() { NavigateTo(m_NavigableCards.size() - 1); }
    void NavigateNext() { NavigateTo(1); }
    void NavigateTo(size_t way) // round and round
    {
        const auto at
            = static_cast<size_t>(std::ranges::find(m_NavigableCards, m_Shown) - m_NavigableCards.begin());
        SelectCard(m_NavigableCards[(at + way) % m_NavigableCards.size()]);
    }

    void SelectCard(const UnitSettingId& unit)
    {
        m_Shown = unit;
        m_UnitHeader->SetCard(unit);
        const auto cards = m_UpgradeService->GetCards(unit);
        m_Widgets = PopulateChildWidgets(*m_Content, *m_CardTemplate, cards.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < cards.size(); ++i) {
            m_Widgets[i]->SetCard(cards[i]);
            m_Widgets[i]->Clicked().clear();
            m_Widgets[i]->Clicked().add({this, &UpgradeCardsScreen::OpenDetail});
        }
        const auto isOpen
            = [this](const auto& card) { return m_UpgradeService->IsUnlocked(*card.operator->()); };
        m_UnlockedCount->SetText(
            m_UnlockedCountText.GetTranslationFormatted(std::ranges::count_if(cards, isOpen), cards.size()));
        m_ScrollRect->setNormalisedPosition({0, 1});
        ShowResources();
    }

    void Refresh() // what one card has cost the others may lack
    {
        for (CardUpgradeWidget* card : m_Widgets)
            card->Refresh();
        ShowResources();
    }

    void ShowResources()
    {
        std::vector<ItemSettingsID> currencies;
        for (const CardUpgradeCurrencies* set :
            {m_UpgradeSettings->GetElementCurrencies(m_Shown->m_ElementType), &m_UpgradeSettings->Universal})
            if (set)
                currencies.insert(currencies.end(), {set->Tier1, set->Tier2, set->Tier3});
        for (size_t i = 0; i < m_Resources.size(); ++i) {
            m_Resources[i]->object().setActive(i < currencies.size());
            if (i < currencies.size())
                m_Resources[i]->SetData(
                    currencies[i], m_InventoryController->GetItemsCountByID(currencies[i]));
        }
    }

    void OpenFusion(ElementFuseItemWidget& resource)
    {
        m_SceneryService->Show(m_FusionScenery, {FusionSource(resource.Currency())});
    }
    void OpenDetail(CardTileWidget& card)
    {
        m_SceneryService->Show(m_DetailScenery, {ShownBonusAbility(card.GetCard())});
    }
};

} // namespace Corvane
