#pragma once

#include "battle/agents/attacks/EnemyHeatmap.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "core/Lifecycle.h"
#include "engine/base/Values.h"

#include <array>
#include <span>

namespace eng {
class Collider;
}

namespace Corvane {

class EnemyBase;
class FieldDescription;
class GameplayCommonSetting;

/// Where to search for an enemy, and which one to take.
struct TargetCastData {
    eng::Vec3 TargetingPosition{0};
    float AttackRadiusMin = 0; // only boxes have one
    float AttackRadiusMax = 0;
    Corvane::TargetCastingType TargetCastingType = TargetCastingType::Circle;
    Corvane::TargetSelectingType TargetSelectingType = TargetSelectingType::Near;
    Corvane::TargetingOrigin TargetingOrigin = TargetingOrigin::TargetingOrigin;
    TargetGroundLevelType GroundLevelType = TargetGroundLevelType::All;
    int ProtectedSpawnIndex = 0; // an enemy that must not be chosen
};

/// Chooses whom an attack hits. Enemies at whom others shoot already, or who are about to die, come late;
/// those near the wall come early.
class TargetCastService final : public IStarteableWithContext {
public:
    TargetCastService() { m_PossibleTargets.reserve(MostColliders); }
    void OnStart(IContext& context) override;

    /// None without an enemy. `targetedEnemies` are left out.
    EnemyBase* FindTarget(const TargetCastData& data, std::span<const int> targetedEnemies = {});

private:
    static constexpr size_t MostColliders = 256;
    struct EnemyInfo {
        EnemyBase* Enemy;
        float Distance;
    };
    float CalculateDistance(const EnemyBase& enemy, eng::Vec3 origin) const;
    EnemyBase* FindInCrowd();
    std::span<eng::Collider* const> CastTargets(const TargetCastData& data, eng::Vec3 origin);
    static bool CanBeChosen(
        const EnemyBase& enemy, const TargetCastData& data, std::span<const int> targetedEnemies);

    std::vector<EnemyInfo> m_PossibleTargets;
    EnemyHeatmap m_Heatmap{MostColliders};
    std::array<eng::Collider*, MostColliders> m_CollidersPool{};
    bool m_HasWarned = false; // of more colliders than that
    const GameplayCommonSetting* m_GameplayCommonSetting = nullptr;
    FieldDescription* m_FieldDescription = nullptr;
};

} // namespace Corvane
