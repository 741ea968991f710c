/*
 * Opens a straight crack from the spawn point and strikes along it as it grows. Spawning fixes
 * origin, direction and path length; after that everything follows from the life time. ShowCrack
 * draws the part that is open, while TargetCollisionDetection strikes just the stretch gained
 * since the last frame. An aftershock repeats the same path with its time counted from
 * AftershockStart, and with the list of struck enemies emptied.
 */
#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/field/FieldDescription.h"
#include "engine/render/ModelRenderer.h"
#include "framework/IContext.h"

namespace Corvane {

using eng::Vec3;

/// The ground cracks open, away from the wall, and strikes all on the crack. If the attacker has learnt that,
/// it runs a second time.
class ProjectileFaultLine final : public ProjectileBase {
    DESCRIBED(ProjectileFaultLine, ProjectileBase)
    FIELD(AttributeSettingId, m_AftershockAttribute); // above 0: a second time
    FIELD(float, m_Length) = 8; // world units, as the next
    FIELD(float, m_Width) = 1.6f;
    FIELD(float, m_TravelDuration) = 0.4f; // seconds, as the next
    FIELD(float, m_AftershockDelay) = 0.6f;
    FIELD(eng::Handle<eng::ModelRenderer>, m_Crack); // its joints "part0", "part1" ... open in turn
    FIELD(eng::Handle<eng::Object>, m_Front); // runs with the crack; may be none

    void InitializeOnNewInstance(const ProjectileAttackActionSetting& setting, IContext& context) override
    {
        ProjectileBase::InitializeOnNewInstance(setting, context);
        m_Field = context.Services().Require<FieldDescription>();
        // Joints are looked up by consecutive number, and the first one missing ends the search,
        // so a gap in the numbering would hide all parts after it.
        for (int part = 0; m_Crack && part >= 0;)
            if ((part = m_Crack->joint("part" + std::to_string(m_Parts.size()))) >= 0)
                m_Parts.push_back(part);
    }

    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        ProjectileBase::InitializeOnSpawn(attack, setup);
        m_Origin = m_Field->ClampToField(setup.Position);
        m_Origin.y = m_Field->GetGroundShootingPlanePosition().y;
        const Vec3 castle = m_Field->GetCastleTargetingCenter();
        Vec3 way = (m_Origin - castle) * Vec3(1, 0, 1);
        // Too close to the castle's centre the difference gives no usable direction, so the crack
        // then heads for the far middle of the field.
        if (glm::length(way) < 0.03f)
            way = (m_Field->GetFarEnemyMiddleTarget() - castle) * Vec3(1, 0, 1);
        object().setPosition(m_Origin);
        object().setForward(way);
        // Needs the origin and the forward direction set above; ShowCrack in turn needs this
        // length and the aftershock flag.
        m_PathLength = PathLength();
        m_Aftershock = OwnerPower(m_AftershockAttribute) > 0;
        m_Struck.Clear();
        m_Before = 0;
        ShowCrack();
    }

    /// Up to the edge of the field, or a wall.
    float PathLength() const
    {
        constexpr float BeforeTheEdge = 0.1f;
        const Vec3 way = object().forward();
        float length = m_Length;
        // The ray starts a little above the ground, while the distance is measured flat. The clamp
        // keeps the length from going below 0 when the edge is closer than the margin.
        if (const auto edge = FindEdge({m_Origin + Vec3(0, 0.1f, 0), way}, length))
            length = std::max(
                glm::distance(m_Origin * Vec3(1, 0, 1), edge->Point * Vec3(1, 0, 1)) - BeforeTheEdge, 0.f);
        const Vec3 inside = m_Field->ClampToField(m_Origin + way * length) - m_Origin;
        // Shortens the path so that its end stays in the field without changing its direction.
        // With way (0.6, 0, 0.8) and length 8 the end lies 4.8 off in x; if the field allows 3,
        // the length becomes 3 / 0.6 = 5. An axis with hardly any movement is skipped, as dividing
        // by it would give nonsense.
        for (const int axis : {0, 2})
            if (std::abs(way[axis]) > 0.001f)
                length = std::min(length, inside[axis] / way[axis]);
        return length;
    }

    // Counted from the spawn, not from the end of the first run: 0.4 + 0.6 = 1 s with the
    // defaults.
    float AftershockStart() const { return m_TravelDuration + m_AftershockDelay; }

    void MoveProjectile(Vec3, Vec3, float) override { ShowCrack(); }
    void ShowCrack()
    {
        const float time
            = m_LifeTime > AftershockStart() && m_Aftershock ? m_LifeTime - AftershockStart() : m_LifeTime;
        const float share = std::min(time / m_TravelDuration, 1.f);
        // The parts stand for the full length, so a shortened path opens fewer of them. With 8
        // parts, length 8, path 6 and share 0.5 this is 3, which shows parts 0 to 2.
        const float open = share * m_PathLength / m_Length * static_cast<float>(m_Parts.size());
        for (size_t i = 0; i < m_Parts.size(); ++i)
            m_Crack->showJoint(m_Parts[i], static_cast<float>(i) < open);
        if (m_Front)
            m_Front->setLocalPosition({0, 0, share * m_PathLength});
    }

    void TargetCollisionDetection(Vec3, Vec3, float time) override
    {
        constexpr float Rest = 0.25f; // seconds that it stays open
        if (time <= 0)
            return;
        // Taken after the check for a standing frame, so that each stretch of time is struck
        // without gaps.
        const float before = std::exchange(m_Before, m_LifeTime), again = AftershockStart();
        Strike(before, m_LifeTime);
        if (m_Aftershock && m_LifeTime > again) {
            // True just in the frame in which the aftershock begins: those struck by the first run
            // can be struck again, but once only.
            if (before <= again)
                m_Struck.Clear();
            Strike(std::max(before - again, 0.f), m_LifeTime - again);
        }
        // With the defaults it ends after 0.65 s, or after 1.65 s with an aftershock.
        if (m_LifeTime >= m_TravelDuration + Rest + (m_Aftershock ? again : 0))
            EndOfLife(EndEffect::Hidden, m_Origin);
    }
    void HitTarget(std::span<const eng::Hit>, Vec3) override { }

    /// All whom the crack has reached between two moments of its way.
    void Strike(float from, float to)
    {
        // Nothing to do once this run has reached its full length, or when no time has passed.
        if (from >= std::min(to, m_TravelDuration))
            return;
        constexpr float HalfHeight = 1.5f, Overlap = 0.1f;
        const float near = from / m_TravelDuration * m_PathLength;
        const float far = std::min(to / m_TravelDuration, 1.f) * m_PathLength;
        // From 0.1 s to 0.2 s of 0.4 s, on a path of 8, the stretch runs from 2 to 4: the middle
        // is at 3 and the half length 1.1. The overlap covers the seams between frames, and
        // m_Struck prevents double hits there.
        const eng::Box strip{m_Origin + object().forward() * ((near + far) / 2) + Vec3(0, 1, 0),
            {m_Width / 2, HalfHeight, (far - near) / 2 + Overlap}};
        Found found;
        const int count
            = eng::Colliders::current().overlapBox(strip, EnemyHitLayerMask(), found, object().rotation());
        ForEachEnemy(found, count, m_Struck, [&](IEnemyTarget& target, const eng::Collider& collider) {
            HitEnemy(target, collider.closestPoint(strip.centre), object().forward());
        });
    }

    FieldDescription* m_Field = nullptr;
    std::vector<int> m_Parts; // joints of the crack
    StruckOnce m_Struck; // by the present run
    Vec3 m_Origin{0};
    float m_PathLength = 0;
    float m_Before = 0; // life time a frame ago
    bool m_Aftershock = false;
};

} // namespace Corvane
