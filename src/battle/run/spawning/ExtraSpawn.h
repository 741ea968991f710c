#pragma once

#include "battle/BattleIds.h"
#include "engine/base/Maths.h"

namespace Corvane {

/// One more enemy, on that square of the grid, so many seconds after that wave (from 0) has begun.
struct ExtraSpawn {
    EnemySettingId EnemyId;
    eng::Int2 GridPosition{0};
    float Delay = 0;
    int WaveIndex = 0;
};

} // namespace Corvane
