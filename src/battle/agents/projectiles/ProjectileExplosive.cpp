/*
 * Does all its work in one collision step: it searches a sphere around the spawn position, hits
 * each valid enemy found, and ends at once, so it neither moves nor uses the sweep.
 */
#include "battle/agents/projectiles/ProjectileBase.h"

namespace Corvane {

using eng::Vec3;

/// Bursts where it begins, and hurts everybody around once: those far from its middle less, if it's made so.
class ProjectileExplosive final : public ProjectileBase {
    DESCRIBED(ProjectileExplosive, ProjectileBase)
    FIELD(bool, m_EnableProgressiveDamage) = false;

    void MoveProjectile(Vec3, Vec3, float) override { }
    void HitTarget(std::span<const eng::Hit>, Vec3) override { }

    void TargetCollisionDetection(Vec3, Vec3, float) override
    {
        Found found;
        StruckOnce struck;
        const int count = eng::Colliders::current().overlapSphere(
            m_Setup.Position, m_HitRadius, EnemyHitLayerMask(), found);
        ForEachEnemy(found, count, struck, [this](IEnemyTarget& target, const eng::Collider& collider) {
            constexpr float AtTheEdge = 0.1f; // of the force
            const Vec3 away = (target.GetPosition() - m_Setup.Position) * Vec3(1, 0, 1);
            // Capped at 1, since a collider can touch the sphere while its enemy's position lies
            // outside. With radius 4 and an enemy 2 away this is 0.5, and the force 0.55.
            const float far = std::min(glm::length(away) / m_HitRadius, 1.f);
            const float force = eng::mix(1.f, AtTheEdge, far);
            // The force always scales the push, but the damage only when progressive damage is on.
            HitEnemy(target, collider.object().position(), eng::normalise(away) * force,
                m_EnableProgressiveDamage ? force : 1);
        });
        EndOfLife(EndEffect::Shown, m_Setup.Position);
    }
};

} // namespace Corvane
