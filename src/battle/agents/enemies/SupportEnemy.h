#pragma once

#include "battle/agents/enemies/ShootingEnemy.h"

namespace Corvane {

/// Shoots, and does something for its side every few seconds, whatever else it does. The bar above it tells
/// when.
class SupportEnemy : public ShootingEnemy {
    DESCRIBED(SupportEnemy, ShootingEnemy)
    FIELD(float, m_AttackAnimationTime) = 0; // seconds until its shot flies

public:
    void Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex) override;
    void Attack() override;

protected:
    virtual void Support() = 0;
    float m_SupportCooldown = 0; // seconds; known once the instance is made

private:
    void CreateEnemyStates(EnemyStateMachine& states) override;
    void OnUpdateInternal(float time) override;

    float m_SupportTimer = 0; // seconds since the last time
};

} // namespace Corvane
