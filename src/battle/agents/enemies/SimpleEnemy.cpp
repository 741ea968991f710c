/*
 * Sets up an enemy that fights at close range and may carry a shield. The shield returns with each
 * Spawn and is hidden in OnLostDefense, which may also raise the speed.
 */
#include "battle/agents/enemies/SimpleEnemy.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/enemies/EnemyStates.h"

namespace Corvane {

void SimpleEnemy::Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex)
{
    EnemyBase::Spawn(worldPosition, owner, spawnIndex);
    if (m_ShieldObject)
        m_ShieldObject->setActive(true);
}

void SimpleEnemy::CreateEnemyStates(EnemyStateMachine& states)
{
    // Both kinds of melee state share this cooldown; only the second has an initial one.
    const float cooldown = CooldownPower();
    AddMeleeStates(states, *this,
        {.CooldownTimeAttributeValue = cooldown, .AttackAnimationTime = TrapAnimationTime},
        {.InitialCooldown = Common().EnemyInitialCooldownDefendedBase,
            .CooldownTimeAttributeValue = cooldown,
            .AttackAnimationTime = m_AttackAnimationTime});
}

void SimpleEnemy::OnLostDefense()
{
    if (m_ShieldObject) {
        ShowDeed(EnemyDeed::Breaks, m_ShieldObject->position());
        m_ShieldObject->setActive(false);
    }
    if (!m_IncreaseSpeedOnShieldLost)
        return;
    // Must be compared before the normal speed changes. If the speed differs from the normal one,
    // only the new normal is stored and the current speed is left alone; otherwise the new one
    // applies at once.
    const bool isSlowed = !eng::nearly(MoveSpeedMultiplier(), m_NormalSpeedMultiplier);
    m_NormalSpeedMultiplier = AttributePower(Common().RuntimeMoveSpeedMultiplierAttr);
    if (!isSlowed)
        SetMoveSpeedMultiplier({});
}

} // namespace Corvane
