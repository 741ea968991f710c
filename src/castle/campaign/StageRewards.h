#pragma once

#include "abilities/loot/RollTableSettings.h"
#include "castle/campaign/CastleSetting.h"
#include "castle/campaign/StageStars.h"
#include "framework/UsesContext.h"
#include "inventory/InventorySource.h"
#include "inventory/RewardInfo.h"

namespace Corvane {

struct StageChest {
    StageSettingId Stage;
    StageClearRewardType Type = StageClearRewardType::None;
};

/// What the campaign pays: drops after every run, a chest for each star of a stage, and a reward for all
/// stars of an act.
class StageRewards final : public UsesContext {
public:
    // --- drops
    /// `stageCompletion`: so much of them (0 to 1) is granted.
    RewardInfo ClaimStageReward(
        const StageSettingId& stage, StageDifficulty difficulty, float stageCompletion) const;
    ItemList GetDoubled(const RewardInfo& reward) const; // what of it can be had once more
    RewardInfo ClaimStageRewardDoubled(const RewardInfo& reward, StageDifficulty difficulty) const;
    RewardInfo ClaimStageRewardRaid(const StageSettingId& stage) const;
    RewardPreview GetRewards(const StageSettingId& stage, StageDifficulty difficulty) const;
    RewardPreview GetRaidRewards(const StageSettingId& stage) const; // a raid teaches nothing

    // --- the chests of a stage
    StageClearRewardState GetStageClearRewardState(
        const StageSettingId& stage, StageClearRewardType chest) const;
    static const ChestSettingId& GetStageClearRewardChest(
        const StageSettingId& stage, StageClearRewardType chest);
    /// Opens it before the player's eyes, once. Also a locked one: tutorials give it away.
    void CollectStageReward(const StageSettingId& stage, StageClearRewardType chest);
    RewardInfo TakeStageReward(const StageSettingId& stage, StageClearRewardType chest); // shows nothing
    void MarkCollected(const StageSettingId& stage, StageClearRewardType chest); // gives nothing
    /// Those of the normal difficulty that are unlocked, in one go.
    void CollectAllStageReward(const StageSettingId& stage);
    std::optional<StageChest> FindUncollectedReward(StageDifficulty difficulty) const; // the newest, or none
    std::optional<StageChest> FindUncollectedReward(
        const StageSettingId& stage, StageDifficulty difficulty) const;
    bool HasUncollectedReward(const StageSettingId& stage, StageDifficulty difficulty) const;

    // --- those of all stages of an act
    int GetNumberOfUncollectedRewards(const StoryActSettingId& act, StageClearRewardType chest) const;
    int GetNumberOfEarnedRewards(const StoryActSettingId& act, StageClearRewardType chest) const;
    StageClearRewardState GetActStageRewardsState(
        const StoryActSettingId& act, StageClearRewardType chest) const;
    void CollectStoryActStageReward(const StoryActSettingId& act, StageClearRewardType chest); // the next one

    // --- acts
    /// False, and nothing has changed, without all of its stars or when it was claimed before.
    bool ClaimActReward(const StoryActSettingId& act);
    std::optional<RewardInfo> TakeActReward(const StoryActSettingId& act); // the same, but shows nothing

private:
    ItemList RollDrops(const StageSettingId& stage, StageDifficulty difficulty) const;
};

} // namespace Corvane
