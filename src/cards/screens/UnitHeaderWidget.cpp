#include "cards/screens/UnitHeaderWidget.h"

#include "abilities/attributes/ElementSetting.h"
#include "cards/CardService.h"
#include "cards/screens/CardItem.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

void UnitHeaderWidget::Initialize(IContext&)
{
    m_PreviousButton->SetListener({this, &UnitHeaderWidget::OnPrevious});
    m_NextButton->SetListener({this, &UnitHeaderWidget::OnNext});
    m_ElementFilter->changed.add({this, &UnitHeaderWidget::OnFilter});
    for (const eng::Handle<CardKindWidget>& kind : m_Kinds)
        kind->Clicked.add({this, &UnitHeaderWidget::OnKind});
}

void UnitHeaderWidget::Open(const UnitSettingId& unit)
{
    const auto& cards = Service<CardService>();
    m_Units.clear();
    for (const UnitCardType type : {UnitCardType::Hero, UnitCardType::Weapon, UnitCardType::Trap})
        for (const int uid : cards.GetCompleteCardList(type, CardService::Unlocked::Any))
            m_Units.push_back(cards.GetUnitSettingsID(uid));
    FillFilter();
    const auto isKnown
        = [this](const UnitSettingId& wanted) { return std::ranges::find(m_Units, wanted) != m_Units.end(); };
    Show(isKnown(unit) ? unit : isKnown(m_Shown) ? m_Shown : m_Units.front());
}

void UnitHeaderWidget::FillFilter()
{
    std::vector<eng::DropDownOption> options(1);
    options[0].text = m_AllElementsText.GetTranslation();
    m_Elements.clear();
    for (const ElementSettingId& element : Settings<ElementSettingCollection>().GetAllSettingIds())
        if (std::ranges::any_of(
                m_Units, [&](const UnitSettingId& unit) { return unit->m_ElementType == element; })) {
            options.emplace_back().text = element->Description.GetTranslation();
            m_Elements.push_back(element);
        }
    m_ElementFilter->setOptions(std::move(options));
    m_ElementFilter->setSilently(0);
}

bool UnitHeaderWidget::Matches(const UnitSettingId& unit) const
{
    const int option = m_ElementFilter->value();
    return option <= 0 || unit->m_ElementType == m_Elements.at(static_cast<size_t>(option) - 1);
}

void UnitHeaderWidget::Step(size_t way)
{
    const auto shown = static_cast<size_t>(std::ranges::find(m_Units, m_Shown) - m_Units.begin());
    for (size_t i = 1; i <= m_Units.size(); ++i)
        if (const UnitSettingId& unit = m_Units[(shown + i * way) % m_Units.size()]; Matches(unit))
            return Show(unit);
}

void UnitHeaderWidget::OnFilter(int)
{
    GuiButton::Rest(); // what the open list has covered wasn't meant
    if (!Matches(m_Shown))
        OnNext();
}

void UnitHeaderWidget::OnKind(CardKindWidget& kind)
{
    if (m_Shown->m_CardType == kind.Type())
        return;
    const auto isWanted
        = [&](const UnitSettingId& unit) { return unit->m_CardType == kind.Type() && Matches(unit); };
    if (std::ranges::none_of(m_Units, isWanted))
        m_ElementFilter->setSilently(0); // there are no shadow weapons, say: then any will do
    const UnitSettingId last = m_LastOfKind[kind.Type()];
    if (!last.IsEmpty() && Matches(last))
        return Show(last);
    const auto first = std::ranges::find_if(m_Units, isWanted);
    if (first != m_Units.end())
        Show(*first);
}

void UnitHeaderWidget::Show(const UnitSettingId& unit)
{
    m_Shown = unit;
    m_LastOfKind[unit->m_CardType] = unit;
    for (const eng::Handle<CardKindWidget>& kind : m_Kinds)
        kind->SetOpen(kind->Type() == unit->m_CardType);
    m_Card->SetCard(unit);
    Changed.tell();
}

/// Opens another page for the unit that this one shows, in its place.
class OpenCardItemSceneryWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(OpenCardItemSceneryWidget, ScreenWidget)
    FIELD(eng::Handle<UnitHeaderWidget>, m_Unit);
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(ScenerySettingId, m_Scenery);

    void Initialize(IContext&) override { m_Button->SetListener({this, &OpenCardItemSceneryWidget::Open}); }
    void Open()
    {
        auto& sceneries = Service<ISceneryService>();
        sceneries.ShowUnder(m_Scenery, {CardItem(m_Unit->Shown())});
        eng::detach(sceneries.CloseTopScenery());
    }
};

} // namespace Corvane
