/*
 * Fires one beam per attack and strikes with it at intervals. OnCooldown finds a target, launches
 * the beam and strikes at once; OnUpdateInternal makes the later strikes and keeps the beam on its
 * target in between. The target itself is held by the agent's attacks, not here, and Strike looks
 * for a new one when it is gone. EndAttack lets go of the beam and the target, and a null
 * m_Projectile means that no attack is going on.
 */
#include "battle/agents/units/FocusedLaserHero.h"

#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/attacks/VolleyGeometry.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/projectiles/ProjectileFocusedLaser.h"
#include "battle/field/FieldDescription.h"
#include "framework/IContext.h"

namespace Corvane {

using eng::Vec3;

void FocusedLaserHero::Initialize(const UnitInventoryItem& card, IContext& context)
{
    HeroBase::Initialize(card, context);
    m_TargetCastService = context.Services().Require<TargetCastService>();
}

void FocusedLaserHero::Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner)
{
    HeroBase::Spawn(spawnIndex, place, owner);
    Forget();
}

void FocusedLaserHero::ResetUnit()
{
    EndAttack();
    HeroBase::ResetUnit();
}

void FocusedLaserHero::Forget()
{
    m_Projectile = nullptr;
    m_HitIntervalTimer = 0;
    m_HitCounter = m_DamageRampHitCount = m_DamageRampTargetSpawnIndex = 0;
}

EnemyBase* FocusedLaserHero::FindTarget(float reach)
{
    TargetCastData data;
    data.TargetingPosition = GetPosition();
    data.AttackRadiusMax = reach;
    EnemyBase* target = m_TargetCastService->FindTarget(data);
    AttackActionAgent().Attacks().SetCurrentTarget(target);
    return target;
}

bool FocusedLaserHero::OnCooldown(float timeAfterFromCooldown)
{
    EnemyBase* target = FindTarget(Figures().AttackRadiusMax);
    if (!target)
        return false;
    ShowShot();
    target->SetTargetCooldown();

    const float height = Field().GetNormalShootingPlanePosition().y;
    const Vec3 from(GetPosition().x, height, GetPosition().z);
    const Vec3 at(target->GetPosition().x, height, target->GetPosition().z);
    // The predicted place serves the turn and the launch only; afterwards the beam follows the
    // enemy itself.
    const Vec3 hit
        = VolleyGeometry::PredictedTargetHitPosition(from, at, target->GetVelocity(), Figures().Speed);
    TurnTo(hit - from);

    // Before the launch, since it would drop the new beam too. Each attack thus starts without any
    // gain in damage.
    Forget();
    GameAttackActionAgent& agent = AttackActionAgent();
    AttackData attack;
    attack.SimulationTime = timeAfterFromCooldown;
    m_Projectile = eng::as<ProjectileFocusedLaser>(
        agent.Attacks().Launch(UnitSetting().AttackActionId, attack, {from, hit - from, at, hit}, target));
    const AttackActionItem& action = *agent.GetActionItem(UnitSetting().AttackActionId);
    m_DamageRampPerHit = std::max(
        0.f, static_cast<float>(agent.GetItemAttributePower(action, action.Figures.DamageRampAttributeId)));
    m_PreserveDamageRampOnTargetSwitch
        = agent.GetItemAttributePower(action, m_DamageRampPersistenceAttributeId) > 0;
    // The first strike falls at once, so 5 hits at an interval of 0.2 are over after 0.8 seconds.
    Strike();
    BlockCooldownWhileItHits();
    return true;
}

void FocusedLaserHero::OnUpdateInternal(float time)
{
    HeroBase::OnUpdateInternal(time);
    if (!m_Projectile)
        return;
    m_HitIntervalTimer += time;
    // A long frame makes up for what it missed: 0.5 seconds at an interval of 0.2 are 2 strikes,
    // with 0.1 left over. EndAttack clears m_Projectile, and that stops the loop even at an
    // interval of 0.
    while (m_Projectile && m_HitIntervalTimer >= Figures().HitInterval) {
        m_HitIntervalTimer -= Figures().HitInterval;
        Strike();
        if (m_HitCounter >= Figures().HitCount
            || Figures().HitInterval <= 0) // by design: it strikes twice at least
            EndAttack();
    }
    HoldBeamOnTarget();
}

void FocusedLaserHero::HoldBeamOnTarget()
{
    const EnemyBase* target = AttackActionAgent().Attacks().GetCurrentTarget();
    if (target && m_Projectile)
        m_Projectile->UpdateTarget(*target, Muzzle());
}

void FocusedLaserHero::Strike()
{
    constexpr float FartherWhileItBurns = 3; // times its reach
    // Counted even if nobody is found, so an attack without a target still comes to its end.
    ++m_HitCounter;
    EnemyBase* target = AttackActionAgent().Attacks().GetCurrentTarget();
    if (!target) {
        target = FindTarget(Figures().AttackRadiusMax * FartherWhileItBurns);
        if (target)
            TurnTo(target->GetPosition() - GetPosition());
    }
    if (!m_Projectile)
        return;
    if (!target)
        return m_Projectile->Hide();
    // The exchange stands left of the &&, so the present target is remembered even when the gain
    // is kept.
    if (target->GetSpawnIndex() != std::exchange(m_DamageRampTargetSpawnIndex, target->GetSpawnIndex())
        && !m_PreserveDamageRampOnTargetSwitch)
        m_DamageRampHitCount = 0;
    // With 0.25 per hit, the strikes on one enemy do 1, 1.25, 1.5 times the damage and so on,
    // until the limit of 2 holds them. A limit below 1 counts as 1.
    const float ramp = 1 + m_DamageRampPerHit * static_cast<float>(m_DamageRampHitCount++);
    m_Projectile->UpdateTarget(*target, Muzzle());
    m_Projectile->AttackTarget(std::min(std::max(m_MaxDamageRampMultiplier, 1.f), ramp));
}

void FocusedLaserHero::EndAttack()
{
    // The beam has to be told first, since Forget drops the handle to it.
    if (m_Projectile)
        m_Projectile->EndAttack();
    AttackActionAgent().Attacks().SetCurrentTarget(nullptr);
    Forget();
}

} // namespace Corvane
