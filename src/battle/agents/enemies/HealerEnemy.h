#pragma once

#include "battle/agents/enemies/ShootingEnemy.h"

namespace Corvane {

/// Heals the enemies around it every few seconds, whatever else it does, and shoots. The bar above it tells
/// when it heals next.
class HealerEnemy final : public ShootingEnemy {
    DESCRIBED(HealerEnemy, ShootingEnemy)
    FIELD(float, m_AttackAnimationTime) = 0.5f; // seconds until its shot flies

public:
    void OnNewInstance(const EnemySettingId& enemyId, IContext& context) override;
    void Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex) override;
    void Attack() override;

private:
    void CreateEnemyStates(EnemyStateMachine& states) override;
    void OnUpdateInternal(float time) override;
    bool HealNearbyEnemies(); // false: nobody needed it

    float m_HealRadius = 0;
    float m_HealCooldownTime = 0, m_HealCooldownTimer = 0; // seconds
};

} // namespace Corvane
