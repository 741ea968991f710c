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

} // namespace

eng::Task<> ShowReward(IContext& context, RewardInfo reward)
{
    auto& chests = context.Service<ChestService>();
    std::erase_if(reward.Rewards, IsChest);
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
        std::erase_if(reward.Rewards, IsChest);
        flyovers.Gain(std::exchange(reward, {}), from);
    }
    std::erase_if(reward.Rewards, [&](const auto& item) { return flyovers.Fly(item, from); });
    eng::detach(ShowReward(context, std::move(reward)));
}

} // namespace Corvane
