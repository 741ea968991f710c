#pragma once

#include "engine/assets/AssetRef.h"
#include "ui/conditions/ConditionWrapperSetting.h"

namespace Corvane {

/// A named condition with a picture of what it opens: players see it where they read what is still to come.
class GraphicsConditionWrapperSetting final : public ConditionWrapperSetting {
    DESCRIBED(GraphicsConditionWrapperSetting, ConditionWrapperSetting)
public:
    FIELD(eng::AssetAddress, m_Icon);
    FIELD(LocalizedTermId, m_Opens); // what it is
};

} // namespace Corvane
