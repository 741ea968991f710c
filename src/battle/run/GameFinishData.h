#pragma once

#include "inventory/RewardInfo.h"
#include "settings/stages/CastleSetting.h"

namespace Corvane {

/// What the screen after a run shows.
struct GameFinishData final : Locatable {
    Corvane::StageSettingId StageSettingId;
    Corvane::RewardInfo RewardInfo; // the player has it already
    int NumberOfStars = 0;
    Corvane::StageDifficulty StageDifficulty = Corvane::StageDifficulty::Common;
    bool IsRaid = false; // claimed without a battle
};

} // namespace Corvane
