#pragma once

#include "battle/agents/enemies/EnemyBase.h"

namespace Corvane {

/// Walks to the wall and strikes it. One with a shield drops it on the way and runs on.
class SimpleEnemy : public EnemyBase {
    DESCRIBED(SimpleEnemy, EnemyBase)
    FIELD(eng::Handle<eng::Object>, m_ShieldObject); // may be none
    FIELD(bool, m_IncreaseSpeedOnShieldLost) = false;
    FIELD(float, m_AttackAnimationTime) = 0.4f; // seconds until a blow lands

public:
    void Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex) override;

protected:
    void CreateEnemyStates(EnemyStateMachine& states) override;
    void OnLostDefense() override;
};

} // namespace Corvane
