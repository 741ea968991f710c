#pragma once

#include "battle/agents/units/TrapBase.h"

namespace Corvane {

/// A trap that stands in the way: who walks into it stops and tears at it, until it breaks.
class BlockingTrap : public TrapBase {
    DESCRIBED(BlockingTrap, TrapBase)
    FIELD(float, m_EnemyMoveZOnSpawn) = 0; // where enemies go on whom it is put; 0: they stay

public:
    void Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner) override;
    void DeSpawn() override;

protected:
    /// Lets go whoever isn't inside any more. Who has come since the last time attacks it from now on; they
    /// are the answer.
    Enemies Hold(Enemies inside);
    /// Cards that make it stronger do so at once, and mend nothing.
    void UpdateAttributes() override;

private:
    std::vector<int> m_HitEnemies; // spawn indices of those who were there at the last look
    std::vector<eng::Handle<EnemyBase>> m_RegisteredEnemies; // those who attack it
};

} // namespace Corvane
