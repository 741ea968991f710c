#pragma once

#include "castle/CastleIds.h"

namespace Corvane {

/// Which stage the stage-info scenery tells of; without it the last played one.
struct StageInfoData final : Locatable {
    Corvane::StageSettingId StageSettingId;
    bool ShowDifficultyTabs = false; // drops and enemies of both difficulties
};

} // namespace Corvane
