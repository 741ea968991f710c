#include "battle/agents/projectiles/FocusedLightning.h"

namespace Corvane {

using eng::Vec3;

/// Stands from its muzzle to the edge of the field, and strikes all between in pulses. What it sets off there
/// flies on as its reflection.
class ProjectileBeam final : public ProjectileFocusedLightning {
    DESCRIBED(ProjectileBeam, ProjectileFocusedLightning)

    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        constexpr float Reach = 100, BeforeTheEdge = 0.1f; // world units
        ProjectileFocusedLightning::InitializeOnSpawn(attack, setup);
        const eng::Ray ray{setup.Position, object().forward()};
        const Edge edge = RequireEdge(ray, Reach);
        SetEnd(edge.Point);
        attack.Tell(AttackMoment::Custom, {edge.Point - ray.direction * BeforeTheEdge, edge.Onward});
    }
};

} // namespace Corvane
