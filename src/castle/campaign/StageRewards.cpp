/*
 * Rolls, previews and pays out what the campaign gives: drops of a run, the chests of a stage and
 * the reward of an act. Drops go from the table of the difficulty through RollDrops to the
 * inventory. Chests follow the state in StageDataV2, which is Locked, Unlocked or Collected, and
 * TakeStageReward is where one is paid and marked. The Collect methods decide which chests to open
 * and show the result; the Find and GetNumber methods only read.
 */
#include "castle/campaign/StageRewards.h"

#include "abilities/loot/ChestService.h"
#include "abilities/loot/ChestSetting.h"
#include "abilities/loot/RollTableService.h"
#include "cards/gems/GemSetting.h"
#include "castle/campaign/CampaignMessages.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StoryActs.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/CurrencyCollections.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"

#include <span>

namespace Corvane {

namespace {

const RegisterService<StageRewards> Registered;

using enum StageClearRewardState;

// 10 at a completion of 0.26 is 2.6 and gives 3.
int Share(int count, float completion)
{
    return eng::nearestInt(static_cast<double>(static_cast<float>(count) * completion));
}

/// All scrolls share one amount, and those at the end of the list get theirs first.
void ScaleRewardsByCompletion(ItemList& rewards, float completion)
{
    const auto isScroll = [](const InventoryItemCreateData& reward) {
        return dynamic_cast<const ScrollSetting*>(reward.Sid.GetSettings()) != nullptr;
    };
    int scrolls = 0;
    for (const InventoryItemCreateData& reward : rewards)
        if (isScroll(reward))
            scrolls += reward.Count;
    // Rounded once over the sum, because single scrolls could each round to nothing: three of them
    // at 0.4 share 1 this way. With 4 of A, then 2 of B, and half completion, 3 are left to give:
    // B takes 2 and A gets 1.
    int scrollsLeft = Share(scrolls, completion);
    for (size_t i = rewards.size(); i-- > 0;) {
        int& count = rewards[i].Count;
        if (isScroll(rewards[i])) {
            count = std::min(count, scrollsLeft);
            scrollsLeft -= count;
        } else {
            count = Share(count, completion);
        }
    }
    // Entries that were scaled down to nothing would otherwise be claimed with a count of 0.
    std::erase_if(rewards, [](const InventoryItemCreateData& reward) { return reward.Count == 0; });
}

InventorySource ChestSource(StageClearRewardType chest)
{
    const bool isHard = chest == StageClearRewardType::Fourth;
    return {"STORY", isHard ? "STORY_STAGE_HARD_CHEST" : "STORY_STAGE_NORMAL_CHEST"};
}

std::span<const StageClearRewardType> ChestsOf(StageDifficulty difficulty)
{
    const std::span all(AllChests);
    // Rests on the order of AllChests: the common chests stand at its front and the hard one at
    // its end.
    return difficulty == StageDifficulty::Epic ? all.last(1) : all.first(CommonChests.size());
}

const RollTableSettingId& TableOf(const StageSettingId& stage, StageDifficulty difficulty)
{
    return difficulty == StageDifficulty::Epic ? stage->DropsEpic : stage->Drops;
}

} // namespace

// --- drops

ItemList StageRewards::RollDrops(const StageSettingId& stage, StageDifficulty difficulty) const
{
    // A stage without a table drops nothing, and the roll service isn't asked.
    const RollTableSettingId& table = TableOf(stage, difficulty);
    if (table.IsEmpty())
        return {};
    return Service<RollTableService>().GetItems(
        table, {.ProgressLevel = Service<CastleService>().GetMainCastleStageLevel(stage)});
}

RewardInfo StageRewards::ClaimStageReward(
    const StageSettingId& stage, StageDifficulty difficulty, float stageCompletion) const
{
    // Rolled in full and scaled afterwards, so completion changes the amounts and not the chances.
    ItemList drops = RollDrops(stage, difficulty);
    ScaleRewardsByCompletion(drops, stageCompletion);
    return Service<IInventoryController>().ClaimReward(
        drops, Service<CastleService>().GetStageSource(difficulty));
}

// Builds the second helping from what was really paid, without a new roll. After 10 coins and 5
// experience it holds 10 coins, for experience and gems are given once. Only id and count are
// carried over.
ItemList StageRewards::GetDoubled(const RewardInfo& reward) const
{
    const ItemSettingsID experience = Settings<ItemSettingsCollection>().ExperienceID;
    ItemList again;
    for (const InventoryItemCreateData& item : reward.Rewards)
        if (!(item.Sid == experience) && !dynamic_cast<const GemSetting*>(item.Sid.GetSettings()))
            again.emplace_back(item.Sid, item.Count);
    return again;
}

// Expects the reward that ClaimStageReward returned. It adds to that claim, so what it pays is the
// extra part and not the doubled total.
RewardInfo StageRewards::ClaimStageRewardDoubled(const RewardInfo& reward, StageDifficulty difficulty) const
{
    return Service<IInventoryController>().ClaimReward(
        GetDoubled(reward), Service<CastleService>().GetStageSource(difficulty));
}

RewardInfo StageRewards::ClaimStageRewardRaid(const StageSettingId& stage) const
{
    const ItemSettingsID experience = Settings<ItemSettingsCollection>().ExperienceID;
    // A raid takes the common drops unscaled. Experience is removed here and in GetRaidRewards,
    // and the two have to agree for the preview to be true.
    ItemList drops = RollDrops(stage, StageDifficulty::Common);
    std::erase_if(drops, [&](const InventoryItemCreateData& item) { return item.Sid == experience; });
    return Service<IInventoryController>().ClaimReward(drops, {"STORY", "STORY_RAID"});
}

RewardPreview StageRewards::GetRewards(const StageSettingId& stage, StageDifficulty difficulty) const
{
    const RollTableSettingId& table = TableOf(stage, difficulty);
    if (table.IsEmpty())
        return {};
    return Service<RollTableService>().GetRewardPreview(
        table, {.ProgressLevel = Service<CastleService>().GetMainCastleStageLevel(stage)});
}

RewardPreview StageRewards::GetRaidRewards(const StageSettingId& stage) const
{
    RewardPreview loot = GetRewards(stage, StageDifficulty::Common);
    const eng::AssetAddress experience = Settings<ItemSettingsCollection>().ExperienceID->ItemIcon();
    // The rows are told apart by their icon here, so any row with the icon of experience goes.
    std::erase_if(loot, [&](const RewardItemPreview& row) { return row.ItemIcon == experience; });
    return loot;
}

// --- the chests of a stage

StageClearRewardState StageRewards::GetStageClearRewardState(
    const StageSettingId& stage, StageClearRewardType chest) const
{
    return UserData<StageDataV2>().GetStage(stage).GetChestState(chest);
}

const ChestSettingId& StageRewards::GetStageClearRewardChest(
    const StageSettingId& stage, StageClearRewardType chest)
{
    switch (chest) {
    case StageClearRewardType::Second:
        return stage->ClearRewardsHalf;
    case StageClearRewardType::Third:
        return stage->ClearRewardsFull;
    case StageClearRewardType::Fourth:
        return stage->ClearRewardsEpic;
    // The first chest comes through here, as does any value without a case of its own.
    default:
        return stage->ClearRewards;
    }
}

void StageRewards::MarkCollected(const StageSettingId& stage, StageClearRewardType chest)
{
    // Sets the claimed bit and marks the data as changed; writing it out is left to the caller.
    UserData<StageDataV2>().ChangeStage(stage).Progress.Chests.Add(PlaceOf(chest));
}

void StageRewards::CollectStageReward(const StageSettingId& stage, StageClearRewardType chest)
{
    const ChestSettingId& settings = GetStageClearRewardChest(stage, chest);
    // Nothing happens for a chest that was opened before, or for a stage that has none of this
    // type.
    if (GetStageClearRewardState(stage, chest) == Collected || !settings.IsValid())
        return;
    ChestRewardData opened;
    // The reward is in the inventory and saved before the chest is shown, so leaving during the
    // show loses nothing.
    opened.Chests.push_back({settings, TakeStageReward(stage, chest)});
    Service<ChestService>().Show(std::move(opened));
}

// Doesn't look at the chest's state; CollectStageReward and CollectAllStageReward do so before
// they call it.
RewardInfo StageRewards::TakeStageReward(const StageSettingId& stage, StageClearRewardType chest)
{
    RewardInfo reward = Service<ChestService>().CollectReward(GetStageClearRewardChest(stage, chest),
        ChestService::Nested::Open, ChestSource(chest)); // a roll that fails leaves it closed
    MarkCollected(stage, chest);
    UserData<StageDataV2>().Save(); // both in one write: a crash can't give it twice
    // Sent last, so a listener that asks for the state of the chest already gets Collected.
    Messages::Publish(CampaignMessages::STAGE_CHEST_OPENED, chest);
    return reward;
}

void StageRewards::CollectAllStageReward(const StageSettingId& stage)
{
    ChestRewardData opened;
    // Each waiting chest is taken and saved by itself, but all are shown together. The chest of
    // the hard difficulty isn't among them.
    for (const StageClearRewardType chest : CommonChests)
        if (const ChestSettingId& settings = GetStageClearRewardChest(stage, chest);
            GetStageClearRewardState(stage, chest) == Unlocked && settings.IsValid())
            opened.Chests.push_back({settings, TakeStageReward(stage, chest)});
    if (!opened.Chests.empty())
        Service<ChestService>().Show(std::move(opened));
}

std::optional<StageChest> StageRewards::FindUncollectedReward(StageDifficulty difficulty) const
{
    const std::vector<StoryActSettingId>& acts = Service<StoryActs>().GetActs(difficulty);
    // Searches from the last act and its last stage backwards, so the chest furthest into the
    // campaign is found first. Within one stage the order of the chests holds.
    for (size_t a = acts.size(); a-- > 0;) {
        const std::vector<StageSettingId>& stages = acts[a]->Stages;
        for (size_t s = stages.size(); s-- > 0;)
            if (const auto chest = FindUncollectedReward(stages[s], difficulty))
                return chest;
    }
    return {};
}

std::optional<StageChest> StageRewards::FindUncollectedReward(
    const StageSettingId& stage, StageDifficulty difficulty) const
{
    // Only Unlocked counts as waiting; a locked chest and a collected one are both passed over.
    for (const StageClearRewardType chest : ChestsOf(difficulty))
        if (GetStageClearRewardState(stage, chest) == Unlocked)
            return StageChest{stage, chest};
    return {};
}

bool StageRewards::HasUncollectedReward(const StageSettingId& stage, StageDifficulty difficulty) const
{
    return FindUncollectedReward(stage, difficulty).has_value();
}

// --- those of all stages of an act

int StageRewards::GetNumberOfUncollectedRewards(
    const StoryActSettingId& act, StageClearRewardType chest) const
{
    const std::vector<StageSettingId>& stages = act->Stages;
    return static_cast<int>(std::count_if(stages.begin(), stages.end(),
        [&](const StageSettingId& stage) { return GetStageClearRewardState(stage, chest) == Unlocked; }));
}

// Counts chests whose star was won, whether opened or not.
int StageRewards::GetNumberOfEarnedRewards(const StoryActSettingId& act, StageClearRewardType chest) const
{
    const std::vector<StageSettingId>& stages = act->Stages;
    return static_cast<int>(std::count_if(stages.begin(), stages.end(),
        [&](const StageSettingId& stage) { return GetStageClearRewardState(stage, chest) != Locked; }));
}

StageClearRewardState StageRewards::GetActStageRewardsState(
    const StoryActSettingId& act, StageClearRewardType chest) const
{
    // One waiting chest is enough for Unlocked, whatever the others are. Of ten stages, four
    // collected and six locked give Locked, and ten collected give Collected. An act without
    // stages gives Collected, as 0 equals 0.
    if (GetNumberOfUncollectedRewards(act, chest) > 0)
        return Unlocked;
    return GetNumberOfEarnedRewards(act, chest) == static_cast<int>(act->Stages.size()) ? Collected : Locked;
}

void StageRewards::CollectStoryActStageReward(const StoryActSettingId& act, StageClearRewardType chest)
{
    for (const StageSettingId& stage : act->Stages)
        if (GetStageClearRewardState(stage, chest) == Unlocked)
            return CollectStageReward(stage, chest);
}

// --- acts

std::optional<RewardInfo> StageRewards::TakeActReward(const StoryActSettingId& act)
{
    // Answers nothing when the act can't be collected, and the empty id is sorted out before
    // StoryActs is asked about it.
    if (act.IsEmpty() || !Service<StoryActs>().CanCollectActReward(act))
        return {};
    // Set before the claim, so whatever the inventory triggers already finds the act's record as
    // claimed.
    UserData<StageDataV2>().ChangeAct(act)->Progress.IsRewardClaimed = 1;
    return Service<IInventoryController>().ClaimReward(act->Rewards, {"STORY", "ACT_REWARD"});
}

// Adds message and scenery to TakeActReward. False means that nothing was paid, published or
// shown.
bool StageRewards::ClaimActReward(const StoryActSettingId& act)
{
    const std::optional<RewardInfo> reward = TakeActReward(act);
    if (!reward)
        return false;
    Messages::Publish(
        ChestMessages::CHEST_OPENED, act->RewardChest, static_cast<int>(reward->Rewards.size()));
    ChestRewardData claimed;
    claimed.Chests.push_back({act->RewardChest, *reward});
    Service<ISceneryService>().Show(
        Settings<GameScenerySettingCollection>().ItemReward, {std::move(claimed)});
    return true;
}

} // namespace Corvane
