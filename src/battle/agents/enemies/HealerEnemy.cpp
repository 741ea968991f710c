/*
 * Supplies the healing for a supporting enemy: radius and cooldown come from the same heal action
 * when the instance is set up, and Support uses them on the fellows in reach.
 */
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/enemies/SupportEnemy.h"

namespace Corvane {

/// Heals those around it, but no other healer.
class HealerEnemy final : public SupportEnemy {
    DESCRIBED(HealerEnemy, SupportEnemy)

    void OnNewInstance(const EnemySettingId& enemyId, IContext& context) override
    {
        SupportEnemy::OnNewInstance(enemyId, context);
        const AttackActionSettingId& heal = EnemySetting().HealAttackActionId;
        m_HealRadius = AttackActionAgent().GetFigures(heal).AttackRadiusMax;
        m_SupportCooldown = ItemPower(heal, Common().CooldownAttributeId);
    }

    void Support() override
    {
        // Healers are left out, so two of them can't keep each other alive this way.
        const bool anyHealed = HealFellows(m_HealRadius,
            [](const EnemyBase& fellow) { return !eng::is<HealerEnemy>(&fellow) && fellow.CanBeHealed(); });
        ShowDeed(anyHealed ? EnemyDeed::Helps : EnemyDeed::HelpsNobody);
    }

    float m_HealRadius = 0;
};

} // namespace Corvane
