/*
 * Extends a simple enemy so that losing its defense helps its fellows within the radius of its
 * heal attack. The radius is read when the instance is made.
 */
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/enemies/SimpleEnemy.h"

namespace Corvane {

/// When its own shield breaks, it mends those around it.
class DefenseRechargerEnemy final : public SimpleEnemy {
    DESCRIBED(DefenseRechargerEnemy, SimpleEnemy)

    void OnNewInstance(const EnemySettingId& enemyId, IContext& context) override
    {
        SimpleEnemy::OnNewInstance(enemyId, context);
        m_DefenseRechargeRadius
            = AttackActionAgent().GetFigures(EnemySetting().HealAttackActionId).AttackRadiusMax;
    }

    void OnLostDefense() override
    {
        SimpleEnemy::OnLostDefense();
        // The condition wants a shield that is damaged but not yet broken.
        const bool anyRecharged
            = HealFellows(m_DefenseRechargeRadius, std::mem_fn(&EnemyBase::CanDefenseBeRecharged));
        ShowDeed(anyRecharged ? EnemyDeed::Helps : EnemyDeed::HelpsNobody);
    }

    float m_DefenseRechargeRadius = 0;
};

} // namespace Corvane
