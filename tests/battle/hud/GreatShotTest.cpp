/*
 * Publishes kills as messages and checks which shots earn praise on the battle screen, and that a
 * falling wall is told before the lose screen comes. Two registered pictures set up the same two
 * moments to be looked at. Both use Shoot, which needs a battle that has begun.
 */
#include "Pictures.h"
#include "battle/BattleMessages.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/run/StagePlayer.h"

namespace Corvane {
namespace {

// The kills share one attack number, and that makes them a single shot. Callers take a new number
// for each shot, or the kills would add up.
void Shoot(int attack, int kills, bool aimed = true)
{
    const auto grunt = Named<EnemySettingId>("Enemies setting/Classes/Grunt");
    for (int i = 0; i < kills; ++i)
        Messages::Publish(BattleMessages::ENEMY_KILLED, grunt, attack, aimed);
}

TEST(GreatShot, IsPraisedWhenThePlayerHasAimedIt)
{
    StagePlayer player;
    player.Begin();
    player.Wait(0.2);
    // Nine kills would be plenty, but nobody aimed them.
    Shoot(1, 9, false);
    Shoot(2, 3);
    Shoot(3, 3); // six in all, but with two shots
    player.Wait(0.8);
    EXPECT_FALSE(player.Sees("Nice shot!"));
    Shoot(4, 8);
    player.Wait(0.8);
    EXPECT_TRUE(player.Sees("Great shot!"));
    Shoot(5, 7);
    // A kill with another attack number closes shot 5 with its seven kills, so the praise is there
    // after 0.3 seconds, where the tests above wait 0.8.
    Shoot(6, 1); // the next one ends it at once
    player.Wait(0.3);
    EXPECT_TRUE(player.Sees("Great shot!")) << "the same once more, before the first one has gone";
    player.Wait(2);
    EXPECT_FALSE(player.Sees("Great shot!"));
    EXPECT_EQ(player.Errors, "");
}

TEST(WallThatFalls, IsToldWhileTheBattleComesToRest)
{
    StagePlayer player;
    player.Begin();
    player.Wait(0.2);
    EXPECT_FALSE(player.Sees("The wall falls!"));
    // The amount is a share of full health, so 1 takes all of it.
    player.HurtWall(1);
    player.Wait(0.9);
    EXPECT_TRUE(player.Sees("The wall falls!"));
    player.ComeTo("Lose");
    EXPECT_EQ(player.Errors, "");
}

const pictures::Register All{{"play-great-shot",
                                 [](const auto& file) {
                                     StagePlayer player;
                                     player.Begin();
                                     player.Wait(6);
                                     Shoot(1, 12);
                                     player.Wait(0.9);
                                     player.TakePicture(file);
                                 }},
    {"play-wall-falls", [](const auto& file) {
         StagePlayer player;
         player.Begin();
         player.Wait(6);
         player.HurtWall(1);
         player.Wait(0.9);
         player.TakePicture(file);
     }}};

} // namespace
} // namespace Corvane
