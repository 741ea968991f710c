#pragma once

#include "abilities/attributes/AttributeUpgrades.h"
#include "castle/wall/WallSkillSetting.h"

#include <optional>

namespace Corvane {

/// What a wall brings into a run beside itself.
struct WallArmsSetup {
    eng::AssetAddress Weapon{}; // how its weapons look
    std::vector<WallAttackSetup> Attacks{}; // one weapon for each
    ElementSettingId Element{}; // whose cooldown they have
    std::optional<LeveledUpgrades> Upgrades{}; // of the attacks; none: they are the same at every level
    AttackFeatureSettingId Feature{}; // of the character who commands; may be none
    int PlayerLevel = 1;
};

} // namespace Corvane
