#include "abilities/loot/ClaimedReward.h"

#include "abilities/loot/ChestService.h"
#include "framework/IContext.h"
#include "inventory/CurrencyFlyoverService.h"
#include "inventory/ItemCategory.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

namespace {

bool IsChest(const InventoryItemCreateData& item)
{
    return item.Sid->Category() == ItemCategory::Chest;
}

/// Those for which `act` answers true, each with the item to which it went.
void TakeOut(RewardInfo& reward, const auto& act)
{
    std::vector<int>& uids = reward.RewardInventoryUids;
    size_t left = 0;
    for (size_t i = 0; i < reward.Rewards.size(); ++i) {
        if (act(reward.Rewards[i]))
            continue;
        if (i < uids.size())
            uids[left] = uids[i];
        reward.Rewards[left++] = reward.Rewards[i];
    }
    reward.Rewards.resize(left);
    uids.resize(std::min(uids.size(), left));
}

} // namespace

eng::Task<> ShowReward(IContext& context, RewardInfo reward)
{
    auto& chests = context.Service<ChestService>();
    TakeOut(reward, IsChest);
    if (!reward.Rewards.empty()) {
        const auto* scenes = context.Services().Get<IContextProvider>();
        const IContext* scene = scenes ? scenes->GetCurrentSceneContext() : nullptr;
        ChestRewardData sack;
        sack.Chests.push_back({{}, std::move(reward)});
        co_await context.Service<ISceneryService>()
            .Show(context.Settings<GameScenerySettingCollection>().ItemReward, {std::move(sack)})
            .WaitForHide();
        if (scenes && scenes->GetCurrentSceneContext() != scene)
            co_return; // the context may be gone; chests wait until the player is back
    }
    if (chests.HasChestInInventory())
        co_await chests.CollectAllChestFromInventory({});
}

void ShowClaimed(IContext& context, RewardInfo reward, eng::Vec3 from, Uncounted others)
{
    auto& flyovers = context.Service<CurrencyFlyoverService>();
    if (others == Uncounted::InNotice) {
        TakeOut(reward, IsChest);
        flyovers.Gain(std::exchange(reward, {}), from);
    }
    TakeOut(reward, [&](const auto& item) { return flyovers.Fly(item, from); });
    eng::detach(ShowReward(context, std::move(reward)));
}

} // namespace Corvane
