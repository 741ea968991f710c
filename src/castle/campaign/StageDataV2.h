#pragma once

#include "castle/campaign/CastleSetting.h"
#include "castle/campaign/StageData.h"
#include "castle/campaign/StageStars.h"

#include <unordered_map>

namespace Corvane {

/// What is saved of one stage.
struct StageInfoV2 {
    DESCRIBED(StageInfoV2)
    FIELD(StageSettingId, Id);
    FIELD(eng::Int4, D) { 0 }; // progress (see below), stars, opened chests, the longest run in seconds
    FIELD(eng::Int2, D2) { 0 }; // whether a run has unlocked the hard difficulty; unused

    int SessionStageNumber = 0; // its place in the castle, from 1; 0 for one that was taken out of the game

    // D.x: 0 locked, 1 unlocked, then for the one-time analytics of tutorials 10 and one more for each wave
    // that was passed, or 100.
    static constexpr int WAVE_OFFSET = 10, Finished = 100;

    StageStars Stars() const { return static_cast<StageStars>(D.y); }
    bool HasStars(StageStars stars) const { return HasAll(Stars(), stars); }
    int GetNumberOfStars(StageDifficulty difficulty) const; // hard: 4 with its star
    bool IsUnlocked(StageDifficulty difficulty) const
    {
        return (difficulty == StageDifficulty::Epic ? D2.x : D.x) != 0;
    }
    StageClearRewardState GetChestState(StageClearRewardType chest) const;
};

struct CastleInfoV2 {
    DESCRIBED(CastleInfoV2)
    FIELD(Corvane::CastleSettingId, CastleSettingId);
    FIELD(eng::Int4, Info) { 0 }; // unlocked; the others come from old saves and mean nothing
    FIELD(std::vector<StageInfoV2>, Stages);

    bool IsUnlocked() const { return Info.x == 1; }
};

struct StoryActInfo {
    DESCRIBED(StoryActInfo)
    FIELD(StoryActSettingId, ID);
    FIELD(eng::Vec4, Data) { 0 }; // above 0: its reward is claimed, it is unlocked

    bool IsRewardClaimed() const { return Data.x > 0; }
    bool IsUnlocked() const { return Data.y > 0; }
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
