#pragma once

#include "castle/campaign/CastleSetting.h"
#include "castle/campaign/StageData.h"
#include "castle/campaign/StageStars.h"
#include "inventory/ClaimedSteps.h"

#include <unordered_map>

namespace Corvane {

// Saved games hold these records as vectors.

struct StageProgress {
    DESCRIBED(StageProgress)
    FIELD(int, Step, eng::storedAs("x")) = 0; // see below
    FIELD(int, Stars, eng::storedAs("y")) = 0; // bits of StageStars
    FIELD(ClaimedSteps<StepBits>, Chests, eng::storedAs("z")); // by PlaceOf
    FIELD(int, LongestRun, eng::storedAs("w")) = 0; // seconds

    // 0 locked, 1 unlocked, then for the one-time analytics of tutorials 10 and one more for each wave that
    // was passed, or 100.
    static constexpr int WAVE_OFFSET = 10, Finished = 100;
};

struct HardStageProgress {
    DESCRIBED(HardStageProgress)
    FIELD(int, IsUnlocked, eng::storedAs("x")) = 0; // by a run
};

struct CastleProgress {
    DESCRIBED(CastleProgress)
    FIELD(int, IsUnlocked, eng::storedAs("x")) = 0;
};

struct StoryActProgress {
    DESCRIBED(StoryActProgress)
    FIELD(float, IsRewardClaimed, eng::storedAs("x")) = 0; // above 0: yes
    FIELD(float, IsUnlocked, eng::storedAs("y")) = 0;
};

/// What is saved of one stage.
struct StageInfoV2 {
    DESCRIBED(StageInfoV2)
    FIELD(StageSettingId, Id);
    FIELD(StageProgress, Progress, eng::storedAs("D"));
    FIELD(HardStageProgress, HardProgress, eng::storedAs("D2"));

    int SessionStageNumber = 0; // its place in the castle, from 1; 0 for one that was taken out of the game

    StageStars Stars() const { return static_cast<StageStars>(Progress.Stars); }
    bool HasStars(StageStars stars) const { return HasAll(Stars(), stars); }
    int GetNumberOfStars(StageDifficulty difficulty) const; // hard: 4 with its star
    bool IsUnlocked(StageDifficulty difficulty) const
    {
        return (difficulty == StageDifficulty::Epic ? HardProgress.IsUnlocked : Progress.Step) != 0;
    }
    StageClearRewardState GetChestState(StageClearRewardType chest) const;
};

struct CastleInfoV2 {
    DESCRIBED(CastleInfoV2)
    FIELD(Corvane::CastleSettingId, CastleSettingId);
    FIELD(CastleProgress, Progress, eng::storedAs("Info"));
    FIELD(std::vector<StageInfoV2>, Stages);

    bool IsUnlocked() const { return Progress.IsUnlocked == 1; }
    bool IsKnown() const { return CastleSettingId.IsKnown(); } // else to another version only
};

struct StoryActInfo {
    DESCRIBED(StoryActInfo)
    FIELD(StoryActSettingId, ID);
    FIELD(StoryActProgress, Progress, eng::storedAs("Data"));

    bool IsRewardClaimed() const { return Progress.IsRewardClaimed > 0; }
    bool IsUnlocked() const { return Progress.IsUnlocked > 0; }
};

/// The player's campaign. Whatever else there is to know of it follows from this and from the settings.
class StageDataV2 final : public MigratingDataModule<StageData> {
    DESCRIBED(StageDataV2, MigratingDataModule<StageData>)
    FIELD(std::vector<CastleInfoV2>, Castles);
    FIELD(std::vector<StoryActInfo>, StoryActs);
    FIELD(bool, MigratedToNewAct) = false;

public:
    SavedSlot Slot() const override { return {"StageData", 2}; }

    /// Before anything else is asked: adds what is new in the settings, and unlocks stages behind won ones.
    void LoadData(const std::vector<CastleSettingId>& allCastles);
    /// Answers the acts that the player hadn't before.
    std::vector<StoryActSettingId> InitActData(const std::vector<StoryActSettingId>& allActs);

    const StageInfoV2& GetStage(const StageSettingId& id) const; // throws for one that no castle lists
    StageInfoV2& ChangeStage(const StageSettingId& id); // the same, to be saved
    const CastleInfoV2& GetCastle(const CastleSettingId& id) const; // throws for an unknown one
    const CastleInfoV2& GetCastleOf(const StageSettingId& id) const;

    const StoryActInfo* GetAct(const StoryActSettingId& id) const; // none, with an error in the log
    StoryActInfo* ChangeAct(const StoryActSettingId& id);

    bool HasMigratedToNewAct() const { return MigratedToNewAct; }
    void SetHasMigratedToNewAct();

    /// From the saved lists alone, so it serves migrations, which come before LoadData.
    bool WasStageClearedOnFirstStar(const StageSettingId& id) const;

private:
    void Migrate(StageData& old) override;
    CastleInfoV2& CastleRecord(const CastleSettingId& id);
    StageInfoV2 TakeOver(const StageSettingId& id);
    void BuildLookUps();

    struct Place {
        CastleInfoV2* Castle = nullptr;
        StageInfoV2* Stage = nullptr;
    };
    const Place& Find(const StageSettingId& id) const;

    std::vector<CastleInfoV2> m_SessionCastles; // those whose progress isn't saved
    // Into the lists, which don't grow after LoadData.
    std::unordered_map<StageSettingId, Place> m_Stages;
    std::unordered_map<CastleSettingId, CastleInfoV2*> m_Castles;
};

} // namespace Corvane
