#pragma once

#include "engine/types/Described.h"

namespace Corvane {

/// Of one reward on a ladder of them.
ENUMERATION(RewardState, Locked, ReadyToClaim, Claimed)

} // namespace Corvane
