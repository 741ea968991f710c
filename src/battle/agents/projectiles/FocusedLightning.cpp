/*
 * Lightning that does its harm along a line fixed at spawn. The bolt starts its pulse clock at
 * spawn, strikes when the clock says so and ends with it. The branch picks a single enemy at
 * spawn; its first update with time hits that one and ends the branch. The kite hero's bolt runs
 * like the plain one and steps in only where an enemy is hit or killed.
 */
#include "battle/agents/projectiles/FocusedLightning.h"

#include "abilities/buffs/BuffSetting.h"
#include "battle/agents/attacks/GameAttackActionAgent.h"
#include "battle/agents/enemies/EnemyBase.h"

namespace Corvane {

using eng::Vec3;

// --- the bolt

void ProjectileFocusedLightning::InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup)
{
    ProjectileLine::InitializeOnSpawn(attack, setup);
    m_Pulses.Begin(setup.HitCount, setup.HitInterval);
    SetEnd(setup.TargetOrReach());
    Emitter().PlayBeam();
}

void ProjectileFocusedLightning::TargetCollisionDetection(Vec3, Vec3, float time)
{
    if (time <= 0)
        return;
    switch (m_Pulses.Advance(time, [this] { Strike(); })) {
    case PulseClock::State::GoesOn:
        return;
    case PulseClock::State::Over:
        // Both ways to end name the far end of the bolt as the place for the next attack;
        // otherwise EndOfLife would take the object's own position.
        return EndOfLife(EndEffect::Hidden, m_Setup.Position, 0, End());
    case PulseClock::State::OverWithStrike:
        return EndOfLife(EndEffect::Shown, End(), 0, End());
    }
}

// --- the branch

void ProjectileLightningBranch::InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup)
{
    ProjectileLine::InitializeOnSpawn(attack, setup);
    m_Target = FindTarget();
    Emitter().SetEnable(m_Target.exists());
    // Without a target it still lives until its first update with time, which ends it without a
    // hit.
    if (!m_Target)
        return;
    SetEnd(m_Target->GetPosition());
    Emitter().PlayBeam();
}

// Measures at the height of the branch, so an enemy's own height doesn't count. The best starts at
// the search radius: with enemies at 2.5, 1.2 and 2 it goes from 3 to 2.5 to 1.2, and the last is
// passed over. Null if nobody fits.
EnemyBase* ProjectileLightningBranch::FindTarget() const
{
    const Vec3 from = m_Setup.Position;
    eng::Colliders& field = eng::Colliders::current();
    std::array<eng::Collider*, 64> colliders;
    const int found = field.overlapSphere(from, m_SearchRadius, EnemyHitLayerMask(), colliders);
    EnemyBase* nearest = nullptr;
    float best = m_SearchRadius;
    for (const eng::Collider* collider : std::span(colliders).first(static_cast<size_t>(found))) {
        auto* enemy = eng::as<EnemyBase>(collider->owner());
        if (!enemy || !enemy->IsValidTarget() || enemy->GetSpawnIndex() == m_Setup.ProtectedSpawnIndex)
            continue;
        const Vec3 at(enemy->GetPosition().x, from.y, enemy->GetPosition().z);
        if (glm::distance(from, at) >= best || field.blocked(from, at, EnvironmentLayerMask()))
            continue;
        nearest = enemy;
        best = glm::distance(from, at);
    }
    return nearest;
}

void ProjectileLightningBranch::TargetCollisionDetection(Vec3, Vec3, float time)
{
    if (time <= 0)
        return;
    // The enemy may have died since the spawn, so it is asked again.
    if (EnemyBase* target = m_Target.get(); target && target->IsValidTarget())
        HitEnemy(*target, End(), eng::normalise(End() - m_Setup.Position), {});
    m_Target = nullptr;
    EndOfLife(EndEffect::Hidden, m_Setup.Position);
}

// --- the kite hero's

void ProjectileVuruduvLightning::InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup)
{
    ProjectileFocusedLightning::InitializeOnSpawn(attack, setup);
    m_BranchEnabled = OwnerPower(m_BranchEnableAttribute) > 0;
    m_KillBurstEnabled = OwnerPower(m_KillBurstEnableAttribute) > 0;
    m_FirstStunAvailable = setup.ChainIndex == 0 && OwnerPower(m_FirstStunEnableAttribute) > 0;
    m_BranchesCreated = 0;
}

Buff* ProjectileVuruduvLightning::FindStun() const
{
    for (Buff* buff : GetAttack().BuffAttackInfo)
        if (buff->Kind == m_StunBuff.GetSettings())
            return buff;
    return nullptr;
}

// For a sure first stun the buff's chance is 1 during this hit only. It goes back afterwards, even
// if the hit throws, because the buff belongs to the attack and later hits would stun for sure
// too. A hit without harm keeps the first stun for the next enemy.
bool ProjectileVuruduvLightning::HitEnemy(
    IEnemyTarget& target, Vec3 hitPosition, Vec3 hitDirection, std::optional<float> damageMultiplier)
{
    bool hasHurt = false;
    if (Buff* stun = m_FirstStunAvailable ? FindStun() : nullptr) {
        const float chance = std::exchange(stun->Chance, 1.f);
        try {
            hasHurt = ProjectileLine::HitEnemy(target, hitPosition, hitDirection, damageMultiplier);
        } catch (...) {
            stun->Chance = chance;
            throw;
        }
        stun->Chance = chance;
    } else {
        hasHurt = ProjectileLine::HitEnemy(target, hitPosition, hitDirection, damageMultiplier);
    }
    if (!hasHurt)
        return false;
    m_FirstStunAvailable = false;
    if (m_BranchEnabled && m_BranchesCreated < m_MaximumBranchesPerBolt
        && RollChance(static_cast<double>(m_BranchChance))) {
        ++m_BranchesCreated;
        GetAttack().Tell(AttackMoment::Custom, {hitPosition, hitDirection, target.GetSpawnIndex()});
    }
    return true;
}

// The base call is what tells the attack of the kill, so without the attribute or a lucky roll the
// attack doesn't hear of it.
void ProjectileVuruduvLightning::OnEnemyKilled(const SubAttackInfo& info)
{
    if (m_KillBurstEnabled && RollChance(static_cast<double>(m_KillBurstChance)))
        ProjectileFocusedLightning::OnEnemyKilled(info);
}

} // namespace Corvane
