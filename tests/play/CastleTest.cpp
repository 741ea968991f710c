#include "play/Player.h"

#include "castle/wall/CastleSkinService.h"
#include "inventory/IInventoryController.h"
#include "settings/items/ItemSettingsCollection.h"

namespace Corvane {
namespace {

TEST(PlayCastle, CollectsTheIncomeAndRaisesTheCastle)
{
    Player player;
    auto& castle = player.Service<CastleSkinService>();
    const auto& inventory = player.Service<IInventoryController>();
    const ItemSettingsID coins = SettingsManager::Get<ItemSettingsCollection>()->CoinID;
    const int before = inventory.GetItemsCountByID(coins);
    castle.Income().FinishIdleReward();
    const int stored = castle.Income().GetResourceData(IncomeKind::Coins).Filled;

    player.Tap("Castle");
    player.WaitUntil([&] { return player.Sees("Collect"); }, "the castle's page");
    player.Wait(0.5);
    player.Tap("Collect");
    player.WaitUntil([&] { return player.Scenery() == "Reward"; }, "what was collected");
    EXPECT_EQ(inventory.GetItemsCountByID(coins), before + stored);
    EXPECT_TRUE(castle.Income().HasNothingToClaim());

    player.Wait(2);
    player.Tap({540, 960});
    player.WaitUntil([&] { return player.Scenery() == "Castle"; }, "the castle's page again");
    player.Wait(0.5);
    player.Tap("Upgrade");
    EXPECT_EQ(castle.GetCastleLevel(), 2);
    EXPECT_EQ(inventory.GetItemsCountByID(coins), before + stored - 120);
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
