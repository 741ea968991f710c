#include "battle/agents/projectiles/ProjectileArrow.h"

#include "battle/agents/IEnemyTarget.h"
#include "engine/collision/Collider.h"

#include <array>

namespace Corvane {

using eng::Vec3;

void ProjectileArrow::HitTarget(std::span<const eng::Hit> hits, Vec3 direction)
{
    for (const eng::Hit& hit : hits) {
        IEnemyTarget* target = GetEnemy(hit.collider);
        if (!target->IsValidTarget())
            continue;
        HitEnemy(*target, hit.point, direction);
        if (!CheckPenetration(hit.point, target->GetSpawnIndex()))
            return;
    }
}

void ProjectileAreaHits::InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup)
{
    ProjectileBase::InitializeOnSpawn(attack, setup);
    m_Pulses.Begin(setup.HitCount, setup.HitInterval);
}

void ProjectileAreaHits::TargetCollisionDetection(Vec3, Vec3, float time)
{
    const PulseClock::State state = m_Pulses.Advance(time, [this] { Pulse(); });
    if (state != PulseClock::State::GoesOn)
        EndOfLife(state == PulseClock::State::OverWithStrike ? EndEffect::Shown : EndEffect::Hidden,
            m_Setup.Position);
}

void ProjectileAreaHits::Pulse()
{
    std::array<eng::Collider*, 64> colliders;
    const int found = eng::Colliders::current().overlapSphere(
        m_Setup.Position, m_HitRadius, EnemyHitLayerMask(), colliders);
    StruckOnce struck;
    for (const eng::Collider* collider : std::span(colliders).first(static_cast<size_t>(found))) {
        IEnemyTarget* target = GetEnemy(collider);
        if (target && target->IsValidTarget() && struck.Add(target->GetSpawnIndex()))
            HitEnemy(*target, collider->object().position(), Vec3(0));
    }
}

} // namespace Corvane
