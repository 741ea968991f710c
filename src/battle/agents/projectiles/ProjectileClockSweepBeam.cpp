#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/effects/BeamEmitter.h"
#include "battle/field/FieldDescription.h"
#include "framework/IContext.h"

namespace Corvane {

using eng::Vec3;

/// A beam that turns like the hand of a clock over the whole field, from the wall's left end to its right
/// one. It strikes each enemy once.
class ProjectileClockSweepBeam final : public ProjectileBase {
    DESCRIBED(ProjectileClockSweepBeam, ProjectileBase)
    FIELD(eng::Handle<BeamEmitter>, m_BeamEmitter);
    FIELD(float, m_SweepDuration) = 2.25f; // seconds for the half circle
    FIELD(float, m_BeamThickness) = 0.8f;
    FIELD(float, m_RangePadding) = 2; // beyond the farthest corner of the field

    void InitializeOnNewInstance(const ProjectileAttackActionSetting& setting, IContext& context) override
    {
        ProjectileBase::InitializeOnNewInstance(setting, context);
        m_FieldDescription = context.Services().Require<FieldDescription>();
    }

    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        ProjectileBase::InitializeOnSpawn(attack, setup);
        m_Struck.Clear();
        const Vec3 left = m_FieldDescription->GetStartSideLeft(),
                   right = m_FieldDescription->GetStartSideRight();
        const float depth = m_FieldDescription->GetFarEnemyMiddleTarget().z - left.z;
        m_BeamRange = 0;
        for (const Vec3 corner : {left, right, left + Vec3(0, 0, depth), right + Vec3(0, 0, depth)})
            m_BeamRange = std::max(
                m_BeamRange, glm::distance(corner * Vec3(1, 0, 1), setup.Position * Vec3(1, 0, 1)));
        m_BeamRange += m_RangePadding;
        m_Angle = 0;
        m_BeamEmitter->SetBeam(m_BeamThickness);
        PlaceBeam();
        m_BeamEmitter->PlayBeam();
    }

    static Vec3 DirectionAt(float degrees) // 0: along the wall to the left
    {
        return {-std::cos(glm::radians(degrees)), 0, std::sin(glm::radians(degrees))};
    }
    void PlaceBeam()
    {
        object().setForward(DirectionAt(m_Angle));
        m_BeamEmitter->SetBeam(m_Setup.Position, m_Setup.Position + DirectionAt(m_Angle) * m_BeamRange);
    }

    void MoveProjectile(Vec3, Vec3, float time) override
    {
        m_DirectionBefore = DirectionAt(m_Angle);
        m_Angle = std::min(m_Angle + HalfCircle * time / std::max(m_SweepDuration, 0.01f), HalfCircle);
        m_Direction = DirectionAt(m_Angle);
        PlaceBeam();
    }

    void TargetCollisionDetection(Vec3, Vec3, float) override
    {
        Found found;
        const int count = eng::Colliders::current().overlapSphere(
            m_Setup.Position, m_BeamRange, EnemyHitLayerMask(), found);
        for (eng::Collider*& collider : std::span(found).first(static_cast<size_t>(count))) {
            const Vec3 on = NearestOnBeam(collider->boundsCentre());
            const Vec3 point = collider->closestPoint(on);
            if (glm::distance(NearestOnBeam(point), point * Vec3(1, 0, 1)) > m_BeamThickness / 2)
                collider = nullptr;
        }
        const auto end
            = std::remove(found.begin(), found.begin() + count, static_cast<eng::Collider*>(nullptr));
        ForEachEnemy(found, static_cast<int>(end - found.begin()), m_Struck,
            [this](IEnemyTarget& target, const eng::Collider& collider) {
                HitEnemy(target, collider.closestPoint(NearestOnBeam(collider.boundsCentre())),
                    object().forward());
            });
        if (m_Angle >= HalfCircle)
            EndOfLife(EndEffect::Hidden, m_Setup.Position);
    }
    void HitTarget(std::span<const eng::Hit>, Vec3) override { }

    /// Whether the beam comes to the first one later than to the second.
    static bool IsPast(Vec3 first, Vec3 second) { return first.z * second.x < first.x * second.z; }

    /// The nearest of all places where the beam has been in this frame, on the ground.
    Vec3 NearestOnBeam(Vec3 point) const
    {
        const Vec3 pivot = m_Setup.Position * Vec3(1, 0, 1), way = point * Vec3(1, 0, 1) - pivot;
        const Vec3 direction = IsPast(m_DirectionBefore, way) ? m_DirectionBefore
            : IsPast(way, m_Direction)                        ? m_Direction
                                                              : eng::normalise(way);
        return pivot + direction * std::clamp(glm::dot(way, direction), 0.f, m_BeamRange);
    }

    static constexpr float HalfCircle = 180;

    FieldDescription* m_FieldDescription = nullptr;
    StruckOnce m_Struck;
    float m_BeamRange = 0;
    float m_Angle = 0; // degrees
    Vec3 m_Direction{0}, m_DirectionBefore{0}; // of the beam, now and a frame ago
};

} // namespace Corvane
