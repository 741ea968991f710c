#include "abilities/attributes/ElementSetting.h"
#include "cards/ElementFusionService.h"
#include "cards/screens/ElementFuseItemWidget.h"
#include "core/ui/ImageExtensions.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Slider.h"
#include "framework/IContext.h"
#include "inventory/IInventoryController.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// The dust, shards and orbs of one element, or of those that serve all.
class FusionElementWidget final : public ScreenWidget {
    DESCRIBED(FusionElementWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Object>, m_Selected);
    FIELD(eng::Handle<eng::Object>, m_CanFuse);

public:
    void SetElement(size_t index, const eng::AssetAddress& icon)
    {
        m_Index = index;
        eng::detach(LoadSprite(m_Icon, icon));
        m_Button->SetListener({this, &FusionElementWidget::OnClicked});
    }
    void Show(bool isSelected, bool canFuse)
    {
        m_Selected->setActive(isSelected);
        m_CanFuse->setActive(canFuse && !isSelected);
    }
    eng::Notice<size_t> Clicked;

private:
    void OnClicked() { Clicked.tell(m_Index); }

    size_t m_Index = 0;
};

/// Makes dust into shards, and shards into orbs: as many at a time as the player likes and can pay.
class ElementFusionScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(ElementFusionScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Object>, m_Content); // of the elements
    FIELD(eng::Handle<FusionElementWidget>, m_ElementTemplate);
    FIELD(eng::AssetAddress, m_UniversalIcon);
    FIELD(std::vector<eng::Handle<ElementFuseItemWidget>>, m_Grades); // on pillars: dust, shard, orb
    FIELD(std::vector<eng::Handle<TextHandler>>, m_Rates); // from each to the next
    FIELD(LocalizedTermId, m_RateText); // {0}: how many make one
    FIELD(eng::Handle<eng::Image>, m_Flyer); // from one pillar to the next
    FIELD(eng::Handle<eng::Object>, m_FusePanel);
    FIELD(eng::Handle<ElementFuseItemWidget>, m_Source); // what the chosen number of fusions takes
    FIELD(eng::Handle<ElementFuseItemWidget>, m_Target); // and makes
    FIELD(eng::Handle<eng::Slider>, m_QuantitySlider);
    FIELD(eng::Handle<TextHandler>, m_Quantity); // of how many that are possible
    FIELD(eng::Handle<GuiButton>, m_MinusButton);
    FIELD(eng::Handle<GuiButton>, m_PlusButton);
    FIELD(eng::Handle<GuiButton>, m_MaxButton); // as many as are possible
    FIELD(eng::Handle<GuiButton>, m_FuseButton);
    FIELD(eng::Handle<PriceListWidget>, m_Payment);
    FIELD(eng::Handle<TextHandler>, m_Names);
    FIELD(LocalizedTermId, m_NamesText); // {0} of {1} make one of {2}
    FIELD(LocalizedTermId,
        m_NotEnoughSubstance); // instead of it; {0}: what is too little, {1}: where it comes from

    struct Element {
        CardUpgradeCurrencies Currencies;
        eng::AssetAddress Icon;
    };
    std::vector<Element> m_Elements;
    std::vector<FusionElementWidget*> m_Tabs;
    size_t m_Element = 0; // the chosen one
    ItemSettingsID m_Selected;
    int m_SelectedQuantity = 1;
    int m_MaxQuantity = 0;
    InventoryItemCreateData m_InFlight; // made, but not on its pillar yet

    void Initialize(IContext&) override
    {
        m_QuantitySlider->changed.add({this, &ElementFusionScreen::OnQuantityChanged});
        m_MinusButton->SetListener({this, &ElementFusionScreen::DecreaseQuantity});
        m_PlusButton->SetListener({this, &ElementFusionScreen::IncreaseQuantity});
        m_MaxButton->SetListener({this, &ElementFusionScreen::TakeGreatestQuantity});
        m_FuseButton->SetListener({this, &ElementFusionScreen::AskToFuse});
        m_Payment->Changed.add({this, &ElementFusionScreen::Refresh});
        for (const eng::Handle<ElementFuseItemWidget>& grade : m_Grades)
            grade->Clicked.add({this, &ElementFusionScreen::OnGradeClicked});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto& settings = Settings<CardUpgradeSettings>();
        m_Elements = {{settings.Universal, m_UniversalIcon}};
        for (const CardUpgradeElementCurrencies& element : settings.Elements)
            m_Elements.push_back({element.Currencies, element.Element->Icon});
        m_Tabs = PopulateChildWidgets(
            *m_Content, *m_ElementTemplate, m_Elements.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < m_Tabs.size(); ++i) {
            m_Tabs[i]->SetElement(i, m_Elements[i].Icon);
            m_Tabs[i]->Clicked.clear();
            m_Tabs[i]->Clicked.add({this, &ElementFusionScreen::OnElementClicked});
        }
        if (const auto* source = dataDelivery.Get<FusionSource>())
            SelectCurrency(source->Currency);
        if (m_Selected.IsEmpty())
            SelectFirstToFuse();
        m_SelectedQuantity = 1;
        m_InFlight = {};
        Refresh();
        return eng::finished();
    }

    // --- choosing

    static std::array<ItemSettingsID, 3> GradesOf(const Element& element)
    {
        return {element.Currencies.Tier1, element.Currencies.Tier2, element.Currencies.Tier3};
    }
    /// What it can be fused from, for the best grade.
    void SelectCurrency(const ItemSettingsID& currency)
    {
        for (size_t i = 0; i < m_Elements.size(); ++i) {
            const auto grades = GradesOf(m_Elements[i]);
            const auto found = std::ranges::find(grades, currency);
            if (found == grades.end())
                continue;
            m_Element = i;
            m_Selected = found == std::prev(grades.end()) ? grades[1] : *found;
        }
    }
    std::optional<ItemSettingsID> FindToFuse(const Element& element) const
    {
        for (const ItemSettingsID& currency : GradesOf(element))
            if (currency.IsValid() && Service<ElementFusionService>().GetMaxFuses(currency) > 0)
                return currency;
        return {};
    }
    void SelectFirstToFuse()
    {
        for (const Element& element : m_Elements)
            if (const auto currency = FindToFuse(element))
                return SelectCurrency(*currency);
        SelectCurrency(m_Elements.front().Currencies.Tier1);
    }
    void OnElementClicked(size_t index)
    {
        SelectCurrency(FindToFuse(m_Elements[index]).value_or(m_Elements[index].Currencies.Tier1));
        SetQuantity(1);
    }
    /// A tap chooses what to make; dust can only be taken.
    void OnGradeClicked(ElementFuseItemWidget& grade)
    {
        const auto grades = GradesOf(m_Elements[m_Element]);
        m_Selected = grade.Currency() == grades[2] ? grades[1] : grades[0];
        SetQuantity(1);
    }
    void OnQuantityChanged(float value) { SetQuantity(eng::nearestInt(value)); }
    void DecreaseQuantity() { SetQuantity(m_SelectedQuantity - 1); }
    void IncreaseQuantity() { SetQuantity(m_SelectedQuantity + 1); }
    void TakeGreatestQuantity() { SetQuantity(m_MaxQuantity); }
    void SetQuantity(int quantity)
    {
        m_SelectedQuantity = quantity;
        Refresh();
    }

    // --- showing

    void Refresh()
    {
        for (size_t i = 0; i < m_Tabs.size(); ++i)
            m_Tabs[i]->Show(i == m_Element, FindToFuse(m_Elements[i]).has_value());
        const auto conversion = Service<ElementFusionService>().GetConversion(m_Selected);
        ShowGrades(conversion ? conversion->Target : ItemSettingsID());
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
        m_MaxButton->setInteractable(m_SelectedQuantity < m_MaxQuantity);
        m_FuseButton->setInteractable(m_SelectedQuantity > 0);
        ShowRecipe(*conversion, std::max(1, m_SelectedQuantity)); // that of one while none is possible
    }

    void ShowGrades(const ItemSettingsID& wanted)
    {
        const auto grades = GradesOf(m_Elements[m_Element]);
        for (size_t i = 0; i < grades.size(); ++i) {
            const int inFlight = grades[i] == m_InFlight.Sid ? m_InFlight.Count : 0;
            const int count = Service<IInventoryController>().GetItemsCountByID(grades[i]) - inFlight;
            m_Grades[i]->SetData(grades[i], count);
            m_Grades[i]->SetFaded(count == 0);
            m_Grades[i]->SetSelected(grades[i] == wanted);
        }
        for (size_t i = 0; i < m_Rates.size(); ++i)
            if (const auto conversion = Service<ElementFusionService>().GetConversion(grades[i]))
                m_Rates[i]->SetText(m_RateText.GetTranslationFormatted(conversion->Recipe.InputAmount));
    }

    void ShowRecipe(const ElementFusionService::Conversion& conversion, int quantity)
    {
        const ElementFusionRecipe& recipe = conversion.Recipe;
        const int input = quantity * recipe.InputAmount;
        const int lacking = Service<ElementFusionService>().GetPrice(m_Selected, quantity).front().Count
            - Service<IInventoryController>().GetItemsCountByID(m_Selected); // it may be paid with, too
        const bool isEnough = lacking <= 0;
        m_Source->SetData(m_Selected, input);
        m_Source->SetAffordable(isEnough);
        m_Target->SetData(conversion.Target, quantity);
        m_Payment->SetPrice({{recipe.PaymentCurrency, quantity * recipe.PaymentAmount}},
            isEnough ? InventoryItemCreateData() : InventoryItemCreateData{m_Selected, lacking});
        const std::string name = m_Selected->GetItemName();
        m_Names->SetText(isEnough ? m_NamesText.GetTranslationFormatted(
                                        recipe.InputAmount, name, conversion.Target->GetItemName())
                                  : m_NotEnoughSubstance.GetTranslationFormatted(name, GetDescription()));
    }

    std::string GetDescription() const
    {
        const auto* described = dynamic_cast<const IItemDescription*>(m_Selected.GetSettings());
        return described ? described->GetDescription() : "";
    }

    // --- fusing

    void AskToFuse() { m_Payment->Pay({this, &ElementFusionScreen::Fuse}); }
    void Fuse()
    {
        const auto conversion = Service<ElementFusionService>().GetConversion(m_Selected);
        if (!conversion)
            return;
        m_InFlight = {conversion->Target, m_SelectedQuantity}; // before all screens hear of it
        if (!Service<ElementFusionService>().Fuse(m_Selected, m_SelectedQuantity))
            return Land();
        SetQuantity(1);
        const size_t from = m_Selected == GradesOf(m_Elements[m_Element])[0] ? 0 : 1;
        GuiButton::Rest(); // a second tap would fuse once more
        Fly(m_Grades[from]->Icon(), m_Grades[from + 1]->Icon());
    }

    void Land()
    {
        m_InFlight = {};
        Refresh();
    }

    void Fly(const eng::Image& from, const eng::Image& to)
    {
        constexpr double Seconds = 0.4;
        eng::Object& flyer = m_Flyer->object();
        eng::tween::kill(flyer);
        m_Flyer->setSprite(from.sprite());
        flyer.setActive(true);
        flyer.setPosition(from.object().position());
        const eng::Handle<eng::Object> target(&to.object());
        eng::tween::sequence()
            .append(eng::tween::move(flyer, to.object().position(), Seconds).ease(eng::Ease::InOutQuad))
            .call([this, target] {
                m_Flyer->object().setActive(false);
                Land();
                eng::tween::complete(*target);
                eng::tween::punchScale(*target, target->localScale() * 0.24f, 0.46).on(eng::Clock::Real);
            })
            .bindTo(flyer)
            .on(eng::Clock::Real);
    }
};

} // namespace Corvane
