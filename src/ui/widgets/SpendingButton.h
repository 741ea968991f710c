#pragma once

#include "engine/objects/Component.h"

namespace Corvane {

/// On a button that takes something from the player. A second tap on a spot where another screen's button lay
/// a moment ago isn't meant for it.
class SpendingButton final : public eng::Component {
    DESCRIBED(SpendingButton, eng::Component)
};

} // namespace Corvane
