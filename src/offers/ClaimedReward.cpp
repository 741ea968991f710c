#include "offers/ClaimedReward.h"

#include "abilities/loot/ChestService.h"
#include "framework/IContext.h"
#include "inventory/CurrencyFlyoverService.h"
#include "inventory/ItemCategory.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

eng::Task<> ShowReward(IContext& context, RewardInfo reward)
{
    std::erase_if(reward.Rewards,
        [](const InventoryItemCreateData& item) { return item.Sid->Category() == ItemCategory::Chest; });
    if (!reward.Rewards.empty()) {
        ChestRewardData sack;
        sack.Chests.push_back({{}, std::move(reward)});
        co_await context.Service<ISceneryService>()
            .Show(context.Settings<GameScenerySettingCollection>().ItemReward, {std::move(sack)})
            .WaitForHide();
    }
    auto& chests = context.Service<ChestService>();
    if (chests.HasChestInInventory())
        co_await chests.CollectAllChestFromInventory({});
}

void ShowClaimed(IContext& context, RewardInfo reward, eng::Vec3 from)
{
    std::erase_if(reward.Rewards, [&](const InventoryItemCreateData& item) {
        return context.Service<CurrencyFlyoverService>().Fly(item, from);
    });
    eng::detach(ShowReward(context, std::move(reward)));
}

} // namespace Corvane
