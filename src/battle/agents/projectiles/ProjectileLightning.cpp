#include "battle/agents/projectiles/ProjectileBase.h"

namespace Corvane {

using eng::Vec3;

/// Strikes from the sky, once, all around the place where it comes down.
class ProjectileLightning final : public ProjectileBase {
    DESCRIBED(ProjectileLightning, ProjectileBase)

    void MoveProjectile(Vec3, Vec3, float) override { }
    void HitTarget(std::span<const eng::Hit>, Vec3) override { }
    void TargetCollisionDetection(Vec3, Vec3, float) override
    {
        StrikeAround(m_Setup.Position, m_HitRadius);
        EndOfLife(EndEffect::Shown, m_Setup.Position);
    }
};

/// A ring of sparks on the ground, which strikes all in it a few times.
class ProjectileVuruduvArea final : public ProjectileBase {
    DESCRIBED(ProjectileVuruduvArea, ProjectileBase)
    FIELD(float, m_MinimumVisualDuration) = 0.25f; // seconds: also one strike is seen

    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        constexpr int MostTicks = 16;
        constexpr float ShortestInterval = 0.05f; // seconds
        ProjectileBase::InitializeOnSpawn(attack, setup);
        m_TickCount = std::clamp(setup.HitCount, 1, MostTicks);
        m_TickInterval = std::max(setup.HitInterval, ShortestInterval);
        m_TicksApplied = 0;
    }

    void MoveProjectile(Vec3, Vec3, float) override { }
    void HitTarget(std::span<const eng::Hit>, Vec3) override { }
    void TargetCollisionDetection(Vec3, Vec3, float time) override
    {
        if (time <= 0)
            return;
        while (m_TicksApplied < m_TickCount
            && m_LifeTime >= m_TickInterval * static_cast<float>(m_TicksApplied)) {
            StrikeAround(m_Setup.Position, m_HitRadius);
            ++m_TicksApplied;
        }
        if (m_TicksApplied == m_TickCount && m_LifeTime >= m_MinimumVisualDuration)
            EndOfLife(EndEffect::Hidden, m_Setup.Position);
    }

    int m_TickCount = 1, m_TicksApplied = 0;
    float m_TickInterval = 0; // seconds
};

} // namespace Corvane
