#include "battle/agents/projectiles/ProjectileBase.h"

namespace Corvane {

using eng::Vec3;

/// Rolls over everybody. Only who breaks projectiles stops it.
class ProjectileRolling : public ProjectileBase {
    DESCRIBED(ProjectileRolling, ProjectileBase)
    FIELD(eng::Handle<eng::Object>, m_RotateTransform); // what rolls
    FIELD(float, m_BodyRadius) = 0; // at size 1; 0: as wide as it hits

protected:
    void MoveProjectile(Vec3 oldPosition, Vec3 oldForward, float time) override
    {
        ProjectileBase::MoveProjectile(oldPosition, oldForward, time);
        const float radius = m_BodyRadius > 0 ? m_BodyRadius * m_Setup.Size : m_HitRadius;
        if (m_RotateTransform)
            m_RotateTransform->setRotation(
                eng::fromAngles({glm::degrees(m_Setup.Speed * m_LifeTime / radius), 0, 0}));
    }

    void HitTarget(std::span<const eng::Hit> hits, Vec3 direction) override
    {
        constexpr double Breaks = 0.5; // more power stops it
        for (const eng::Hit& hit : hits) {
            IEnemyTarget* target = GetEnemy(hit.collider);
            if (!target->IsValidTarget() || !HitEnemy(*target, hit.point, direction)
                || target->GetProjectileBreakerPower() <= Breaks || HasEnded())
                continue;
            object().setPosition(target->GetPosition());
            EndOfLife(EndEffect::Shown, target->GetPosition());
            return;
        }
    }
};

/// A log, which hits as wide as its size.
class ProjectileLog final : public ProjectileRolling {
    DESCRIBED(ProjectileLog, ProjectileRolling)

    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        // Units of its way, from the thrower's hands until it is seen to roll. On a shorter one his back
        // hides it. It must rise first: players look along a straight one, and it would seem to hang there.
        constexpr float Fall = 11, Bend = 0.08f;
        ProjectileSetup thrown = setup;
        thrown.Glide.Length = std::min(setup.Glide.Length, Fall);
        thrown.Glide.Bend = Bend;
        ProjectileRolling::InitializeOnSpawn(attack, thrown);
    }

    void SetSize(float size) override
    {
        ProjectileRolling::SetSize(size);
        m_EffectSize = size / 3; // splinters, not a second log
    }

    int Sweep(Vec3 from, Vec3 direction, float length, std::span<eng::Hit> hits) override
    {
        const Vec3 half(std::max(m_Setup.Size / 2 - m_HitRadius, 0.f), 0, 0); // it lies across the field
        return SweepWide(from, half, direction, length, hits);
    }
};

/// A ball on a chain.
class ProjectileRollingBall final : public ProjectileRolling {
    DESCRIBED(ProjectileRollingBall, ProjectileRolling)

    /// By design its chain strikes too: all the way from the middle of the wall.
    void TargetCollisionDetection(Vec3, Vec3 oldForward, float time) override
    {
        ProjectileRolling::TargetCollisionDetection({0, m_HitRadius, 0}, oldForward, time);
    }
};

} // namespace Corvane
