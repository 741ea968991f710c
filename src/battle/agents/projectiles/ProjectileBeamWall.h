#pragma once

#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/agents/projectiles/PulseClock.h"

namespace Corvane {

/// A wall of light that flies forward and grows wider. It strikes in pulses, and through everybody.
class ProjectileBeamWall : public ProjectileBase {
    DESCRIBED(ProjectileBeamWall, ProjectileBase)
    FIELD(eng::Handle<eng::Object>, m_Wide); // what one sees of it, 1 wide
    FIELD(float, m_WallStartSize) = 1; // its width at first; its size is the last one

public:
    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override;

protected:
    void SetWidth(float width);
    void MoveProjectile(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time) override;
    void TargetCollisionDetection(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time) override;
    int Sweep(eng::Vec3 from, eng::Vec3 direction, float length, std::span<eng::Hit> hits) override;
    void HitTarget(std::span<const eng::Hit> hits, eng::Vec3 direction) override;

private:
    PulseClock m_Pulses;
    float m_Width = 1;
};

} // namespace Corvane
