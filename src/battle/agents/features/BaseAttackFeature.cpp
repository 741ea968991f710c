/*
 * Prepares an attack that has no body and repeats it. Initialize sets up the agent and the loads,
 * Spawn starts the waiting time, and OnUpdate lets the cadence call the subclass's Attack. After
 * the first success the cooldown follows the agent's current attributes.
 */
#include "battle/agents/features/BaseAttackFeature.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/effects/ParticleManager.h"
#include "engine/tasks/Join.h"
#include "framework/IContext.h"

namespace Corvane {

eng::Task<> BaseAttackFeature::Initialize(IContext& context, int level)
{
    m_Common = context.Settings().Require<GameplayCommonSetting>();
    m_Effects = BattleEffects(context);
    m_Agent.Initialize(context);
    const LeveledUpgrades upgrades(m_Setting.AttrUpgrades, level);
    const eng::Guid id = m_Setting.GetGuid();
    m_Agent.Init({m_Setting.OwnerType, m_Setting.AttributeData, {id}, id, &upgrades, level});
    std::vector<eng::Task<>> loads;
    for (const AttackActionSettingId& attack :
        {m_Setting.MainAttackAction, m_Setting.GetSecondAttackAction()}) {
        // The second attack is optional and empty by default.
        if (attack.IsEmpty())
            continue;
        m_Agent.InitAdditionalAttack(attack, &upgrades);
        loads.push_back(context.Service<ParticleManager>().AllocateAttack(attack));
        loads.push_back(context.Service<ProjectileManager>().AllocateProjectile(attack));
    }
    // One task for all the loads, so the caller can await them together.
    return eng::all(std::move(loads));
}

void BaseAttackFeature::Spawn(eng::Vec3 position)
{
    m_Position = position;
    m_Agent.ResetAgent();
    m_Cadence.Begin(m_Common->HeroCooldownAfterSpawn);
    m_HasAttacked = false;
}

void BaseAttackFeature::OnUpdate(float time)
{
    m_Agent.OnUpdate(time);
    // The cadence advances in every update, even after the first success, because this operator
    // doesn't skip its right side.
    m_HasAttacked |= m_Cadence.Advance(time, [this](float overdue) { return Attack(overdue); });
    // Until an attack has succeeded, the waiting time set in Spawn must not be replaced by the
    // usual cooldown.
    if (!m_HasAttacked)
        return;
    const auto cooldown = static_cast<float>(
        m_Agent.GetAgentAttributePower(m_Common->GetCooldownAttrByElement(m_Setting.ElementType)));
    if (cooldown != m_Cadence.Cooldown()) // a card counts at once
        m_Cadence.SetCooldownInProgress(cooldown);
}

} // namespace Corvane
