#include "battle/agents/enemies/SimpleEnemy.h"

#include "battle/agents/enemies/EnemyStates.h"
#include "settings/gameplay/GameplayCommonSetting.h"

namespace Corvane {

void SimpleEnemy::Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex)
{
    EnemyBase::Spawn(worldPosition, owner, spawnIndex);
    if (m_ShieldObject)
        m_ShieldObject->setActive(true);
}

void SimpleEnemy::CreateEnemyStates(EnemyStateMachine& states)
{
    const float cooldown = CooldownPower();
    states.Add<EnemyStateWalk>(*this);
    states.Add<EnemyStateKnockback>(*this, Field());
    states.Add<EnemyStateAttackTrap>(
        *this, EnemyStateAttack::Setup{.CooldownTimeAttributeValue = cooldown, .AttackAnimationTime = 1.3f});
    states.Add<EnemyStateAttackWall>(*this,
        EnemyStateAttack::Setup{.InitialCooldown = Common().EnemyInitialCooldownDefendedBase,
            .CooldownTimeAttributeValue = cooldown,
            .AttackAnimationTime = m_AttackAnimationTime});
    states.Add<EnemyStateDead>(*this);
}

void SimpleEnemy::OnLostDefense()
{
    if (m_ShieldObject)
        m_ShieldObject->setActive(false);
    if (!m_IncreaseSpeedOnShieldLost)
        return;
    const bool isSlowed = !eng::nearly(MoveSpeedMultiplier(), m_NormalSpeedMultiplier);
    m_NormalSpeedMultiplier = AttributePower(Common().RuntimeMoveSpeedMultiplierAttr);
    if (!isSlowed)
        SetMoveSpeedMultiplier({});
}

} // namespace Corvane
