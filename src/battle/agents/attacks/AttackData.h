#pragma once

#include "battle/agents/attacks/AttackFigures.h"
#include "battle/agents/attacks/IAttackUnit.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"

#include <optional>

namespace Corvane {

/// What a combatant says when it wants to attack.
struct AttackData {
    eng::Vec3 WantedTargetingPosition{0}; // from where targets are searched
    eng::Vec3 FirePosition{0}; // from where shots start
    int ProtectedSpawnIndex = 0; // an enemy that must not be chosen
    bool KeepsTarget = false; // the combatant has turned to it already
    int ActionGroupId = 0; // 0: a new attack, which gets a number
    bool IsManualAttack = false;
    float SimulationTime = 0; // how long ago it was due, in seconds: its shots start as far on their way
    float DamageMultiplier = 1;
    std::optional<eng::Vec3> TargetPositionToKeep{}; // attacks without a target aim there
    float AimDistance = 0; // where the player wants thrown shots to land; 0: nobody says
    std::optional<eng::Vec3> Muzzle{}; // where one sees its shots leave; none: where they start
};

/// One attack with its figures, while its shots are cast.
struct VolleyData {
    const struct AttackActionItem* Action = nullptr;
    AttackData Attack;
    AttackFigures Figures;
    Corvane::ProjectileSpawnPosition ProjectileSpawnPosition{};
};

} // namespace Corvane
