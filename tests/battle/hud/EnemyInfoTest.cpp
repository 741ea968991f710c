#include "battle/run/StagePlayer.h"

namespace Corvane {
namespace {

TEST(EnemyInfo, IsATapAwayFromThePause)
{
    StagePlayer player;
    player.Begin();
    player.Wait(3);
    player.Tap("Pause");
    player.Wait(0.5);
    player.Tap("Enemy");
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("Round shield, bone mask, no plan. There are always more."));
    player.Tap("OK");
    player.Wait(0.5);
    player.Tap("Go on");
    player.Wait(0.5);
    EXPECT_EQ(player.Scenery(), "Battle");
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
