/*
 * Defends with the timber wall and checks that its snares carry its name, both when they are laid
 * and in the damage details of the pause.
 */
#include "battle/TimberWall.h"
#include "battle/run/BattleInformationService.h"

namespace Corvane {
namespace {

TEST(WallTraps, AreNamedAfterTheWallThatLaidThem)
{
    StagePlayer player;
    player.Stage = StageNamed("05 Scarecrow Row"); // enough enemies to reach them
    DefendWithTimber(player);
    player.Begin();
    player.Wait(3);
    EXPECT_TRUE(player.Sees("Ironwood Wall: 2 × Snare"));
    const auto snare = Named<UnitSettingId>("Items/Units/Snare");
    // Waits for real damage by a snare, so that the details have something to list.
    player.WaitUntil(
        [&] {
            player.AnswerScreens();
            return player.InBattle<BattleInformationService>().GetDamage(snare.GetGuid()) > 0;
        },
        "somebody who steps into one", 600);
    player.Tap("Pause");
    player.Wait(0.6);
    player.Tap("Details");
    player.Wait(0.6);
    EXPECT_TRUE(player.Sees("Snare of the wall"));
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
