#pragma once

#include "castle/wall/WallSkillSetting.h"

namespace Corvane {

/// What a wall brings into a run beside itself.
struct WallArmsSetup {
    eng::AssetAddress Weapon{}; // how its weapons look
    std::vector<WallAttackSetup> Attacks{}; // one weapon for each
    ElementSettingId Element{}; // whose cooldown they have
    AttackFeatureSettingId Feature{}; // of the character who commands; may be none
    int PlayerLevel = 1;
};

} // namespace Corvane
