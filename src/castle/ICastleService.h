#pragma once

#include "inventory/InventorySource.h"
#include "inventory/RewardInfo.h"
#include "settings/stages/CastleSetting.h"

namespace Corvane {

/// What a run asks of the campaign, and tells it.
class ICastleService : public virtual Locatable {
public:
    virtual CastleSettingId GetCastleSettingId(const StageSettingId& stage) const = 0; // empty: it is in none
    virtual StageDifficulty GetSelectedDifficulty(const CastleSettingId& castle) const = 0;
    virtual InventorySource GetStageSource(StageDifficulty difficulty) const = 0;
    virtual bool IsStageCleared(const StageSettingId& stage, StageDifficulty difficulty) const = 0;
    virtual int GetNumberOfStars(const StageSettingId& stage, StageDifficulty difficulty) const = 0;
    /// For the stage's enemies.
    virtual BasicAttributeProviderSetting CalculateAttributes(
        const StageSettingId& stage, StageDifficulty difficulty) const
        = 0;

    virtual void SetLastPlayed(const CastleSettingId& castle, const StageSettingId& stage) = 0;
    /// After a run: what was left of the wall, 0 to 1, and 0 for a loss; `duration` in seconds.
    virtual void UpdateStageData(
        const StageSettingId& stage, float castleHealth, float duration, StageDifficulty difficulty)
        = 0;
    /// The drops, or such a share of them, 0 to 1.
    virtual RewardInfo ClaimStageReward(
        const StageSettingId& stage, StageDifficulty difficulty, float stageCompletion)
        = 0;
};

} // namespace Corvane
