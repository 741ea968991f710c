#pragma once

#include "abilities/attributes/AttributeSettings.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// A figure of a wall, and how much better it will be.
class WallAttributeWidget final : public ScreenWidget {
    DESCRIBED(WallAttributeWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Value);
    FIELD(eng::Handle<TextHandler>, m_Gain);

public:
    void SetData(const AttributeSettings& attribute, double now, double next);
    bool HasUpgrade() const { return m_HasUpgrade; }

private:
    bool m_HasUpgrade = false;
};

} // namespace Corvane
