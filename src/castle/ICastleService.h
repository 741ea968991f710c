#pragma once

#include "castle/CastleIds.h"
#include "castle/campaign/CastleSetting.h"
#include "inventory/InventorySource.h"
#include "inventory/RewardInfo.h"

namespace Corvane {

/// What runs ask of the campaign, and tell it. Arena, dungeon and empire stages belong to castles too, whose
/// progress isn't saved.
class ICastleService : public virtual Locatable {
public:
    // --- before a run
    virtual CastleSettingId GetCastleSettingId(const StageSettingId& stage) const = 0;
    /// What the player has chosen for the main castle; all others are normal.
    virtual StageDifficulty GetSelectedDifficulty(const CastleSettingId& castle) const = 0;
    virtual InventorySource GetStageSource(StageDifficulty difficulty) const = 0;
    virtual int GetStageNumber(const StageSettingId& stage) const = 0; // from 1 in its castle
    static const char* GetDifficultyForAnalytics(StageDifficulty difficulty)
    {
        return difficulty == StageDifficulty::Epic ? "hard" : "normal";
    }
    virtual bool IsStageCleared(const StageSettingId& stage, StageDifficulty difficulty) const = 0;
    virtual bool IsStageCompleted(const StageSettingId& stage, StageDifficulty difficulty) const
        = 0; // all stars
    virtual int GetNumberOfStars(const StageSettingId& stage, StageDifficulty difficulty) const = 0;
    /// For the stage's enemies.
    virtual BasicAttributeProviderSetting CalculateAttributes(
        const StageSettingId& stage, StageDifficulty difficulty) const
        = 0;
    virtual void SetLastPlayed(const CastleSettingId& castle, const StageSettingId& stage) = 0;

    // --- after it
    /// `castleHealth`: the wall's share that is left, 0 to 1; exactly 0 is a defeat, whatever the wall had.
    /// A victory earns stars and opens what follows. `duration` in seconds.
    virtual void UpdateStageData(
        const StageSettingId& stage, float castleHealth, float duration, StageDifficulty difficulty)
        = 0;
    /// Rolls the stage's drops, or such a share of them (0 to 1), and grants them.
    virtual RewardInfo ClaimStageReward(
        const StageSettingId& stage, StageDifficulty difficulty, float stageCompletion)
        = 0;
    /// The same once more, but for gems and experience.
    virtual RewardInfo ClaimStageRewardDoubled(const RewardInfo& reward) = 0;

    // --- how far the player is
    /// The number of the last stage that is open at the normal difficulty, whichever the player has chosen.
    virtual int GetMainCastleProgressionLevel() const = 0;

    // --- the steps of tutorials that analytics hears of once
    virtual bool WasStagePlayed(const StageSettingId& stage) const = 0;
    virtual void SetStagePlayed(const StageSettingId& stage) = 0;
    virtual bool WasStageFinished(const StageSettingId& stage) const = 0;
    virtual void SetStageFinished(const StageSettingId& stage) = 0;
    virtual bool DidPassedWave(const StageSettingId& stage, int waveNumber) const = 0;
    virtual void IncreasedPassedWave(const StageSettingId& stage) = 0;
};

} // namespace Corvane
