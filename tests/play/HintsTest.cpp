#include "battle/run/StagePlayer.h"
#include "ui/flyovers/IFlyOverManager.h"

namespace Corvane {
namespace {

TEST(Hints, StayUntilTheyCouldBeReadOrAnotherComes)
{
    StagePlayer player;
    player.ComeTo("Hub");
    auto& hints = *player.Scene()->Services().Require<IFlyOverManager>();
    const std::string brief = "Not yet!", // 1.5 s, and 0.05 s for each character
        longer = "The mason needs stone from the quarry before he can mend the wall.",
                      endless = longer + "\n" + longer + "\n" + longer;
    hints.Hint(brief);
    player.Wait(1.8);
    EXPECT_TRUE(player.Sees(brief));
    player.Wait(1);
    EXPECT_FALSE(player.Sees(brief));

    hints.Hint(longer);
    player.Wait(4.5);
    EXPECT_TRUE(player.Sees(longer));
    hints.Hint(endless);
    player.Wait(0.1);
    EXPECT_FALSE(player.Sees(longer)) << "it would lie under the other";
    player.Wait(5.7);
    EXPECT_TRUE(player.Sees(endless));
    player.Wait(1.2);
    EXPECT_FALSE(player.Sees(endless)) << "nobody waits for ever";
    hints.Hint(brief);
    player.Wait(0.5);
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
