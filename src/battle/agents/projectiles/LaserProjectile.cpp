/*
 * An enemy's beam that looks for its victim once, at spawn, and then hurts it at each strike of
 * its pulse clock. The ray fixes the target and the end point together, and damage, sound and the
 * shown end all use that point. It ends with the clock, or earlier through EndAttack.
 */
#include "battle/agents/projectiles/LaserProjectile.h"

#include "battle/agents/IEnemyTarget.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "engine/base/Log.h"

namespace Corvane {

void LaserProjectile::InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup)
{
    constexpr float Reach = 100; // world units
    ProjectileBase::InitializeOnSpawn(attack, setup);
    m_Pulses.Begin(setup.HitCount, setup.HitInterval);
    m_Target = nullptr;
    const eng::Ray ray{setup.Position, object().forward()};
    // Full reach comes first, so a beam that meets nothing it can damage is still drawn, 100 units
    // long.
    m_EndPosition = ray.at(Reach);
    eng::Hit hit;
    if (eng::Colliders::current().ray(ray, Reach, EnemyHitLayerMask(), {&hit, 1})
        && eng::as<IDamageable>(hit.collider->owner())) {
        m_Target = hit.collider;
        m_EndPosition = hit.point;
    } else {
        eng::logWarning("An enemy's beam has hit nothing", this); // it may stand in the decoy
    }
    if (m_BeamEmitter) {
        m_BeamEmitter->SetBeam(setup.Size);
        m_BeamEmitter->SetBeam(setup.Position + setup.Glide.Start, m_EndPosition);
        m_BeamEmitter->PlayBeam();
    }
}

void LaserProjectile::HitOnce()
{
    // The target can also vanish between two pulses; the beam then runs out its clock without
    // hitting.
    if (!m_Target)
        return;
    eng::as<IDamageable>(m_Target->owner())->TakeDamage(GetAttack(), m_EndPosition);
    Effects().Play(Setting().HitSound, m_EndPosition);
    Effects().Feel(Setting().HitFeelActionId);
}

void LaserProjectile::TargetCollisionDetection(eng::Vec3, eng::Vec3, float time)
{
    const PulseClock::State state = m_Pulses.Advance(time, [this] { HitOnce(); });
    if (state == PulseClock::State::Over)
        EndOfLife(EndEffect::Hidden, m_Setup.Position);
    else if (state == PulseClock::State::OverWithStrike)
        EndOfLife(EndEffect::Shown, m_EndPosition);
}

void LaserProjectile::EndAttack()
{
    // The clock may have ended it before, and the attack must hear of the end only once.
    if (!HasEnded())
        EndOfLife(EndEffect::Hidden, m_EndPosition);
}

} // namespace Corvane
