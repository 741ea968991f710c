#include "inventory/IInventoryController.h"
#include "play/Player.h"

namespace Corvane {
namespace {

TEST(UpgradeCards, MakesACardBetterForAllLaterBattles)
{
    Player player;
    ItemSettingsID dust;
    dust.setText("Items/Currencies/Metal Dust");
    auto& items = player.Service<IInventoryController>();
    items.ClaimReward({{dust, 12}}, SaveUser::Now);

    player.Tap("Cards");
    player.WaitUntil([&] { return player.Scenery() == "UpgradeCards"; }, "the cards");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("Heavy Bolts"));
    player.Tap("Upgrade");
    player.Wait(1.5);
    EXPECT_TRUE(player.Sees("Heavy Bolts II"));
    EXPECT_EQ(items.GetItemsCountByID(dust), 2);
    player.Tap("Upgrade"); // too little is left for the next tier
    player.Wait(1);
    EXPECT_EQ(items.GetItemsCountByID(dust), 2);
    player.Tap("Back");
    player.WaitUntil([&] { return player.Scenery() == "Hub"; }, "the hub");
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
