#include "Pictures.h"
#include "play/Player.h"

namespace Corvane {
namespace {

/// Touches the first chest on the quests' bar.
void AskAboutAChest(Player& player)
{
    player.ComeTo("Hub");
    player.HasWon(4);
    player.Tap("Quests");
    player.ComeTo("Quests");
    player.Tap("Today");
    player.Wait(0.5);
    player.Tap("reward2");
    player.ComeTo("Tooltip");
    player.Wait(0.3);
}

TEST(PlayTooltips, TellWhatWasTouchedAndCloseWithAnyTap)
{
    Player player;
    AskAboutAChest(player);
    EXPECT_TRUE(player.Sees("Wooden chest"));
    player.Tap({30, 30});
    player.ComeTo("Quests");
    EXPECT_FALSE(player.Sees("Wooden chest"));
    EXPECT_EQ(player.Errors, "");
}

void DrawChest(const std::filesystem::path& file)
{
    Player player;
    AskAboutAChest(player);
    player.TakePicture(file);
}
const pictures::Register All{{"tooltip-chest", DrawChest}};

} // namespace
} // namespace Corvane
