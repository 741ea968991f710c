#pragma once

#include "abilities/AbilityIds.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "ui/tooltips/ExplainedWidget.h"

namespace Corvane {

struct FigureNote {
    std::string Below{}; // two words under the number
    std::string Text{}; // the rest, for who touches it
};

/// One number of a unit, and what its next level adds. Whoever touches it reads what it counts.
class UnitAttributeWidget final : public ExplainedWidget {
    DESCRIBED(UnitAttributeWidget, ExplainedWidget)
    FIELD(eng::Handle<TextHandler>, m_AttrName); // may be none, like the icon
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Value);
    FIELD(eng::Handle<TextHandler>, m_ValueLevelUp);
    FIELD(LocalizedTermId, m_NextText); // {0}: what it adds; none where a button beside it says so

public:
    void SetData(const AttributeSettingId& attribute, double now, double next, FigureNote note = {});
    bool HasUpgrade() const { return m_HasUpgrade; } // the next level changes it

private:
    TooltipScreenSceneryData Explain() const override;

    AttributeSettingId m_Attribute;
    std::string m_Note;
    std::string m_Number;
    bool m_HasUpgrade = false;
};

} // namespace Corvane
