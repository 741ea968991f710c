#include "battle/run/spawning/EnemySpawnService.h"
#include "framework/Condition.h"
#include "framework/ConditionCompare.h"

namespace Corvane {

/// Compares the number of the present wave, from 1 on, with `W`. Never holds outside of battles.
class ConditionSpawnWave final : public Condition {
    DESCRIBED(ConditionSpawnWave, Condition)
    FIELD(ConditionCompare, C) = ConditionCompare::BiggerEqual;
    FIELD(int, W) = 0;

    bool Holds(const IContext& context) const override
    {
        const auto* spawner = InScene<EnemySpawnService>(context);
        return spawner && Compare(C, spawner->GetWaveIndex() + 1, W);
    }
};

} // namespace Corvane
