/*
 * Checks how the speed of a battle is chosen, remembered, paused and brought to rest.
 * StartGameplay picks the range, FastForward steps through it, and PauseGame stops the clock for
 * as long as its subscriptions last. Speeds are read from the service, and from the engine's clock
 * where the two may differ.
 */
#include "battle/run/GameService.h"

#include "Passes.h"
#include "TestGame.h"
#include "battle/GameplayCommonSetting.h"
#include "offers/IGameSpeedSettings.h"

namespace Corvane {
namespace {

TEST(GameService, GoesFasterInHalfStepsAndBackToTheSlowest)
{
    struct Case {
        const char* Why;
        eng::Vec2 Speeds;
        std::vector<std::pair<float, bool>> Presses; // the speed after each, and the answer
    };
    // Speeds are the slowest and the fastest. A press goes to the next multiple of a half, so 1.2
    // becomes 1.5 and not 1.7. If that lies beyond the fastest, as 1.5 does for 1.4, it starts
    // over at the slowest and the answer is false.
    const Case cases[] = {
        {"two steps", {1, 2}, {{1.5f, true}, {2, true}, {1, false}, {1.5f, true}}},
        {"nothing to choose", {1, 1}, {{1, false}, {1, false}}},
        {"on to the next half", {1.2f, 2}, {{1.5f, true}}},
        {"no half in between", {1, 1.4f}, {{1, false}}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        TestGame game;
        game.Settings<GameplayCommonSetting>().Uncleared = c.Speeds;
        auto& service = game.Service<GameService>();
        service.StartGameplay(false);
        for (const auto& [speed, answer] : c.Presses) {
            EXPECT_EQ(service.FastForward(), answer);
            EXPECT_FLOAT_EQ(service.CurrentGameSpeed(), speed);
        }
    }
}

TEST(GameService, KeepsTheChosenSpeedForTheNextBattle)
{
    TestGame game;
    game.Settings<GameplayCommonSetting>().Uncleared = {1, 1.5f};
    game.Settings<GameplayCommonSetting>().Cleared = {1, 2};
    auto& service = game.Service<GameService>();
    // Ends the battle before starting the next, so what the new one begins with can only come from
    // what was remembered.
    const auto begin = [&](bool isKnown) {
        service.EndGameplay();
        service.StartGameplay(isKnown);
        return service.CurrentGameSpeed();
    };
    service.StartGameplay(true, FirstSpeed::Slowest);
    EXPECT_EQ(service.CurrentGameSpeed(), 1) << "a hard one leaves time to aim";
    EXPECT_EQ(begin(true), 2) << "nobody has chosen yet";
    // The battle runs at 2, the fastest, so this press wraps around to 1.
    service.FastForward();
    EXPECT_EQ(begin(true), 1);
    // From 1 over 1.5 to 2.
    service.FastForward();
    service.FastForward();
    // The limit of 1.5 applies to this battle only. The remembered choice is still 2, as the next
    // line shows.
    EXPECT_EQ(begin(false), 1.5f) << "no faster than the stage allows";
    EXPECT_EQ(begin(true), 2);
}

TEST(GameService, StandsUntilNobodyWantsThatAnyMore)
{
    TestGame game;
    auto& service = game.Service<GameService>();
    service.StartGameplay(true);
    const auto passed = [&] {
        const double before = eng::gameTime();
        game.Advance(1);
        return eng::gameTime() - before;
    };
    // The short step lies between a change of speed and the measuring, so the measured second runs
    // at one speed throughout.
    game.Advance(0.02);
    EXPECT_NEAR(passed(), 2, 0.001);
    // Each pause is held by its own subscription, and the clock goes on only when both have ended,
    // in whatever order.
    eng::Subscription screen = service.PauseGame();
    eng::Subscription dialog = service.PauseGame();
    game.Advance(0.02);
    EXPECT_EQ(passed(), 0);
    // A press during a pause is refused and leaves no trace: the speed afterwards is still 2.
    EXPECT_FALSE(service.FastForward());
    screen.end();
    EXPECT_EQ(passed(), 0);
    dialog.end();
    game.Advance(0.02);
    EXPECT_NEAR(passed(), 2, 0.001) << "as fast as before";
}

/// A pass that makes all battles faster.
struct FastPass final : IGameSpeedSettings {
    eng::Vec2 GetGameSpeeds(bool, bool) const override { return {1, 3}; }
};

TEST(GameService, GivesTheSpeedsOfAPassWhenTheNextPauseEnds)
{
    const FastPass pass;
    Passes passes;
    TestGame game;
    // The pass service is exchanged before GameService is first asked for, so that it listens to
    // this one.
    game.Context.Services().Unregister(game.Context.Service<IVipSystemService>());
    game.Context.Services().Register(passes);
    auto& service = game.Service<GameService>();
    service.StartGameplay(false);
    passes.Held = &pass;
    // A change of passes doesn't alter a running battle; the new range waits for the end of the
    // next pause.
    passes.PassesChanged.tell();
    EXPECT_EQ(service.CurrentGameSpeed(), 1);
    service.PauseGame().end();
    EXPECT_EQ(service.CurrentGameSpeed(), 3);
    service.FastForward();
    EXPECT_EQ(service.CurrentGameSpeed(), 1);
    // Loses the pass and gets it back, with a pause after each so that both changes take effect.
    // The second time the speed is 3 again, although the player had gone down to 1.
    passes.Held = nullptr;
    passes.PassesChanged.tell();
    service.PauseGame().end();
    passes.Held = &pass;
    passes.PassesChanged.tell();
    service.PauseGame().end();
    EXPECT_EQ(service.CurrentGameSpeed(), 3)
        << "whoever has paid for it wants it, also after a slower choice";
    // The pass is still held here, but without a battle the pause ends at 1.
    service.EndGameplay();
    passes.PassesChanged.tell();
    service.PauseGame().end();
    EXPECT_EQ(service.CurrentGameSpeed(), 1) << "the hub isn't a battle";
}

TEST(GameService, HidesThatASlowestSpeedIsTried)
{
    TestGame game;
    auto& common = game.Settings<GameplayCommonSetting>();
    common.m_ABTestSpeedCondition = std::make_shared<TrueCondition>();
    common.m_ABTestMinSpeed = 0.8f;
    auto& service = game.Service<GameService>();
    service.StartGameplay(false);
    // The player is told 1 while the clock runs at 0.8.
    EXPECT_EQ(service.CurrentGameSpeed(), 1);
    EXPECT_FLOAT_EQ(eng::Time::current().scale(), 0.8f);
}

TEST(GameService, LetsABattleComeToRest)
{
    TestGame game;
    auto& service = game.Service<GameService>();
    service.StartGameplay(true);
    // Starts at 2. Half of the time gives 0.5 cubed = 0.125 of the way, so 1.75 is left. The 1.5
    // seconds are real ones, not stretched by the falling speed: after 1.47 the task is still
    // pending, after 1.57 it is done.
    const eng::Task<> rest = service.SetSpeedInPausedGame(0, 1.5f, eng::Ease::InCubic);
    game.Advance(0.75);
    EXPECT_NEAR(service.CurrentGameSpeed(), 2 - 2 * 0.125f, 0.02f);
    EXPECT_FALSE(service.GameRunning());
    game.Advance(0.72);
    EXPECT_TRUE(rest.pending());
    EXPECT_LT(service.CurrentGameSpeed(), 0.15f);
    game.Advance(0.1);
    EXPECT_FALSE(rest.pending());
    service.Reset();
    EXPECT_EQ(service.CurrentGameSpeed(), 1);
}

} // namespace
} // namespace Corvane
