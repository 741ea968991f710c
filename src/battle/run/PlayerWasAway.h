#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// Among the data of a screen over the battle: it was opened because the player went to another app.
struct PlayerWasAway final : Locatable { };

} // namespace Corvane
