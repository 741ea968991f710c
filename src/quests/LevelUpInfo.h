#pragma once

#include "inventory/RewardInfo.h"

namespace Corvane {

/// A level that the player is told of, with what it has brought.
struct LevelUpInfo final : Locatable {
    int LevelToAnnounce = 0;
    RewardInfo Reward;
};

} // namespace Corvane
