#include "battle/agents/projectiles/ProjectileBeamWall.h"

namespace Corvane {

using eng::Vec3;

/// A net that is thrown out and drawn in again, if the attacker has learnt that: then whom it caught on its
/// way out it hurts more on its way back.
class ProjectileReturningNet final : public ProjectileBeamWall {
    DESCRIBED(ProjectileReturningNet, ProjectileBeamWall)
    FIELD(AttributeSettingId, m_ReturnEnableAttribute); // above 0: it comes back
    FIELD(AttributeSettingId, m_ChargedMeshAttribute); // more damage on the way back: 0.5 is half more

    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        constexpr float Least = 0.1f; // of all lengths, times and speeds
        ProjectileBeamWall::InitializeOnSpawn(attack, setup);
        m_Returns = OwnerPower(m_ReturnEnableAttribute) > 0;
        m_ChargedBonus
            = m_Returns ? std::max(static_cast<float>(OwnerPower(m_ChargedMeshAttribute)), 0.f) : 0;
        m_Way = 0;
        m_Caught.Clear();
        m_Struck.Clear();
        m_Speed = std::max(setup.Speed, Least);
        const float flight = std::max(setup.HitInterval * static_cast<float>(setup.HitCount - 1), Least);
        m_Length = std::max(std::min(setup.AttackRadiusMax, m_Speed * flight), Least);
        if (!m_Returns)
            return;
        if (const auto edge = FindEdge({setup.Position, object().forward()}, m_Length))
            m_Length = std::max(glm::distance(setup.Position, edge->Point) - m_HitRadius, Least);
    }

    void MoveProjectile(Vec3 oldPosition, Vec3 oldForward, float time) override
    {
        if (!m_Returns)
            return ProjectileBeamWall::MoveProjectile(oldPosition, oldForward, time);
        m_WayBefore = m_Way;
        m_Way = std::min(m_Way + time * m_Speed, 2 * m_Length);
        object().setPosition(m_Setup.Position + oldForward * std::min(m_Way, 2 * m_Length - m_Way));
        SetWidth(WidthAt(m_Way));
    }

    float WidthAt(float way) const
    {
        return 1 + (std::max(m_Setup.Size, 1.f) - 1) * std::min(way / m_Length, 1.f);
    }

    void TargetCollisionDetection(Vec3 oldPosition, Vec3 oldForward, float time) override
    {
        if (!m_Returns)
            return ProjectileBeamWall::TargetCollisionDetection(oldPosition, oldForward, time);
        if (time <= 0)
            return;
        if (m_WayBefore < m_Length)
            Pass(m_WayBefore, std::min(m_Way, m_Length), Course::Out);
        if (m_WayBefore < m_Length && m_Way >= m_Length)
            m_Struck.Clear(); // everybody once on each way
        if (m_Way > m_Length)
            Pass(2 * m_Length - m_Way, 2 * m_Length - std::max(m_Length, m_WayBefore), Course::Back);
        if (m_Way >= 2 * m_Length)
            EndOfLife(EndEffect::Hidden, m_Setup.Position);
    }

    /// Strikes whoever stands between two distances from its start.
    enum class Course { Out, Back };
    void Pass(float near, float far, Course course)
    {
        const Vec3 forward = object().forward();
        const float height = std::max(m_HitRadius, 0.1f);
        const float width = WidthAt(course == Course::Out ? far : m_Length);
        const eng::Box strip{
            m_Setup.Position + forward * ((near + far) / 2), {width / 2, height, (far - near) / 2 + height}};
        Found found;
        const int count
            = eng::Colliders::current().overlapBox(strip, EnemyHitLayerMask(), found, object().rotation());
        const float plain = GetAttack().AttributeAttackInfo.DamageMultiplier;
        ForEachEnemy(found, count, m_Struck, [&](IEnemyTarget& target, const eng::Collider& collider) {
            const int index = target.GetSpawnIndex();
            const bool isCharged = course == Course::Back && m_Caught.Has(index);
            if (HitEnemy(target, collider.closestPoint(strip.centre),
                    course == Course::Out ? forward : -forward, plain * (isCharged ? 1 + m_ChargedBonus : 1))
                && course == Course::Out)
                m_Caught.Add(index);
        });
    }

    bool m_Returns = false;
    float m_ChargedBonus = 0;
    float m_Speed = 0;
    float m_Length = 0; // of the way out
    float m_Way = 0, m_WayBefore = 0; // out and back, now and a frame ago
    StruckOnce m_Caught, m_Struck; // on the way out; on the present way
};

} // namespace Corvane
