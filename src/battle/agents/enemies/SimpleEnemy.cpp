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

std::vector<std::unique_ptr<BaseState>> SimpleEnemy::CreateEnemyStates()
{
    std::vector<std::unique_ptr<BaseState>> states;
    states.push_back(std::make_unique<EnemyStateWalk>(*this));
    states.push_back(std::make_unique<EnemyStateKnockback>(*this));
    states.push_back(std::make_unique<EnemyStateAttackTrap>(*this,
        EnemyStateAttack::Setup{.CooldownTimeAttributeValue = CooldownPower(), .AttackAnimationTime = 1.3f}));
    states.push_back(std::make_unique<EnemyStateAttackWall>(*this,
        EnemyStateAttack::Setup{.InitialCooldown = Common().EnemyInitialCooldownDefendedBase,
            .CooldownTimeAttributeValue = CooldownPower(),
            .AttackAnimationTime = m_AttackAnimationTime}));
    states.push_back(std::make_unique<EnemyStateDead>(*this));
    return states;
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
