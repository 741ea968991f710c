#pragma once

#include "cards/screens/BasicCardWidget.h"
#include "cards/screens/CardKindWidget.h"
#include "engine/ui/DropDown.h"
#include "ui/LocalizedTermId.h"

#include <map>

namespace Corvane {

/// Names the hero, weapon or trap that a page shows, and leads to the others: round and round, through all or
/// those of one element, or at once to those of another kind.
class UnitHeaderWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(UnitHeaderWidget, ScreenWidget)
    FIELD(eng::Handle<BasicCardWidget>, m_Card);
    FIELD(eng::Handle<GuiButton>, m_PreviousButton);
    FIELD(eng::Handle<GuiButton>, m_NextButton);
    FIELD(std::vector<eng::Handle<CardKindWidget>>, m_Kinds);
    FIELD(eng::Handle<eng::DropDown>, m_ElementFilter);
    FIELD(LocalizedTermId, m_AllElementsText);

public:
    void Open(const UnitSettingId& unit); // none: the one that was shown last
    const UnitSettingId& Shown() const { return m_Shown; }
    eng::Notice<> Changed; // another one is shown

private:
    void Initialize(IContext& context) override;
    void FillFilter();
    void OnPrevious() { Step(m_Units.size() - 1); }
    void OnNext() { Step(1); }
    void OnFilter(int option);
    void OnKind(CardKindWidget& kind);
    void Step(size_t way);
    bool Matches(const UnitSettingId& unit) const; // the element that the player has chosen
    void Show(const UnitSettingId& unit);

    std::vector<UnitSettingId> m_Units; // all that there are
    std::vector<ElementSettingId> m_Elements; // of the filter's options, after the one for all
    UnitSettingId m_Shown; // none before the first time
    std::map<UnitCardType, UnitSettingId> m_LastOfKind; // that was shown
};

} // namespace Corvane
