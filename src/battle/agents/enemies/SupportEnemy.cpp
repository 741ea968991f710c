/*
 * Runs a timer for the support beside the states that shoot, so neither waits for the other. A
 * subclass sets m_SupportCooldown in OnNewInstance, before the first update compares and divides
 * by it.
 */
#include "battle/agents/enemies/SupportEnemy.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/enemies/EnemyGameplayBar.h"
#include "battle/agents/enemies/EnemyStates.h"

namespace Corvane {

void SupportEnemy::Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex)
{
    ShootingEnemy::Spawn(worldPosition, owner, spawnIndex);
    m_SupportTimer = 0;
    if (DefenseBar())
        DefenseBar()->MakeVisible();
}

void SupportEnemy::CreateEnemyStates(EnemyStateMachine& states)
{
    AddRangedStates(states, *this,
        {.CooldownTimeAttributeValue = ItemPower(EnemySetting().AttackActionId, Common().CooldownAttributeId),
            .AttackAnimationTime = m_AttackAnimationTime});
}

void SupportEnemy::OnUpdateInternal(float time)
{
    // Slowing the enemy slows its support, too: at half speed a cooldown of 4 takes 8 seconds.
    m_SupportTimer += MoveSpeedMultiplier() * time;
    if (m_SupportTimer > m_SupportCooldown) {
        m_SupportTimer = 0;
        Support();
    }
    // Set after the reset, so the bar drops to empty in the update that gave the support.
    if (DefenseBar())
        DefenseBar()->SetProgress(m_SupportTimer / m_SupportCooldown);
}

void SupportEnemy::Attack()
{
    Shoot(WayToWall());
}

} // namespace Corvane
