#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/enemies/IEnemyAbility.h"

namespace Corvane {

/// Once a second, while it is hurt, the enemy fires its second attack and gets a tenth of its health back.
/// That health is also the measure of its damage, which therefore must not grow with the enemies' attack,
/// too.
class LifeDrainAbility final : public eng::Component, public IEnemyAbility {
    DESCRIBED(LifeDrainAbility, eng::Component)

    void OnEnemyNewInstance(EnemyBase& enemy) override { m_EnemyBase = &enemy; }

    void OnUpdate(float time) override
    {
        EnemyBase& enemy = *m_EnemyBase;
        const AttackActionSettingId& drain = enemy.EnemySetting().Attack2ActionId;
        if (enemy.IsDeadOrInCache() || enemy.GetCurrentHealth() >= enemy.GetMaxHealth() || !drain.IsValid())
            return;
        m_Attack2Timer -= time;
        if (m_Attack2Timer > 0)
            return;
        const auto share = static_cast<double>(enemy.GetMaxHealth()) * 0.1;
        AttackData data;
        data.WantedTargetingPosition = data.FirePosition = enemy.GetPosition();
        data.ProtectedSpawnIndex = enemy.GetSpawnIndex();
        data.SimulationTime = -m_Attack2Timer;
        data.DamageMultiplier = static_cast<float>(share);
        data.TargetPositionToKeep = eng::Vec3(0); // the middle of the wall
        m_Attack2Timer += 1;
        enemy.AttackActionAgent().Attacks().Attack(drain, data, m_EmptyAttackUnit);
        enemy.AttackActionAgent().DirectResourceEffect(enemy.Common().HealthResourceGroupId, share);
    }

    EnemyBase* m_EnemyBase = nullptr; // on the same object
    EmptyAttackUnit m_EmptyAttackUnit;
    float m_Attack2Timer = 0; // seconds until the next one
};

} // namespace Corvane
