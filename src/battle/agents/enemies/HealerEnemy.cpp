#include "battle/agents/enemies/HealerEnemy.h"

#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/enemies/EnemyGameplayBar.h"
#include "battle/agents/enemies/EnemyStates.h"
#include "settings/attacks/ProjectileAttackActionSetting.h"
#include "settings/gameplay/GameplayCommonSetting.h"

namespace Corvane {

void HealerEnemy::OnNewInstance(const EnemySettingId& enemyId, IContext& context)
{
    ShootingEnemy::OnNewInstance(enemyId, context);
    const AttackActionSettingId& heal = EnemySetting().HealAttackActionId;
    m_HealRadius = ItemPower(heal, Common().GetActionAttributes(heal).AttackRadiusMaxAttributeId);
    m_HealCooldownTime = ItemPower(heal, Common().CooldownAttributeId);
}

void HealerEnemy::Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex)
{
    ShootingEnemy::Spawn(worldPosition, owner, spawnIndex);
    m_HealCooldownTimer = 0;
    if (DefenseBar())
        DefenseBar()->MakeVisible();
}

void HealerEnemy::CreateEnemyStates(EnemyStateMachine& states)
{
    states.Add<EnemyStateWalk>(*this);
    states.Add<EnemyStateKnockback>(*this, Field());
    states.Add<EnemyStateAttackWall>(*this,
        EnemyStateAttack::Setup{.CooldownTimeAttributeValue
            = ItemPower(EnemySetting().AttackActionId, Common().CooldownAttributeId),
            .AttackAnimationTime = m_AttackAnimationTime});
    states.Add<EnemyStateDead>(*this);
}

void HealerEnemy::OnUpdateInternal(float time)
{
    m_HealCooldownTimer += MoveSpeedMultiplier() * time;
    if (m_HealCooldownTimer > m_HealCooldownTime) {
        m_HealCooldownTimer = 0;
        PlayExtraEffects(HealNearbyEnemies() ? 0 : 1);
    }
    if (DefenseBar())
        DefenseBar()->SetProgress(m_HealCooldownTimer / m_HealCooldownTime);
}

bool HealerEnemy::HealNearbyEnemies()
{
    bool hasHealed = false;
    for (const eng::Collider* collider : FindEnemies(m_HealRadius)) {
        auto* enemy = eng::as<EnemyBase>(collider->owner());
        if (!enemy || eng::is<HealerEnemy>(enemy) || !enemy->CanBeHealed())
            continue;
        AttackActionInfo* heal = AttackActionAgent().CreateAttackInfo(EnemySetting().HealAttackActionId);
        if (!heal)
            return false;
        enemy->HitBy(*heal);
        Effects().Spawn(heal->Action->HitEnemy, enemy->GetPosition());
        AttackActionAgent().ReturnAttackInfo(*heal);
        hasHealed = true;
    }
    return hasHealed;
}

void HealerEnemy::Attack()
{
    m_AttackedBase = true;
    Shoot();
}

} // namespace Corvane
