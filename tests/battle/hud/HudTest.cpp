/*
 * Checks three parts of the battle display without playing a battle: how a boss's health is split
 * into bars, how won time is held back in a countdown, and in which order new enemies are
 * introduced. The first two run through tables of cases. The intros are driven by Watch, which
 * turns their state into a string with one letter a second.
 */
#include "battle/hud/Countdown.h"
#include "battle/hud/HealthParts.h"
#include "battle/hud/NewEnemyIntros.h"

#include "TestGame.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "core/LocalDataUtility.h"

namespace Corvane {
namespace {

TEST(BossHealth, IsAStackOfBars)
{
    struct Case {
        const char* Why;
        int64_t Health;
        int Count;
        float Front, Back;
    };
    // Ten bars share 1000 health, 100 each. At 950 the front bar is half full and the one behind
    // it is full; at 101 two are left, the front one with a single point. The last bar is drawn as
    // the back one, so at 99 the front is 0, and the count stays at 1 even for the dead.
    const Case cases[] = {
        {"all ten are full", 1000, 10, 1, 1},
        {"half of the first is gone", 950, 10, 0.5f, 1},
        {"the last but one is nearly empty", 101, 2, 0.01f, 1},
        {"the last one lies behind", 99, 1, 0, 0.99f},
        {"dead", 0, 1, 0, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        const HealthParts parts = SplitHealth(c.Health, 1000, 10);
        EXPECT_EQ(parts.Count, c.Count);
        EXPECT_NEAR(parts.Front, c.Front, 1e-5);
        EXPECT_NEAR(parts.Back, c.Back, 1e-5);
    }
}

TEST(Countdown, ShowsWonTimeOnceThePlayerHasSeenItCome)
{
    struct Step {
        const char* Why;
        float Left;
        int Shown, Gained;
        bool IsSeen = false; // what was won has come
    };
    // The steps build on each other. Shown is the time left without the gain, rounded up: 51.9 -
    // 18 = 33.9 gives 34, and after the second wave 69.2 - 36 = 33.2 still gives 34. Once the gain
    // is seen, 68.8 shows as 69.
    const Step steps[] = {
        {"it begins", 49.98f, 50, 0},
        {"it runs", 34.5f, 35, 0},
        {"a wave brings 18 seconds", 52.4f, 35, 18},
        {"which wait while it runs on", 51.9f, 34, 18},
        {"another wave comes at once", 69.2f, 34, 36},
        {"both are seen", 68.8f, 69, 0, true},
        {"its end", 0.01f, 1, 0},
        {"too late", -0.3f, 0, 0},
    };
    Countdown countdown;
    for (const Step& step : steps) {
        SCOPED_TRACE(step.Why);
        if (step.IsSeen)
            countdown.AddGain();
        // Read after AddGain, so that the answer of Advance is compared with what Advance itself
        // changes.
        const int before = countdown.Shown;
        EXPECT_EQ(countdown.Advance(step.Left), step.Shown != before);
        EXPECT_EQ(countdown.Shown, step.Shown);
        EXPECT_EQ(countdown.Gained, step.Gained);
    }
}

/// Spawns enemies at their seconds, and notes once a second whom the player is shown: by the first letter of
/// its name, small while the panel goes away.
std::string Watch(NewEnemyIntros& intros, int seconds, const std::map<int, EnemySettingId>& coming)
{
    std::string seen;
    for (int second = 0; second < seconds; ++second) {
        // Spawning comes before the state is noted, so an enemy can show up in the letter of its
        // own second.
        if (const auto enemy = coming.find(second); enemy != coming.end())
            intros.EnemySpawned(enemy->second);
        const NewEnemyIntros::State state = intros.GetState();
        const char letter
            = state == NewEnemyIntros::State::Hidden ? '-' : intros.GetEnemy()->GetName().front();
        seen += state == NewEnemyIntros::State::Closing ? static_cast<char>(std::tolower(letter)) : letter;
        // Eight steps of 0.125 make exactly one second, without rounding errors that would shift
        // the letters.
        for (int step = 0; step < 8; ++step)
            intros.Update(0.125f);
    }
    return seen;
}

TEST(EnemyIntros, ComeOneAfterTheOtherAndOnlyOnce)
{
    TestGame game;
    const auto add = [&](const char* name) { return EnemySettingId(game.Add<EnemySetting>(name).GetGuid()); };
    const EnemySettingId grunt = add("Grunt"), runner = add("Runner"), brute = add("Brute"),
                         archer = add("Archer");
    struct Case {
        const char* Why;
        std::map<int, EnemySettingId> Coming;
        std::string Seen;
    };
    // In the second case the grunt comes at 1 and the runner at 3. The grunt keeps his five
    // seconds, closes at 6, and the runner has ten from 7 on; his own closing falls between two
    // letters. In the fourth, the brute pushes out the runner, who was still waiting and is never
    // shown.
    const Case cases[] = {
        {"one alone has ten seconds", {{1, grunt}}, "-GGGGGGGGGGg-"},
        {"a second one waits until the first had five", {{1, grunt}, {3, runner}}, "-GGGGGgRRRRRRRRRR-"},
        {"which may be over already", {{0, grunt}, {7, runner}}, "GGGGGGGGR"},
        {"the last one takes the place that waits", {{0, grunt}, {1, runner}, {2, brute}}, "GGGGGgBBBB"},
        {"others are no news on this stage", {{0, archer}}, "--"},
    };
    NewEnemyIntros intros;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        // What was seen is stored on the device, so without this a later case would find its
        // enemies already known.
        LocalDataUtility::Delete("SeenEnemies");
        intros.Start({grunt, runner, brute});
        EXPECT_EQ(Watch(intros, static_cast<int>(c.Seen.size()), c.Coming), c.Seen);
    }

    // Nothing is deleted here: the last case has cleared the store and shown nobody, so the grunt
    // is new once more. The second object then has to learn of him from the store.
    intros.Start({grunt});
    EXPECT_EQ(Watch(intros, 3, {{0, grunt}}), "GGG");
    NewEnemyIntros nextRun;
    nextRun.Start({grunt});
    EXPECT_EQ(Watch(nextRun, 3, {{0, grunt}}), "---") << "the device remembers it";
}

} // namespace
} // namespace Corvane
