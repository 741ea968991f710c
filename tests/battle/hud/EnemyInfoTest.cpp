/*
 * Follows the way of a player from the pause to the page of an enemy, claims the reward for kills
 * there, and goes back into the battle, tapping by the texts on the screen.
 */
#include "battle/BattleMessages.h"
#include "battle/run/StagePlayer.h"

namespace Corvane {
namespace {

TEST(EnemyInfo, AndItsRewardAreATapAwayFromThePause)
{
    StagePlayer player;
    player.Begin();
    player.Wait(3);
    const auto grunt = Named<EnemySettingId>("Enemies setting/Classes/Grunt");
    // The messages alone count as kills. 25 of them fill the first tier but not the second, so
    // nothing is left to claim afterwards.
    for (int i = 0; i < 25; ++i)
        Messages::Publish(BattleMessages::ENEMY_KILLED, grunt, 0, false);
    player.Tap("Pause");
    player.Wait(0.5);
    player.Tap("Enemy");
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("Many, and without a plan. That never stopped them."));
    EXPECT_TRUE(player.Sees("Claim"));
    EXPECT_TRUE(player.Sees("Tier 1"));
    player.Tap("Claim");
    player.Wait(0.5); // "OK" comes in its place
    EXPECT_TRUE(player.Sees("Tier 2"));
    EXPECT_FALSE(player.Sees("Claim"));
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
