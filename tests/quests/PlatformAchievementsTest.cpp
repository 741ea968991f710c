/*
 * Checks that a reached achievement is passed on to the platform once somebody has signed in, and
 * not a second time. Reports are counted by listening for their line in the log.
 */
#include "TestGame.h"
#include "cloud/account/GameServicesSetting.h"
#include "engine/base/Log.h"
#include "engine/data/DescribedJson.h"
#include "quests/Deeds.h"
#include "quests/awards/AwardService.h"
#include "userdata/ICloud.h"

namespace Corvane {
namespace {

TEST(PlatformAchievements, AreReportedOnceAndOnlyForWhoIsSignedIn)
{
    int reports = 0;
    const auto before = eng::setLogListener([&](eng::LogLevel, const std::string& text) {
        reports += text.ends_with("hears of the achievement winner") ? 1 : 0;
    });
    TestGame game;
    auto& winner = game.Add<AwardSetting>("Winner", game.Settings<AchievementSettingCollection>());
    winner.StoreId = "winner";
    winner.Counts = eng::makeFromJson<GoalSettings>(
        eng::Json::parse(R"({"$type": "CountingGoalSettings", "What": "BattleWon"})"));
    winner.Tiers.resize(1);
    winner.Tiers[0].Goal = 2;
    game.Start();
    // Wins a battle, leaves the game three seconds to report, and returns all reports so far.
    const auto win = [&] {
        Messages::Publish(DEED_DONE, Deed{DeedKind::BattleWon});
        game.Advance(3);
        return reports;
    };
    win();
    // The second win reaches the goal of 2, and the report has to wait for the sign-in.
    EXPECT_EQ(win(), 0) << "nobody is signed in";
    game.Settings<GameServicesSetting>().m_LocalPlayer = "anna";
    game.Run(game.Service<IAuthenticateService>().Authenticate(true));
    game.Advance(3);
    EXPECT_EQ(reports, 1);
    EXPECT_EQ(win(), 1) << "it has been accepted";
    // The listener refers to a local of this test, so the former one must be back before it
    // returns.
    eng::setLogListener(before);
}

} // namespace
} // namespace Corvane
