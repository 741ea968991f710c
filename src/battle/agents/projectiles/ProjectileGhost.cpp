/*
 * Swings from enemy to enemy along straight segments with a sine wave laid over them. StartSegment
 * picks a target and fixes a line to where it should be; MoveProjectile only advances along that
 * line and asks for the next one when it is used up. Hits handed to HitTarget and those found
 * around the new position both end in Touch, which counts them against the hit limit.
 */
#include "battle/agents/projectiles/ProjectileGhost.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "engine/data/Random.h"

#include <numbers>

namespace Corvane {

using eng::Vec3;

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

Vec3 Level(Vec3 direction)
{
    return eng::normalise(direction * Vec3(1, 0, 1));
}

} // namespace

void ProjectileGhost::InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup)
{
    ProjectileBase::InitializeOnSpawn(attack, setup);
    // Instances come from a pool and fly again, so the count and the sign must start afresh here,
    // before StartSegment uses and flips the sign.
    m_TargetsHit = 0;
    m_PerpendicularSign = 1;
    StartSegment(setup.Position);
}

// --- the hunt

/// The nearest one ahead; else the one that lies least aside; else somebody who is too near.
const IEnemyTarget* ProjectileGhost::FindBestEnemy(Vec3 from) const
{
    Found found;
    const int count = eng::Colliders::current().overlapSphere(
        from, m_SearchRadius, Layers().m_EnemyTargetingLayer, found);
    const Vec3 ahead = Level(object().forward());
    const IEnemyTarget* best = nullptr;
    std::pair<int, float> bestRank; // its class, and its place there
    for (const eng::Collider* collider : std::span(found).first(static_cast<size_t>(count))) {
        const IEnemyTarget* enemy = GetEnemy(collider);
        if (!enemy || !enemy->IsValidTarget() || !CanBeHit(enemy->GetSpawnIndex()))
            continue;
        const Vec3 way = (enemy->GetPosition() - from) * Vec3(1, 0, 1);
        const float distance = glm::length(way);
        // Rounding can push the dot product of two unit vectors just past 1, and acos would then
        // give NaN, which spoils every comparison of ranks.
        const float angle
            = glm::degrees(std::acos(std::clamp(glm::dot(eng::normalise(way), ahead), -1.f, 1.f)));
        const bool isAhead = angle <= m_ForwardConeAngle, isFar = distance >= m_MinTargetDistance;
        // Pairs compare by class first, then by place. With the defaults, one ahead at 8 units
        // gets (0, 8) and beats one at 60 degrees, (1, 60). Among near ones ahead the distance is
        // negated, so 4 units, (2, -4), beats 3 units, (2, -3).
        const std::pair rank = isFar ? (isAhead ? std::pair(0, distance) : std::pair(1, angle))
                                     : (isAhead ? std::pair(2, -distance) : std::pair(3, angle));
        if (!best || rank < bestRank) {
            best = enemy;
            bestRank = rank;
        }
    }
    return best;
}

void ProjectileGhost::StartSegment(Vec3 from)
{
    constexpr float ShortestWay = 0.1f;
    constexpr float Scatter = 0.3f; // of its radius, beside the enemy
    // With nobody to hunt it flies on for half the least distance, 2.5 units by default, and then
    // searches again.
    Vec3 to = from + Level(object().forward()) * (m_MinTargetDistance / 2);
    if (const IEnemyTarget* enemy = FindBestEnemy(from)) {
        // At speed 5 an enemy 10 units away is led by 2 seconds of its velocity. A speed of 0
        // gives no lead instead of a division by zero.
        const float time = m_Setup.Speed > 0 ? glm::distance(from, enemy->GetPosition()) / m_Setup.Speed : 0;
        const float angle = eng::sharedRandom().range(0.f, 2 * Pi);
        to = enemy->GetPosition() + enemy->GetVelocity() * time
            + Vec3(std::cos(angle), 0, std::sin(angle)) * (m_HitRadius * Scatter);
    }
    const Vec3 way = (to - from) * Vec3(1, 0, 1), direction = eng::normalise(way);
    // Side is the way turned by a right angle on the ground: (0, 0, 1) gives (1, 0, 0). The length
    // is kept above 0 because MoveProjectile divides by it.
    m_Segment = {from, direction, Vec3(direction.z, 0, -direction.x) * m_PerpendicularSign,
        std::max(glm::length(way), ShortestWay)};
    m_PerpendicularSign = -m_PerpendicularSign;
    m_TraveledAlongSegment = 0;
}

void ProjectileGhost::MoveProjectile(Vec3 oldPosition, Vec3, float time)
{
    const float longestLife = m_Setup.HitInterval * static_cast<float>(m_Setup.HitCount);
    if (m_LifeTime >= longestLife || HasReachedHitLimit())
        return FinishTravel(oldPosition);
    const auto& [start, way, side, length] = m_Segment;
    m_TraveledAlongSegment = std::min(m_TraveledAlongSegment + m_Setup.Speed * time, length);
    const float share = m_TraveledAlongSegment / length;
    const float waves = Pi * static_cast<float>(m_SineHalfWaves);
    // Whole half waves make the swing 0 at both ends, so segments join without a jump. With one
    // half wave it peaks at the full amplitude midway.
    object().setPosition(
        start + way * m_TraveledAlongSegment + side * (m_SineAmplitude * std::sin(share * waves)));
    // The slope of the wave, so that it faces along its curve. The heading left at a segment's end
    // is also what the next search takes as ahead.
    object().setForward(way + side * (m_SineAmplitude * waves * std::cos(share * waves) / length));
    // The names above refer into m_Segment, which this call overwrites: don't read them after it.
    if (share >= 1)
        StartSegment(start + way * length);
}

// --- its touch

void ProjectileGhost::TargetCollisionDetection(Vec3 oldPosition, Vec3 oldForward, float time)
{
    const Vec3 position = object().position();
    if (glm::distance(position, oldPosition) < 0.0001f)
        return;
    ProjectileBase::TargetCollisionDetection(oldPosition, oldForward, time);
    if (HasEnded())
        return;
    Found found;
    StruckOnce struck;
    const int count
        = eng::Colliders::current().overlapSphere(position, m_HitRadius, EnemyHitLayerMask(), found);
    ForEachEnemy(found, count, struck, [&](IEnemyTarget& target, const eng::Collider&) {
        // Asked anew for each enemy, since touching the one before may have used up the last hit.
        if (HasEnded() || !CanBeHit(target.GetSpawnIndex()))
            return;
        StartHitCooldown(target.GetSpawnIndex());
        Touch(target, position, eng::normalise(position - oldPosition));
    });
}

void ProjectileGhost::HitTarget(std::span<const eng::Hit> hits, Vec3 direction)
{
    for (const eng::Hit& hit : hits)
        if (IEnemyTarget* target = GetEnemy(hit.collider); target->IsValidTarget() && !HasEnded())
            Touch(*target, hit.point, direction);
}

void ProjectileGhost::Touch(IEnemyTarget& target, Vec3 position, Vec3 direction)
{
    if (HitEnemy(target, position, direction) || eng::as<EnemyBase>(&target)) // a puddle doesn't tire it
        ++m_TargetsHit;
    if (HasReachedHitLimit())
        FinishTravel(position);
}

} // namespace Corvane
