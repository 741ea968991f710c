#include "battle/agents/projectiles/LaserProjectile.h"

#include "battle/agents/IEnemyTarget.h"
#include "engine/base/Log.h"
#include "settings/attacks/ProjectileAttackActionSetting.h"

namespace Corvane {

void LaserProjectile::InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup)
{
    constexpr float Reach = 100; // world units
    ProjectileBase::InitializeOnSpawn(attack, setup);
    m_HitCounter = 0;
    m_HitIntervalTimer = 0;
    m_Target = nullptr;
    const eng::Ray ray{setup.Position, object().forward()};
    m_EndPosition = ray.at(Reach);
    eng::Hit hit;
    if (eng::Colliders::current().ray(ray, Reach, EnemyHitLayerMask(), {&hit, 1})
        && eng::as<IDamageable>(hit.collider->owner())) {
        m_Target = hit.collider;
        m_EndPosition = hit.point;
    } else {
        eng::logError("An enemy's beam has found no wall", this);
    }
    if (m_BeamEmitter) {
        m_BeamEmitter->SetBeam(setup.Size);
        m_BeamEmitter->SetBeam(setup.Position, m_EndPosition);
        m_BeamEmitter->PlayBeam();
    }
}

void LaserProjectile::HitOnce()
{
    ++m_HitCounter;
    if (!m_Target)
        return;
    eng::as<IDamageable>(m_Target->owner())->TakeDamage(GetAttack(), m_EndPosition);
    Effects().Play(Setting().HitSound);
    Effects().Feel(Setting().HitFeelActionId);
}

void LaserProjectile::TargetCollisionDetection(eng::Vec3, eng::Vec3, float time)
{
    if (m_HitCounter == 0)
        HitOnce();
    if (m_HitCounter >= m_Setup.HitCount || m_Setup.HitInterval <= 0) {
        EndOfLife(EndEffect::Hidden, m_Setup.Position);
        return;
    }
    m_HitIntervalTimer += time;
    while (m_HitIntervalTimer >= m_Setup.HitInterval) {
        m_HitIntervalTimer -= m_Setup.HitInterval;
        HitOnce();
        if (m_HitCounter < m_Setup.HitCount)
            continue;
        EndOfLife(EndEffect::Shown, m_EndPosition);
        return;
    }
}

void LaserProjectile::EndAttack()
{
    if (!HasEnded())
        EndOfLife(EndEffect::Hidden, m_EndPosition);
}

} // namespace Corvane
