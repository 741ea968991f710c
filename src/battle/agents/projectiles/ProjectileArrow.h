#pragma once

#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/agents/projectiles/PulseClock.h"

namespace Corvane {

/// Flies straight, and through as many enemies as it can pierce.
class ProjectileArrow : public ProjectileBase {
    DESCRIBED(ProjectileArrow, ProjectileBase)
protected:
    void HitTarget(std::span<const eng::Hit> hits, eng::Vec3 direction) override;
};

/// Stays where it began, and hurts everybody near it in pulses.
class ProjectileAreaHits final : public ProjectileBase {
    DESCRIBED(ProjectileAreaHits, ProjectileBase)
    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override;
    void MoveProjectile(eng::Vec3, eng::Vec3, float) override { }
    void TargetCollisionDetection(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time) override;
    void HitTarget(std::span<const eng::Hit>, eng::Vec3) override { }

    PulseClock m_Pulses;
};

} // namespace Corvane
