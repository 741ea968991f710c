#include "play/Player.h"

#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

TEST(Hub, LeadsIntoTheBattleForItsEnergy)
{
    Player player;
    EXPECT_TRUE(player.Sees("Act 1 · Sunlit Fields"));
    EXPECT_TRUE(player.Sees("Stage 1"));
    EXPECT_TRUE(player.Sees("30"));
    player.Tap("Battle");
    auto& sceneries = player.Service<ISceneryService>();
    player.WaitUntil(
        [&] { return player.Scenery() == "Battle" && sceneries.IsTopSceneryReady(); }, "the battle");
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
