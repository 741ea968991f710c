#pragma once

#include "battle/agents/enemies/ShootingEnemy.h"

namespace Corvane {

/// Shoots arrows. Archers that come later stop behind those of their kind who stand already.
class ArcherEnemy : public ShootingEnemy {
    DESCRIBED(ArcherEnemy, ShootingEnemy)
    FIELD(float, m_WhenHideArrow) = 0.2f; // seconds from the draw to the shot
    FIELD(float, m_StoppingDistance) = 1.5f; // for each archer before it
    FIELD(eng::Vec2, m_CooldownOffsetRange) { 0, 0.25f }; // seconds

public:
    void Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex) override;
    void Attack() override;
    void OnDead() override;

protected:
    void CreateEnemyStates(EnemyStateMachine& states) override;
    void OnUpdateInternal(float time) override;
    void OnReachedAttackDistance() override { m_LookingForAnotherArcher = false; }
    virtual void OnProjectileSpawned(float timeToHit) { static_cast<void>(timeToHit); } // seconds

private:
    void LookForAnotherArcher();

    bool m_LookingForAnotherArcher = false;
    int m_Frame = 0; // since it came
    float m_ShotTimer = 0; // seconds until the drawn arrow flies; 0: none
};

} // namespace Corvane
