#include "engine/assets/AssetRef.h"
#include "ui/conditions/ConditionWrapperSetting.h"

namespace Corvane {

/// A named condition with a picture of what it opens.
class GraphicsConditionWrapperSetting final : public ConditionWrapperSetting {
    DESCRIBED(GraphicsConditionWrapperSetting, ConditionWrapperSetting)
    FIELD(eng::AssetAddress, m_Icon);
};

} // namespace Corvane
