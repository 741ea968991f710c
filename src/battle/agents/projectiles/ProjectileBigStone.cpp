#include "battle/agents/projectiles/ProjectileBase.h"

#include <numbers>

namespace Corvane {

using eng::Vec3;

/// A boulder in a high arc. It hits whom it passes, and comes down where its target should be.
class ProjectileBigStone final : public ProjectileBase {
    DESCRIBED(ProjectileBigStone, ProjectileBase)
    FIELD(eng::Handle<eng::Object>, m_RotateTransform); // what rolls
    FIELD(bool, m_ApplyParabolicDirection) = true; // it looks where it flies
    FIELD(float, m_Height) = 1; // of the arc, as a share of its length

    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        ProjectileBase::InitializeOnSpawn(attack, setup);
        m_Distance = glm::distance(setup.Position, setup.HitPosition);
    }

    void SetSize(float size) override
    {
        ProjectileBase::SetSize(size);
        m_EffectSize = 1; // whatever its own
    }

    void MoveProjectile(Vec3 oldPosition, Vec3, float) override
    {
        constexpr float TurnsPerRound = 0.5f; // of its girth: it's in the air
        const float share = m_Distance > 0 ? m_Setup.Speed * m_LifeTime / m_Distance : 2;
        const Vec3 position = eng::mix(m_Setup.Position, m_Setup.HitPosition, share)
            + Vec3(0, std::sin(std::numbers::pi_v<float> * share) * m_Distance * m_Height, 0);
        object().setPosition(position);
        if (m_ApplyParabolicDirection)
            object().setForward(position - oldPosition);
        if (m_RotateTransform)
            m_RotateTransform->setRotation(eng::fromAngles(
                {glm::degrees(m_Setup.Speed * m_LifeTime / m_HitRadius * TurnsPerRound), 0, 0}));
        if (share <= 1)
            return;
        object().setPosition(m_Setup.HitPosition);
        EndOfLife(EndEffect::Shown, m_Setup.HitPosition);
    }

    void HitTarget(std::span<const eng::Hit> hits, Vec3 direction) override
    {
        for (const eng::Hit& hit : hits)
            if (IEnemyTarget* target = GetEnemy(hit.collider); target->IsValidTarget())
                HitEnemy(*target, hit.point, direction);
    }

    float m_Distance = 0;
};

} // namespace Corvane
