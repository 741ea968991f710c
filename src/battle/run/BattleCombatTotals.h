#pragma once

#include <cstdint>

namespace Corvane {

/// What the player's side did in a run.
struct BattleCombatTotals {
    int EnemiesDefeated = 0;
    int64_t DamageDealt = 0;
};

} // namespace Corvane
