#include "designer/CampaignPlay.h"

#include "Reports.h"
#include "TestGame.h"

namespace Corvane {
namespace {

TEST(CampaignPlay, KeepsWhatWasPlayed)
{
    const TestFolder folder;
    const Reports reports;
    const auto play = [&](const std::vector<std::string>& steps) {
        eng::Engine engine({.files = {.dataFolder = folder.Path()}});
        return PlayCampaign(engine, steps);
    };
    const std::string played = play({"lose 1 40", "win 2", "win 1 70", "open 1", "hard 1", "win 2 20"});
    EXPECT_NE(played.find("win 2: it is locked\n"), std::string::npos) << played;
    const std::string state = played.substr(played.find("  01 "));
    EXPECT_TRUE(state.starts_with("  01 Wheat Fields: **-*, also hard; chests: open, open, -, closed\n"
                                  "  02 Old Mill: *---, also hard; chests: closed, -, -, -\n"
                                  "  03 Sunflower Road: ----; chests: -, -, -, -\n"
                                  "  04 Mushroom Wood: locked\n"))
        << state;
    EXPECT_NE(state.find("the wall has 200 health at level 1"), std::string::npos) << state;
    EXPECT_EQ(play({}), state);
    EXPECT_EQ(reports.text(), "");
}

} // namespace
} // namespace Corvane
