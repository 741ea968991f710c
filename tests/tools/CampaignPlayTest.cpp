/*
 * Scripted steps go to PlayCampaign and the tests search the text that comes back. Each test has a
 * folder of its own, and each call of play within it uses that same folder, so a second call goes
 * on from what the first left there. The reports are expected to stay empty where a test looks at
 * them.
 */
#include "designer/CampaignPlay.h"

#include "Reports.h"
#include "designer/TemporaryFolder.h"
#include "engine/app/FolderClaim.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

struct CampaignPlay : testing::Test {
    const TemporaryFolder folder;
    const Reports reports;

    std::string play(const std::vector<std::string>& steps) const
    {
        // The time is fixed, so the clock can't make two calls in a test differ.
        return PlayCampaign(folder.Path(), steps, eng::DateTime(2024, 5, 1, 12));
    }
};

TEST_F(CampaignPlay, WinsSeveralStagesInAStep)
{
    const std::string played = play({"win 1-3 70"});
    EXPECT_NE(played.find("  03 Sunflower Road: **--"), std::string::npos) << played;
    EXPECT_NE(played.find("  04 Haystack Hill: ----"), std::string::npos) << played;
    // A range that runs backwards is an error, not an empty step.
    EXPECT_THROW(play({"win 3-1"}), eng::Error);
}

TEST_F(CampaignPlay, KeepsWhatWasPlayed)
{
    // The first "win 2" and "hard 1" come too early. They leave a line in the text instead of
    // throwing, and later steps still run, so the last "win 2 20" gives stage 2 its star.
    const std::string played = play({"lose 1 40", "win 2", "win 1 70", "open 1", "hard 1", "win 2 20"});
    for (const char* tooEarly : {"win 2: it is locked\n", "hard 1: it is locked\n"})
        EXPECT_NE(played.find(tooEarly), std::string::npos) << played;
    // What the steps say stands before the list of stages. Without such a list find gives npos and
    // substr throws, which fails the test too.
    const std::string state = played.substr(played.find("  01 "));
    EXPECT_TRUE(state.starts_with("  01 Wheat Fields: **--; chests: open, open, -, -\n"
                                  "  02 Old Mill: *---; chests: closed, -, -, -\n"
                                  "  03 Sunflower Road: ----; chests: -, -, -, -\n"
                                  "  04 Haystack Hill: locked\n"))
        << state;
    EXPECT_NE(state.find("the wall has 320 health at level 1"), std::string::npos) << state;
    // With no steps only the state comes back, equal to the earlier one, so it was read from the
    // folder.
    EXPECT_EQ(play({}), state);
    EXPECT_EQ(reports.text(), "");
}

TEST_F(CampaignPlay, LivesAsOthersDoAndGoesOnFromThere)
{
    const std::string lived = play({"live 2", "win 3"});
    for (const char* part : {"  02 Old Mill: *", "  03 Sunflower Road: ***", "  04 Haystack Hill: ----"})
        EXPECT_NE(lived.find(part), std::string::npos) << part << " is missing in\n" << lived;
    EXPECT_EQ(lived.find("the wall has 320 health at level 1,"), std::string::npos)
        << "he has spent what he won\n"
        << lived;
    EXPECT_THROW(play({"live"}), eng::Error);
}

TEST_F(CampaignPlay, LeavesAnOpenGameAlone)
{
    eng::FolderClaim player(folder.Path());
    // An assertion, because without the claim the throw below would prove nothing. The claim has
    // to last until play has returned.
    ASSERT_TRUE(player.take());
    EXPECT_THROW(play({"win 1"}), eng::Error);
}

TEST_F(CampaignPlay, FindsEverythingThatTablesHold)
{
    std::vector<std::string> steps;
    for (const char* table :
        {"Stage Drops", "Hard Stage Drops", "Wooden Chest", "Silver Chest", "Golden Chest", "Royal Chest"})
        steps.push_back("roll 2000 " + std::string(table));
    const std::string rolled = play(steps);
    // The text holds the answers for all six tables, so one "never" in any of them fails the test.
    EXPECT_EQ(rolled.find("never"), std::string::npos) << rolled;
    EXPECT_NE(rolled.find("Coins in 100.0 %"), std::string::npos) << rolled;
}

} // namespace
} // namespace Corvane
