#pragma once

#include "castle/CastleIds.h"
#include "castle/campaign/CastleSetting.h"
#include "inventory/RewardInfo.h"

namespace Corvane {

/// What the screen after a run shows.
struct GameFinishData final : Locatable {
    Corvane::StageSettingId StageSettingId;
    Corvane::RewardInfo RewardInfo; // the player has it already
    int NumberOfStars = 0;
    Corvane::StageDifficulty StageDifficulty = Corvane::StageDifficulty::Common;
};

} // namespace Corvane
