/*
 * Moves a wall of fixed thickness forward while its width grows, and strikes in pulses.
 * MoveProjectile sets the width, Sweep turns it into sideways reach, and the base's collision
 * search runs just when the pulse clock calls for a strike.
 */
#include "battle/agents/projectiles/ProjectileBeamWall.h"

namespace Corvane {

using eng::Vec3;

void ProjectileBeamWall::InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup)
{
    constexpr float Thickness = 2; // a size, whatever its width
    ProjectileBase::InitializeOnSpawn(attack, setup);
    SetSize(Thickness);
    // MoveProjectile reads this as the final width, so it has to hold the requested size and not
    // the thickness.
    m_Setup.Size = setup.Size;
    SetWidth(m_WallStartSize);
    m_Pulses.Begin(setup.HitCount, setup.HitInterval);
}

void ProjectileBeamWall::SetWidth(float width)
{
    m_Width = width;
    if (m_Wide)
        m_Wide->setLocalScale({width, 1, 1});
}

void ProjectileBeamWall::MoveProjectile(Vec3 oldPosition, Vec3 oldForward, float time)
{
    ProjectileBase::MoveProjectile(oldPosition, oldForward, time);
    const float flightTime = m_Setup.AttackRadiusMax / m_Setup.Speed;
    // With start width 1, size 5, range 10 and speed 5 the flight takes 2 s, so after 1 s the
    // width is 3.
    SetWidth(m_WallStartSize + (m_Setup.Size - m_WallStartSize) * m_LifeTime / flightTime);
}

void ProjectileBeamWall::TargetCollisionDetection(Vec3 oldPosition, Vec3 oldForward, float time)
{
    const PulseClock::State state = m_Pulses.Advance(
        time, [&] { ProjectileBase::TargetCollisionDetection(oldPosition, oldForward, time); });
    // A hit in this pulse may have ended it already, and EndOfLife must not run a second time.
    if (HasEnded() || state == PulseClock::State::GoesOn)
        return;
    EndOfLife(state == PulseClock::State::OverWithStrike ? EndEffect::Shown : EndEffect::Hidden,
        object().position());
}

int ProjectileBeamWall::Sweep(Vec3 from, Vec3 direction, float length, std::span<eng::Hit> hits)
{
    // The hit radius counts as part of the half width; the clamp keeps a wall narrower than twice
    // that radius from getting a negative reach.
    const Vec3 half = object().right() * std::max(m_Width / 2 - m_HitRadius, 0.f);
    return SweepWide(from, half, direction, length, hits);
}

void ProjectileBeamWall::HitTarget(std::span<const eng::Hit> hits, Vec3 direction)
{
    for (const eng::Hit& hit : hits)
        if (IEnemyTarget* target = GetEnemy(hit.collider); target->IsValidTarget() && !HasEnded())
            HitEnemy(*target, hit.point, direction);
}

} // namespace Corvane
