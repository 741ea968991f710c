#pragma once

#include "castle/CastleIds.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// A vector in those saved games.
struct OldProgress {
    DESCRIBED(OldProgress)
    FIELD(int, IsUnlocked, eng::storedAs("x")) = 0;
    FIELD(int, LongestRun, eng::storedAs("w")) = 0; // seconds
};

struct StageInfo {
    DESCRIBED(StageInfo)
    FIELD(Corvane::StageSettingId, StageSettingId);
    FIELD(int, NumberOfStars) = 0; // the fourth one is that of the hard difficulty
    FIELD(bool, Completed) = false;
    FIELD(OldProgress, Progress, eng::storedAs("Info"));
    FIELD(eng::Int4, StageRewardStates) { 0 }; // of the four chests: 2 is an opened one
};

struct CastleInfo {
    DESCRIBED(CastleInfo)
    FIELD(Corvane::CastleSettingId, CastleSettingId);
    FIELD(OldProgress, Progress, eng::storedAs("Info"));
    FIELD(std::vector<StageInfo>, Stages);
};

/// The campaign as the first versions of the game saved it; only read, to make StageDataV2 from it.
class StageData final : public DataModule {
    DESCRIBED(StageData, DataModule)
public:
    FIELD(std::vector<CastleInfo>, Castles);

    SavedSlot Slot() const override { return {"StageData", 1}; }
};

} // namespace Corvane
