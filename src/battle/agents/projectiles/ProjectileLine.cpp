/*
 * Draws its beam from the muzzle but sweeps from the setup's position, so moving the muzzle never
 * changes who is struck. SetEnd must come before Strike, which sweeps to the stored end and passes
 * its hits to HitTarget.
 */
#include "battle/agents/projectiles/ProjectileLine.h"

namespace Corvane {

using eng::Vec3;

void ProjectileLine::InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup)
{
    m_Muzzle = setup.Position + setup.Glide.Start;
    ProjectileBase::InitializeOnSpawn(attack, setup);
}

void ProjectileLine::SetSize(float size)
{
    ProjectileBase::SetSize(size);
    m_BeamEmitter->SetBeam(size);
}

void ProjectileLine::SetEnd(Vec3 end)
{
    // Only x and z are taken over: a target at (4, 0, 9) and a shot at height 1 give (4, 1, 9),
    // which keeps the sweep level.
    m_End = {end.x, m_Setup.Position.y, end.z};
    m_BeamEmitter->SetBeam(m_Muzzle, m_End);
}

void ProjectileLine::Strike()
{
    const Vec3 from = m_Setup.Position, way = m_End - from;
    const Vec3 direction = eng::normalise(way);
    std::array<eng::Hit, 32> hits;
    const int found = Sweep(from, direction, glm::length(way), hits);
    HitTarget(std::span(hits).first(static_cast<size_t>(found)), direction);
}

void ProjectileLine::HitTarget(std::span<const eng::Hit> hits, Vec3 direction)
{
    StruckOnce struck;
    for (const eng::Hit& hit : hits) {
        IEnemyTarget* target = GetEnemy(hit.collider);
        if (target && target->IsValidTarget() && struck.Add(target->GetSpawnIndex()))
            StrikeTarget(*target, hit.point, direction);
    }
}

} // namespace Corvane
