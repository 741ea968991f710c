#pragma once

#include "minigames/core/BaseMiniGameBehaviour.h"

namespace Corvane {

/// Takes what a step on the way of a minigame has earned, and shows it: a castle as a treasure. False: it
/// isn't due yet.
bool TakePrize(IContext& context, BaseMiniGameBehaviour& game, size_t step);

} // namespace Corvane
