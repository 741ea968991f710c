/*
 * Moves a wide strip from the middle of the field's start side straight ahead, and strikes what it
 * passes over. InitializeOnSpawn replaces the place, direction, size and speed it is given with
 * its own, worked out from the field. Each frame the strip is placed by its age, then an overlap
 * box finds the enemies, and m_Struck remembers them for the whole sweep.
 */
#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/field/FieldDescription.h"
#include "framework/IContext.h"

namespace Corvane {

using eng::Vec3;

/// A bar of light as wide as the wall, which sweeps forward over a part of the field. It strikes each enemy
/// once.
class ProjectileSweepingBeam final : public ProjectileBase {
    DESCRIBED(ProjectileSweepingBeam, ProjectileBase)
    FIELD(float, m_FieldDepthFraction) = 1.f / 3; // how far, of the whole field
    FIELD(float, m_SweepDuration) = 0.45f; // seconds
    FIELD(float, m_BeamThickness) = 0.8f;

    void InitializeOnNewInstance(const ProjectileAttackActionSetting& setting, IContext& context) override
    {
        ProjectileBase::InitializeOnNewInstance(setting, context);
        m_FieldDescription = context.Services().Require<FieldDescription>();
    }

    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        const FieldDescription& field = *m_FieldDescription;
        ProjectileSetup start = setup;
        start.Position = (field.GetStartSideLeft() + field.GetStartSideRight()) / 2.f;
        start.Position.y = field.GetNormalShootingPlanePosition().y;
        start.Rotation = eng::look({0, 0, 1});
        start.Size = 1;
        start.ProtectedSpawnIndex = 0;
        start.Glide = {};
        m_SweepDistance = (field.GetFarEnemyMiddleTarget().z - start.Position.z)
            * std::clamp(m_FieldDepthFraction, 0.f, 1.f);
        // The speed follows from the distance, so every sweep takes the same time: 10 units in
        // 0.45 seconds are about 22 units a second.
        start.Speed = m_SweepDistance / std::max(m_SweepDuration, 0.01f);
        // The marks last from frame to frame, so those of the sweep before have to go first.
        m_Struck.Clear();
        ProjectileBase::InitializeOnSpawn(attack, start);
    }

    void MoveProjectile(Vec3, Vec3, float) override
    {
        object().setPosition(
            m_Setup.Position + Vec3(0, 0, std::min(m_Setup.Speed * m_LifeTime, m_SweepDistance)));
    }

    void TargetCollisionDetection(Vec3 oldPosition, Vec3, float) override
    {
        const Vec3 position = object().position();
        const float half = m_BeamThickness / 2;
        // The box covers all the way since the last frame, plus half the thickness at both ends,
        // so a long frame leaves no gap. A step of 0.4 with a thickness of 0.8 gives a half depth
        // of 0.2 + 0.4 = 0.6.
        const eng::Box strip{(oldPosition + position) / 2.f,
            {m_FieldDescription->GetFieldWidth() / 2, half, glm::distance(oldPosition, position) / 2 + half}};
        Found found;
        const int count = eng::Colliders::current().overlapBox(strip, EnemyHitLayerMask(), found);
        ForEachEnemy(found, count, m_Struck, [&](IEnemyTarget& target, const eng::Collider& collider) {
            HitEnemy(target, collider.closestPoint(position), {0, 0, 1});
        });
        if (position.z - m_Setup.Position.z >= m_SweepDistance)
            EndOfLife(EndEffect::Hidden, position);
    }
    void HitTarget(std::span<const eng::Hit>, Vec3) override { }

    FieldDescription* m_FieldDescription = nullptr;
    StruckOnce m_Struck;
    float m_SweepDistance = 0;
};

} // namespace Corvane
