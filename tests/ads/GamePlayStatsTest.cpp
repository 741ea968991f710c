/*
 * Follows a player's stats from the battle and level messages to the platform's game services. The
 * first test reads them from the log of the local service: they gather while nobody is signed in
 * and go out in order after the sign-in. The second puts a slow platform in its place and checks
 * that a report still without an answer isn't repeated and holds back the next.
 */
#include "TestGame.h"
#include "battle/BattleMessages.h"
#include "battle/run/BattleCombatTotals.h"
#include "battle/run/MatchData.h"
#include "cloud/account/GameServicesSetting.h"
#include "cloud/account/IPlatformGameServices.h"
#include "engine/base/Log.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"
#include "quests/UserLevelService.h"
#include "userdata/ICloud.h"

namespace Corvane {
namespace {

TEST(GamePlayStats, ReachThePlatformInTheirOrderOnceSomebodyIsSignedIn)
{
    std::vector<std::string> counted;
    const auto before = eng::setLogListener([&](eng::LogLevel, const std::string& text) {
        constexpr std::string_view Beginning = "the local game service counts ";
        if (text.starts_with(Beginning))
            counted.push_back(text.substr(Beginning.size()));
    });
    TestGame game;
    game.Start();
    MatchData match;
    match.Health = match.MaxHealth = 90;
    match.WaveCount = 5;
    match.DicesUsed = 2;
    Messages::Publish(BattleMessages::BATTLE_STARTED, StageDifficulty::Common);
    Messages::Publish(BattleMessages::GameplayBattleCompleted, match, true, BattleCombatTotals{31, 700});
    // Health is still full, at 90 of 90, but a revive was used, so this battle has to count with
    // unhurt=0.
    match.RevivesUsed = 1;
    Messages::Publish(BattleMessages::GameplayBattleCompleted, match, true, BattleCombatTotals{40, 900});
    // The player begins at level 1, so this is told as from=1 to=2, after both battles.
    Messages::Publish(PLAYER_LEVEL_CHANGED, 2);
    game.Advance(5);
    EXPECT_TRUE(counted.empty()) << "nobody is signed in";

    game.Settings<GameServicesSetting>().m_LocalPlayer = "anna";
    game.Run(game.Service<IAuthenticateService>().Authenticate(true));
    game.Advance(20);
    eng::setLogListener(before);
    ASSERT_EQ(counted.size(), 6u);
    EXPECT_EQ(counted[0], "combat enemies=31 won=1 damage=700 dice=2");
    EXPECT_TRUE(counted[1].starts_with("battle enemies=31 waves=5 won=1 unhurt=1 power=")) << counted[1];
    EXPECT_TRUE(counted[3].starts_with("battle enemies=40 waves=5 won=1 unhurt=0 ")) << "a second chance";
    EXPECT_EQ(counted[4], "level_up from=1 to=2");
    EXPECT_TRUE(counted[5].starts_with("progress ")) << counted[5];
}

/// It may have arrived: a second one would count twice.
TEST(GamePlayStats, AreNotSentAgainWhileThePlatformThinks)
{
    struct SlowPlatform final : IPlatformGameServices {
        bool IsAvailable() const override { return true; }
        eng::Task<std::optional<std::string>> SignIn() override { co_return "anna"; }
        std::string GetPlayerId() const override { return "anna"; }
        bool HasAchievement(std::string_view) const override { return false; }
        eng::Task<bool> ReportAchievement(std::string) override { co_return false; }
        eng::Task<bool> ReportStats(PlatformStats stats) override
        {
            // Noted on arrival and not after the wait, so that a report counts here while its
            // answer is still due.
            Reported.push_back(stats.Name);
            co_await eng::delay(200, eng::Clock::Real);
            co_return true;
        }
        std::vector<std::string> Reported;
    };
    auto& maker = AllServiceMakers().at("PlatformGameServices");
    // Declared before the game, so it goes after it: the usual maker returns once the game with
    // the slow platform is gone. Other tests share this table.
    const eng::Subscription atEnd([&maker, before = maker] { maker = before; });
    maker = []() -> std::unique_ptr<Locatable> { return std::make_unique<SlowPlatform>(); };
    TestGame game;
    game.Start();
    game.Run(game.Service<IAuthenticateService>().Authenticate(true));
    Messages::Publish(PLAYER_LEVEL_CHANGED, 2);
    const auto& platform = dynamic_cast<SlowPlatform&>(game.Service<IPlatformGameServices>());
    // After 190 seconds the first report, which takes 200, has no answer; 15 more bring it to 205,
    // and the next may go.
    game.Advance(190);
    EXPECT_EQ(platform.Reported.size(), 1u);
    game.Advance(15);
    EXPECT_EQ(platform.Reported.size(), 2u) << "the next thing";
}

} // namespace
} // namespace Corvane
