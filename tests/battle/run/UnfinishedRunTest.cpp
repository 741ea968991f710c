#include "battle/run/StagePlayer.h"

namespace Corvane {
namespace {

TEST(UnfinishedRun, GivesItsPriceBackUnlessItWasNearlyLost)
{
    struct Case {
        const char* Why;
        double HurtShare; // of the wall
        bool ComesBack;
    };
    for (const Case& c : {Case{"most of the wall stands", 0.45, true}, {"most of it is gone", 0.55, false}}) {
        SCOPED_TRACE(c.Why);
        StagePlayer player;
        player.PlayWithoutCards();
        const int energy = player.Energy();
        player.Begin();
        const int left = player.Energy();
        EXPECT_LT(left, energy);
        player.HurtWall(c.HurtShare);
        eng::App::current().setPaused(true); // nobody can close it before it has gone to the background
        for (int start = 0; start < 2; ++start) { // once
            player.CloseGame();
            player.OpenGame();
            player.WaitForFirstScenery();
            EXPECT_EQ(player.Energy(), c.ComesBack ? energy : left);
        }
    }
}

} // namespace
} // namespace Corvane
