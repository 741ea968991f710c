/*
 * Hits the valid targets in turn, bounces off those that had a defence, and lets CheckPenetration
 * decide after each whether the next still counts.
 */
#include "battle/agents/projectiles/ProjectileBase.h"

namespace Corvane {

using eng::Vec3;

/// Flies straight like an arrow, but glances off shields: each one costs a bounce.
class ProjectileMetal final : public ProjectileBase {
    DESCRIBED(ProjectileMetal, ProjectileBase)

    void HitTarget(std::span<const eng::Hit> hits, Vec3 direction) override
    {
        for (const eng::Hit& hit : hits) {
            IEnemyTarget* target = GetEnemy(hit.collider);
            if (!target->IsValidTarget())
                continue;
            // Asked before the hit, which may itself break the defence.
            const bool hadDefense = target->HasDefense();
            HitEnemy(*target, hit.point, direction);
            if (hadDefense && !HasEnded()) {
                // Measured before it is set back: a shot at 5 that hit at 3 hands 2 units to the
                // bounce; afterwards this would be 0.
                const float overshot = glm::distance(object().position(), hit.point);
                object().setPosition(hit.point);
                DoBounce(target->GetForward(), hit.point, overshot, target->GetSpawnIndex());
            }
            if (HasEnded() || !CheckPenetration(hit.point, target->GetSpawnIndex()))
                return;
        }
    }
};

} // namespace Corvane
