/*
 * A ghost shot with two phases, told apart by m_OrbitTimeLeft alone. While it hunts, the base
 * class flies and hits, and HitEnemy notes whom it hurt last and where. FinishTravel may then
 * start the circle instead of ending the shot. From there on MoveProjectile sets the angle for the
 * frame, and TargetCollisionDetection, which must come after it, walks the arc, takes off the time
 * and ends the shot.
 */
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/projectiles/ProjectileGhost.h"

#include <numbers>

namespace Corvane {

using eng::Vec3;

/// A ghost that can stay: at the end of its hunt it circles its last victim for a while, and touches all on
/// the circle.
class ProjectileSpectraGhost final : public ProjectileGhost {
    DESCRIBED(ProjectileSpectraGhost, ProjectileGhost)
    FIELD(AttributeSettingId, m_OrbitEnableAttribute); // above 0: the attacker has taught it to
    FIELD(float, m_OrbitDuration) = 2; // seconds
    FIELD(float, m_OrbitRadius) = 1;
    FIELD(float, m_OrbitRevolutionsPerSecond) = 1;

    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        // Cleared before the base sets up, so that IsOrbiting already answers no during that call,
        // whatever the last flight left behind.
        m_LastTarget = nullptr;
        m_OrbitCenter = Nowhere;
        m_OrbitTimeLeft = 0;
        ProjectileGhost::InitializeOnSpawn(attack, setup);
        m_OrbitEnabled = OwnerPower(m_OrbitEnableAttribute) > 0;
    }

    bool IsOrbiting() const { return m_OrbitTimeLeft > 0; }

    bool HitEnemy(IEnemyTarget& target, Vec3 hitPosition, Vec3 hitDirection,
        std::optional<float> damageMultiplier) override
    {
        if (!ProjectileGhost::HitEnemy(target, hitPosition, hitDirection, damageMultiplier))
            return false;
        // Touches on the circle are left out, or its centre would jump to each enemy it meets. The
        // place is kept beside the handle, in case the victim dies or is no EnemyBase.
        if (m_OrbitEnabled && !IsOrbiting()) {
            m_LastTarget = dynamic_cast<EnemyBase*>(&target);
            m_OrbitCenter = target.GetPosition();
        }
        return true;
    }

    bool HasReachedHitLimit() const override
    {
        return !IsOrbiting() && ProjectileGhost::HasReachedHitLimit();
    }

    void FinishTravel(Vec3 position) override
    {
        if (IsOrbiting())
            return;
        if (!m_OrbitEnabled || m_OrbitDuration <= 0 || m_OrbitCenter == Nowhere)
            return ProjectileGhost::FinishTravel(position);
        FollowTarget();
        const Vec3 offset = object().position() - m_OrbitCenter;
        // It joins the circle on the side where it already is: 2 units off along z gives atan2(2,
        // 0), a quarter turn.
        m_OrbitAngle = m_AngleBefore = std::atan2(offset.z, offset.x);
        m_OrbitTimeLeft = m_OrbitDuration;
        m_CooldownHit = std::max(m_CooldownHit, ShortestCooldown);
    }

    void FollowTarget()
    {
        if (m_LastTarget && m_LastTarget->IsValidTarget())
            m_OrbitCenter = m_LastTarget->GetPosition(); // otherwise it circles where that one was
    }

    void PlaceOnOrbit(float angle)
    {
        const Vec3 outwards(std::cos(angle), 0, std::sin(angle));
        object().setPosition(Vec3(m_OrbitCenter.x, m_Setup.Position.y, m_OrbitCenter.z)
            + outwards * std::max(m_OrbitRadius, 0.1f));
        object().setForward({-outwards.z, 0, outwards.x});
    }

    void MoveProjectile(Vec3 oldPosition, Vec3 oldForward, float time) override
    {
        if (!IsOrbiting())
            return ProjectileGhost::MoveProjectile(oldPosition, oldForward, time);
        FollowTarget();
        m_AngleBefore = m_OrbitAngle;
        // The last frame counts only the time that is left, so 2 seconds at 1 turn a second come
        // to 4 pi, two whole rounds.
        m_OrbitAngle
            += std::min(time, m_OrbitTimeLeft) * m_OrbitRevolutionsPerSecond * 2 * std::numbers::pi_v<float>;
        PlaceOnOrbit(m_OrbitAngle);
    }

    /// Long frames go round in short steps, and miss nobody.
    void TargetCollisionDetection(Vec3 oldPosition, Vec3 oldForward, float time) override
    {
        if (!IsOrbiting() || time <= 0)
            return ProjectileGhost::TargetCollisionDetection(oldPosition, oldForward, time);
        constexpr float LongestStep = std::numbers::pi_v<float> / 8;
        const float arc = m_OrbitAngle - m_AngleBefore;
        // A frame of 0.1 seconds at 1 turn a second is an arc of 0.63, which makes 2 steps; an arc
        // of 0 still gets one.
        const int steps = std::clamp(static_cast<int>(std::ceil(std::abs(arc) / LongestStep)), 1, 32);
        for (int i = 1; i <= steps && !HasEnded(); ++i) {
            PlaceOnOrbit(m_AngleBefore + arc * static_cast<float>(i) / static_cast<float>(steps));
            const Vec3 position = object().position();
            ProjectileGhost::TargetCollisionDetection(std::exchange(oldPosition, position), oldForward, time);
        }
        // Taken off only after the steps, so that touches on the last stretch still count as made
        // on the circle.
        m_OrbitTimeLeft -= time;
        if (!IsOrbiting() && !HasEnded())
            EndOfLife(EndEffect::Shown, object().position());
    }

    bool m_OrbitEnabled = false;
    static constexpr Vec3 Nowhere{0, -1000, 0};
    static constexpr float ShortestCooldown = 0.25f; // seconds between two touches of the same enemy

    eng::Handle<EnemyBase> m_LastTarget; // ends with its life
    Vec3 m_OrbitCenter = Nowhere; // until it has hurt somebody
    float m_OrbitTimeLeft = 0; // seconds; 0: it hunts
    float m_OrbitAngle = 0, m_AngleBefore = 0; // radians, now and a frame ago
};

} // namespace Corvane
