#include "battle/agents/projectiles/ProjectileArrow.h"

#include "battle/agents/IEnemyTarget.h"
#include "engine/collision/Collider.h"

#include <array>

namespace Corvane {

using eng::Vec3;

void ProjectileArrow::HitTarget(std::span<const eng::Hit> hits, Vec3 direction)
{
    for (const eng::Hit& hit : hits) {
        IEnemyTarget* target = GetEnemy(hit.collider);
        if (!target->IsValidTarget())
            continue;
        HitEnemy(*target, hit.point, direction);
        CheckPenetration(hit.point, target->GetSpawnIndex());
        if (HasEnded())
            return;
    }
}

void ProjectileAreaHits::InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup)
{
    ProjectileBase::InitializeOnSpawn(attack, setup);
    m_HitIntervalTimer = 0;
    m_HitCounter = 0;
}

void ProjectileAreaHits::TargetCollisionDetection(Vec3, Vec3, float time)
{
    if (m_HitCounter == 0)
        Pulse();
    if (m_HitCounter >= m_Setup.HitCount || m_Setup.HitInterval <= 0) {
        EndOfLife(EndEffect::Hidden, m_Setup.Position);
        return;
    }
    for (m_HitIntervalTimer += time; m_HitIntervalTimer >= m_Setup.HitInterval;
        m_HitIntervalTimer -= m_Setup.HitInterval) {
        Pulse();
        if (m_HitCounter >= m_Setup.HitCount) {
            EndOfLife(EndEffect::Shown, m_Setup.Position);
            return;
        }
    }
}

void ProjectileAreaHits::Pulse()
{
    ++m_HitCounter;
    std::array<eng::Collider*, 64> colliders;
    const int found = eng::Colliders::current().overlapSphere(
        m_Setup.Position, m_HitRadius, EnemyHitLayerMask(), colliders);
    std::array<int, 64> hit; // spawn indexes: who has several colliders is hit once
    auto hitEnd = hit.begin();
    for (int i = 0; i < found; ++i) {
        const eng::Collider* collider = colliders[static_cast<size_t>(i)];
        IEnemyTarget* target = GetEnemy(collider);
        if (!target || !target->IsValidTarget()
            || std::find(hit.begin(), hitEnd, target->GetSpawnIndex()) != hitEnd)
            continue;
        *hitEnd++ = target->GetSpawnIndex();
        HitEnemy(*target, collider->object().position(), Vec3(0));
    }
}

} // namespace Corvane
