#pragma once

#include "abilities/AbilityIds.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "engine/ui/PointerHandlers.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// One number of a unit, and what its next level adds. Whoever touches it reads what it counts.
class UnitAttributeWidget final : public ScreenWidget,
                                  public IInitializeWithContext,
                                  public eng::PointerClickHandler {
    DESCRIBED(UnitAttributeWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_AttrName); // may be none, like the icon
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Value);
    FIELD(eng::Handle<TextHandler>, m_ValueLevelUp);

public:
    void SetData(const AttributeSettingId& attribute, double now, double next);
    bool HasUpgrade() const { return m_HasUpgrade; } // the next level changes it

private:
    void Initialize(IContext& context) override { m_Context = &context; }
    void pointerClicked(eng::PointerData& pointer) override;

    IContext* m_Context = nullptr;
    AttributeSettingId m_Attribute;
    bool m_HasUpgrade = false;
};

} // namespace Corvane
