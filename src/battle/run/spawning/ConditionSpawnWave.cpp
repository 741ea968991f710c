#include "battle/run/spawning/EnemySpawnService.h"
#include "framework/Condition.h"
#include "framework/ConditionCompare.h"

namespace Corvane {

/// Compares the number of the present wave, from 1 on. Never holds outside of battles.
class ConditionSpawnWave final : public Condition {
    DESCRIBED(ConditionSpawnWave, Condition)
    FIELD(ConditionCompare, m_Compare, eng::storedAs("C")) = ConditionCompare::BiggerEqual;
    FIELD(int, m_Wave, eng::storedAs("W")) = 0;

    bool Holds(const IContext& context) const override
    {
        const auto* spawner = InScene<EnemySpawnService>(context);
        return spawner && Compare(m_Compare, spawner->GetWaveIndex() + 1, m_Wave);
    }
};

} // namespace Corvane
