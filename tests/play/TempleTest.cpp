#include "events/temple/TempleService.h"
#include "inventory/IInventoryController.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

TEST(PlayTemple, LightsABlessingForSomeHours)
{
    Player player;
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 9});
    player.HasWon(13);
    player.Wait(4);
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Currencies/Stardust"), 25}});
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Temple"));
    player.ComeTo("Temple");
    player.Wait(1);
    auto& temple = player.Service<TempleService>();
    EXPECT_EQ(temple.GetActiveCount(), 1) << "that of the week is free";
    player.Tap("Light");
    player.Wait(1);
    EXPECT_EQ(temple.GetActiveCount(), 2);
    EXPECT_TRUE(player.Sees("2 of 4 blessings burn"));
    player.CloseGame();
    player.OpenGame();
    player.WaitForFirstScenery();
    player.Wait(4);
    EXPECT_EQ(player.Service<TempleService>().GetActiveCount(), 2);
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 23});
    player.Wait(3);
    EXPECT_EQ(player.Service<TempleService>().GetActiveCount(), 1);
}

} // namespace
} // namespace Corvane
