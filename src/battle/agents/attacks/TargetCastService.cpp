/*
 * Picks one enemy for an attack: a physics query gathers the colliders in reach, a filter drops
 * enemies that may not be chosen, and the selecting type takes one of the rest. OnStart has to run
 * before the first search, since the pointers it fetches are used unchecked. Collider pool,
 * candidate list and heatmap are members reused from search to search, so one service can't run
 * two searches at once.
 */
#include "battle/agents/attacks/TargetCastService.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/field/FieldDescription.h"
#include "engine/collision/Colliders.h"
#include "engine/data/Random.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

const RegisterService<TargetCastService> Registered;

} // namespace

void TargetCastService::OnStart(IContext& context)
{
    m_GameplayCommonSetting = context.Settings().Require<GameplayCommonSetting>();
    m_FieldDescription = context.Services().Require<FieldDescription>();
}

// The result only ranks candidates for Near and Far and is no true distance: it can fall below
// zero. At 10 units, with a bonus of 1 and a targeting handicap of 4, an enemy counts as 13.
float TargetCastService::CalculateDistance(const EnemyBase& enemy, eng::Vec3 origin) const
{
    const GameplayCommonSetting& common = *m_GameplayCommonSetting;
    const eng::Vec3 position = enemy.GetPosition();
    float distance = glm::distance(position, origin) - enemy.TargetingDistanceBonus();
    // Only a boss can get this handicap, because CanBeChosen has already refused others with a
    // death cooldown.
    if (enemy.DeathCooldown() > 0)
        distance += common.DeathCooldownHandicap.y;
    if (enemy.TargetingCooldown() > 0)
        distance += common.TargetingCooldownHandicap.y;
    const eng::Vec2 nearWall = common.DefenseNearTargetingBonus;
    if (position.z - m_FieldDescription->GetCastleTargetingCenter().z < nearWall.x)
        distance -= nearWall.y;
    return distance;
}

// The span points into m_CollidersPool, so the next call overwrites what it shows.
std::span<eng::Collider* const> TargetCastService::CastTargets(const TargetCastData& data, eng::Vec3 origin)
{
    const eng::LayerMask layers = m_GameplayCommonSetting->TargetingLayers.m_EnemyTargetingLayer;
    const eng::Colliders& colliders = eng::Colliders::current();
    int found = 0;
    if (data.TargetCastingType == TargetCastingType::Circle) {
        const eng::Vec3 up(0, 5, 0);
        found = colliders.overlapCapsule(
            origin - up, origin + up, data.AttackRadiusMax, layers, m_CollidersPool);
    } else {
        // The extents are half sizes: a band from 4 to 10 gets a half of 3 and its centre 7 ahead
        // of the origin, and 0.6 of the field's width reaches to each side.
        const float half = (data.AttackRadiusMax - data.AttackRadiusMin) / 2;
        const eng::Box band{origin + eng::Vec3(0, 0, data.AttackRadiusMin + half),
            {m_FieldDescription->GetFieldWidth() * 0.6f, 8, half}};
        found = colliders.overlapBox(band, layers, m_CollidersPool);
    }
    // A full pool may mean that colliders were left out. The exchange runs only then, so the
    // warning comes once per service.
    if (found == static_cast<int>(MostColliders) && !std::exchange(m_HasWarned, true))
        eng::logWarning("A search for targets has found more than " + std::to_string(found) + " colliders");
    return std::span(m_CollidersPool).first(static_cast<size_t>(found));
}

bool TargetCastService::CanBeChosen(
    const EnemyBase& enemy, const TargetCastData& data, std::span<const int> targetedEnemies)
{
    if (enemy.IsDeadOrInCache() || enemy.GetSpawnIndex() == data.ProtectedSpawnIndex)
        return false;
    // Levels are compared as bit flags, so one attack may cover several; an enemy set to All
    // passes whatever the attack's mask.
    const auto level = static_cast<int>(enemy.EnemySetting().GroundLevel);
    if (enemy.EnemySetting().GroundLevel != TargetGroundLevelType::All
        && !(level & static_cast<int>(data.GroundLevelType)))
        return false;
    if (enemy.DeathCooldown() > 0 && enemy.EnemySetting().Class != EnemyClass::Boss)
        return false; // enough shots are on their way
    return std::find(targetedEnemies.begin(), targetedEnemies.end(), enemy.GetSpawnIndex())
        == targetedEnemies.end();
}

/// Among the possible ones.
EnemyBase* TargetCastService::FindInCrowd()
{
    constexpr float Splash = 3; // units around the target that such shots reach, roughly
    m_Heatmap.Clear();
    for (const EnemyInfo& info : m_PossibleTargets)
        m_Heatmap.AddEnemy(info.Enemy->GetPosition());
    const eng::Vec3 middle = m_Heatmap.FindBestTarget(Splash);
    // Plain distance to the heatmap's spot decides here, without handicaps or bonuses. The list
    // must not be empty, or the end iterator would be dereferenced; FindTarget returns before
    // that.
    return std::ranges::min_element(m_PossibleTargets, {}, [&](const EnemyInfo& info) {
        return glm::distance(info.Enemy->GetPosition(), middle);
    })->Enemy;
}

EnemyBase* TargetCastService::FindTarget(const TargetCastData& data, std::span<const int> targetedEnemies)
{
    const eng::Vec3 origin = data.TargetingOrigin == TargetingOrigin::CastleCenter
        ? m_FieldDescription->GetCastleTargetingCenter()
        : data.TargetingPosition;
    m_PossibleTargets.clear();
    for (const eng::Collider* collider : CastTargets(data, origin)) {
        auto* enemy = eng::as<EnemyBase>(collider->owner());
        if (enemy && CanBeChosen(*enemy, data, targetedEnemies))
            m_PossibleTargets.push_back({enemy, CalculateDistance(*enemy, origin)});
    }
    if (m_PossibleTargets.empty())
        return nullptr;
    const auto isNearer = [](const EnemyInfo& a, const EnemyInfo& b) { return a.Distance < b.Distance; };
    switch (data.TargetSelectingType) {
    case TargetSelectingType::Near:
        return std::ranges::min_element(m_PossibleTargets, isNearer)->Enemy;
    case TargetSelectingType::Far:
        return std::ranges::max_element(m_PossibleTargets, isNearer)->Enemy;
    case TargetSelectingType::Crowd:
        return FindInCrowd();
    case TargetSelectingType::Random:
        break;
    }
    // Random ends here and relies on a range that leaves out its upper end, as index size() lies
    // past the last entry.
    return m_PossibleTargets[eng::sharedRandom().range(size_t(0), m_PossibleTargets.size())].Enemy;
}

} // namespace Corvane
