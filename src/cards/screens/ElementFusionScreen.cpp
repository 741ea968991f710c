#include "cards/ElementFusionService.h"
#include "cards/screens/ElementFuseItemWidget.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Slider.h"
#include "framework/IContext.h"
#include "inventory/IInventoryController.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Makes dust into shards, and shards into orbs: as many at a time as the player likes and can pay.
class ElementFusionScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(ElementFusionScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Object>, m_Content); // all currencies, a line for each element
    FIELD(eng::Handle<ElementFuseItemWidget>, m_SubstanceTemplate);
    FIELD(eng::Handle<eng::Object>, m_FusePanel);
    FIELD(eng::Handle<ElementFuseItemWidget>, m_Source); // what the chosen number of fusions takes
    FIELD(eng::Handle<ElementFuseItemWidget>, m_Target); // and makes
    FIELD(eng::Handle<eng::Slider>, m_QuantitySlider);
    FIELD(eng::Handle<TextHandler>, m_Quantity);
    FIELD(eng::Handle<GuiButton>, m_MinusButton);
    FIELD(eng::Handle<GuiButton>, m_PlusButton);
    FIELD(eng::Handle<GuiButton>, m_FuseButton);
    FIELD(eng::Handle<PriceListWidget>, m_Payment);
    FIELD(eng::Handle<TextHandler>, m_Names);
    FIELD(LocalizedTermId, m_NamesText); // {0}: what is taken, {1}: what is made
    FIELD(LocalizedTermId, m_NotEnoughSubstance); // instead of it; {0}: what is too little

    std::vector<ElementFuseItemWidget*> m_Substances;
    ItemSettingsID m_Selected;
    int m_SelectedQuantity = 1;
    int m_MaxQuantity = 0;

    void Initialize(IContext&) override
    {
        m_QuantitySlider->changed.add({this, &ElementFusionScreen::OnQuantityChanged});
        m_MinusButton->SetListener({this, &ElementFusionScreen::DecreaseQuantity});
        m_PlusButton->SetListener({this, &ElementFusionScreen::IncreaseQuantity});
        m_FuseButton->SetListener({this, &ElementFusionScreen::AskToFuse});
        m_Payment->Changed.add({this, &ElementFusionScreen::Refresh});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        auto& fusionService = Service<ElementFusionService>();
        const std::vector<ItemSettingsID> currencies = AllCurrencies();
        m_Substances = PopulateChildWidgets(
            *m_Content, *m_SubstanceTemplate, currencies.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < currencies.size(); ++i) {
            m_Substances[i]->SetData(currencies[i], 0);
            m_Substances[i]->SetInteractable(fusionService.GetConversion(currencies[i]).has_value());
            m_Substances[i]->Clicked.clear();
            m_Substances[i]->Clicked.add({this, &ElementFusionScreen::OnSubstanceClicked});
        }
        if (const auto* source = dataDelivery.Get<FusionSource>();
            source && fusionService.GetConversion(source->Currency))
            m_Selected = source->Currency;
        if (!fusionService.GetConversion(m_Selected))
            m_Selected = FirstToFuse(currencies);
        m_SelectedQuantity = 1;
        Refresh();
        return eng::finished();
    }

    std::vector<ItemSettingsID> AllCurrencies() const
    {
        std::vector<CardUpgradeCurrencies> sets{Settings<CardUpgradeSettings>().Universal};
        for (const CardUpgradeElementCurrencies& element : Settings<CardUpgradeSettings>().Elements)
            sets.push_back(element.Currencies);
        std::vector<ItemSettingsID> currencies;
        for (const CardUpgradeCurrencies& set : sets)
            for (const ItemSettingsID& currency : {set.Tier1, set.Tier2, set.Tier3})
                if (currency.IsValid())
                    currencies.push_back(currency);
        return currencies;
    }

    ItemSettingsID FirstToFuse(const std::vector<ItemSettingsID>& currencies) const
    {
        const auto possible = std::ranges::find_if(currencies, [this](const ItemSettingsID& currency) {
            return Service<ElementFusionService>().GetMaxFuses(currency) > 0;
        });
        if (possible != currencies.end())
            return *possible;
        const auto any = std::ranges::find_if(currencies, [this](const ItemSettingsID& currency) {
            return Service<ElementFusionService>().GetConversion(currency).has_value();
        });
        return any == currencies.end() ? ItemSettingsID() : *any;
    }

    // --- choosing

    void OnSubstanceClicked(ElementFuseItemWidget& substance)
    {
        m_Selected = substance.Currency();
        SetQuantity(1);
    }
    void OnQuantityChanged(float value) { SetQuantity(eng::nearestInt(value)); }
    void DecreaseQuantity() { SetQuantity(m_SelectedQuantity - 1); }
    void IncreaseQuantity() { SetQuantity(m_SelectedQuantity + 1); }
    void SetQuantity(int quantity)
    {
        m_SelectedQuantity = quantity;
        Refresh();
    }

    // --- showing

    void Refresh()
    {
        for (ElementFuseItemWidget* substance : m_Substances) {
            substance->SetData(substance->Currency(),
                Service<IInventoryController>().GetItemsCountByID(substance->Currency()));
            substance->SetSelected(substance->Currency() == m_Selected);
        }
        const auto conversion = Service<ElementFusionService>().GetConversion(m_Selected);
        m_FusePanel->setActive(conversion.has_value());
        if (!conversion)
            return;
        m_MaxQuantity = Service<ElementFusionService>().GetMaxFuses(m_Selected);
        m_SelectedQuantity = std::clamp(m_SelectedQuantity, std::min(1, m_MaxQuantity), m_MaxQuantity);
        m_QuantitySlider->setSilently(0);
        m_QuantitySlider->setRange(0, static_cast<float>(std::max(1, m_MaxQuantity)));
        m_QuantitySlider->setSilently(static_cast<float>(m_SelectedQuantity));
        m_QuantitySlider->setInteractable(m_MaxQuantity > 0);
        m_Quantity->SetText(std::to_string(m_SelectedQuantity) + "/" + std::to_string(m_MaxQuantity));
        m_MinusButton->setInteractable(m_SelectedQuantity > 1);
        m_PlusButton->setInteractable(m_SelectedQuantity < m_MaxQuantity);
        m_FuseButton->setInteractable(m_SelectedQuantity > 0);
        ShowRecipe(*conversion, std::max(1, m_SelectedQuantity)); // that of one while none is possible
    }

    void ShowRecipe(const ElementFusionService::Conversion& conversion, int quantity)
    {
        const ElementFusionRecipe& recipe = conversion.Recipe;
        const int input = quantity * recipe.InputAmount;
        const bool isEnough = Service<IInventoryController>().GetItemsCountByID(m_Selected) >= input;
        m_Source->SetData(m_Selected, input);
        m_Source->SetAffordable(isEnough);
        m_Target->SetData(conversion.Target, quantity);
        m_Payment->SetPrice({{recipe.PaymentCurrency, quantity * recipe.PaymentAmount}},
            isEnough ? ItemSettingsID() : m_Selected);
        const std::string name = m_Selected->GetItemName();
        m_Names->SetText(isEnough
                ? m_NamesText.GetTranslationFormatted(name, conversion.Target->GetItemName())
                : m_NotEnoughSubstance.GetTranslationFormatted(name));
    }

    // --- fusing

    void AskToFuse() { m_Payment->Pay({this, &ElementFusionScreen::Fuse}); }
    void Fuse()
    {
        const auto conversion = Service<ElementFusionService>().GetConversion(m_Selected);
        if (!conversion || !Service<ElementFusionService>().Fuse(m_Selected, m_SelectedQuantity))
            return;
        SetQuantity(1);
        Jump(m_Target->object());
        for (const ElementFuseItemWidget* substance : m_Substances)
            if (substance->Currency() == conversion->Target)
                Jump(substance->object());
    }

    static void Jump(eng::Object& object)
    {
        eng::tween::complete(object);
        eng::tween::punchScale(object, object.localScale() * 0.24f, 0.46).on(eng::Clock::Real);
    }
};

} // namespace Corvane
