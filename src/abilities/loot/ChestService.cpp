#include "abilities/loot/ChestService.h"

#include "abilities/loot/ChestSetting.h"
#include "abilities/loot/RollTableService.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/commands/ICommandService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"
#include "userdata/DataModule.h"

namespace Corvane {

namespace {

const RegisterService<ChestService> Registered;

int CountOf(const ItemList& items)
{
    return static_cast<int>(items.size());
}

} // namespace

void ChestService::OnStart(IContext& context)
{
    m_Settings = context.Settings().Get<ChestSettingCollection>();
}

// --- rolling

ItemList ChestService::GetRewards(const ChestSettingId& chest, Nested nested, const RollSetupData& data) const
{
    ItemList rewards = Service<RollTableService>().GetItems(chest->m_RollTableId, data);
    if (nested == Nested::Open)
        ExpandChestRewards(rewards, data, 1);
    return rewards;
}

void ChestService::ExpandChestRewards(ItemList& rewards, const RollSetupData& data, int depth) const
{
    constexpr int Deepest = 8; // tables that lead back to their own chest would never end
    for (size_t i = rewards.size(); i-- > 0;) {
        const auto* chest = dynamic_cast<const ChestSetting*>(rewards[i].Sid.GetSettings());
        if (!chest)
            continue;
        if (depth > Deepest) {
            eng::logError("chest " + chest->GetName() + " is packed too deep: it stays closed");
            continue;
        }
        rewards.erase(rewards.begin() + static_cast<ptrdiff_t>(i));
        // By design one roll per stack.
        ItemList inside = Service<RollTableService>().GetItems(chest->m_RollTableId, data);
        ExpandChestRewards(inside, data, depth + 1);
        rewards.insert(rewards.end(), inside.begin(), inside.end());
        Messages::Publish(ChestMessages::CHEST_OPENED, *chest, CountOf(inside));
    }
}

// --- one chest

RewardInfo ChestService::CollectReward(const ChestSettingId& chest, Nested nested,
    const InventorySource& source, const RollSetupData& data) const
{
    RewardInfo reward; // what went to the same item stands there once
    reward.AddMerge(Service<IInventoryController>().ClaimReward(GetRewards(chest, nested, data), source));
    Messages::Publish(ChestMessages::CHEST_OPENED, chest, CountOf(reward.Rewards));
    return reward;
}

eng::Task<RewardInfo> ChestService::CollectRewardAndShow(
    ChestSettingId chest, Nested nested, InventorySource source)
{
    const RewardInfo reward = CollectReward(chest, nested, source);
    ChestRewardData opened;
    opened.Chests.push_back({chest, reward});
    co_await Show(std::move(opened)).WaitForHide();
    co_return reward;
}

ShowSceneryOperation ChestService::Show(ChestRewardData opened) const
{
    return Service<ISceneryService>().Show(m_Settings->ChestScenery, {std::move(opened)});
}

// --- the inventory's

bool ChestService::HasChestInInventory() const
{
    return Service<IInventoryController>().GetItemsCountByCategory(ItemCategory::Chest) > 0;
}

ChestRewardData::Opened ChestService::OpenStack(const ItemPointer& stack) const
{
    ChestRewardData::Opened opened{ChestSettingId(stack->GetSettingsID().GetGuid()), {}, 0};
    eng::logInfo("opening " + std::to_string(stack->GetCount()) + " " + opened.Chest.ToString());
    eng::guard(nullptr, [&] { // a broken chest stays closed, and the others open
        constexpr int AtOnce = 200; // a damaged save may claim millions; the others open next time
        for (int left = std::min(stack->GetCount(), AtOnce); left > 0; --left) {
            const ItemList inside = GetRewards(opened.Chest, Nested::Keep);
            if (!Service<IInventoryController>().Consume(stack->ItemUID(), 1))
                return; // another opening was faster
            ++opened.Count;
            const int before = CountOf(opened.Reward.Rewards);
            opened.Reward.AddMerge(Service<IInventoryController>().ClaimReward(inside));
            Messages::Publish(
                ChestMessages::CHEST_OPENED, opened.Chest, CountOf(opened.Reward.Rewards) - before);
        }
    });
    return opened;
}

eng::Task<> ChestService::ClaimRewardAndShow(ScenerySettingId sceneryId, std::vector<ItemPointer> chests)
{
    ChestRewardData data; // each kind by itself, under its own name
    for (const ItemPointer& stack : chests)
        if (ChestRewardData::Opened opened = OpenStack(stack);
            !opened.Reward.Rewards.empty() || !opened.Reward.LostRewards.empty())
            data.Chests.push_back(std::move(opened));
    if (!data.Chests.empty())
        co_await Service<ISceneryService>().Show(sceneryId, {std::move(data)}).WaitForHide();
}

eng::Task<> ChestService::CollectAllChestFromInventory(ScenerySettingId sceneryId, Open which)
{
    const std::vector<ItemPointer> chests
        = Service<IInventoryController>().GetItems(ItemCategory::Chest, true);
    if (chests.empty()) {
        eng::logError("It should not be fired if there are no chests in inventory.");
        co_return;
    }
    const eng::Subscription noCommands = Service<ICommandService>().Block();
    std::vector<std::pair<ScenerySettingId, std::vector<ItemPointer>>> groups;
    const ScenerySettingId top = Service<ISceneryService>().GetTopScenery();
    for (const ItemPointer& chest : chests) {
        const ScenerySettingId scenery
            = sceneryId.IsValid() ? sceneryId : chest->GetSettings<ChestSetting>()->m_ChestSceneryId;
        auto group = std::find_if(
            groups.begin(), groups.end(), [&](const auto& known) { return known.first == scenery; });
        if (group == groups.end()) // the one that the player sees already comes first
            group = groups.insert(scenery == top ? groups.begin() : groups.end(), {scenery, {}});
        group->second.push_back(chest);
    }
    const bool isOnTop = groups.front().first == top;
    for (const auto& [scenery, group] : groups) {
        co_await ClaimRewardAndShow(scenery, group);
        if (isOnTop && which == Open::OnlyOnTopScenery)
            co_return;
    }
}

} // namespace Corvane
