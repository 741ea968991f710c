/*
 * Two shots that differ in how they find enemies: one takes those its flight has met, in the order
 * given, until it can pierce no more; the other stands still and strikes around its start in
 * pulses.
 */
#include "battle/agents/projectiles/ProjectileArrow.h"

namespace Corvane {

using eng::Vec3;

void ProjectileArrow::HitTarget(std::span<const eng::Hit> hits, Vec3 direction)
{
    for (const eng::Hit& hit : hits) {
        IEnemyTarget* target = GetEnemy(hit.collider);
        if (!target->IsValidTarget())
            continue;
        HitEnemy(*target, hit.point, direction);
        // Only hits that hurt use up penetration: with 1 it goes on after the first and ends at
        // the second.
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
    const PulseClock::State state
        = m_Pulses.Advance(time, [this] { StrikeAround(m_Setup.Position, m_HitRadius); });
    if (state != PulseClock::State::GoesOn)
        EndOfLife(state == PulseClock::State::OverWithStrike ? EndEffect::Shown : EndEffect::Hidden,
            m_Setup.Position);
}

} // namespace Corvane
