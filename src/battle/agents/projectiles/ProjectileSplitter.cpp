#include "battle/agents/projectiles/ProjectileArrow.h"

namespace Corvane {

/// An arrow that a wall right before its muzzle turns, but never stops: such are born where others have hit.
class ProjectileSplitter final : public ProjectileArrow {
    DESCRIBED(ProjectileSplitter, ProjectileArrow)

    bool CheckBounce(eng::Vec3 hitPosition, eng::Vec3 direction, bool isFirstOfFrame) override
    {
        constexpr float FreeFlight = 4; // times its radius
        return m_TraveledDistance >= FreeFlight * m_HitRadius
            && ProjectileArrow::CheckBounce(hitPosition, direction, isFirstOfFrame);
    }
};

} // namespace Corvane
