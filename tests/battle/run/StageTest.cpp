/*
 * Plays whole stages in the real game and checks results, costs, pauses, card choices and the way
 * back to the hub when something fails. Most tests make a StagePlayer, change settings or
 * services, call Begin, and let PlayToTheEnd poll until the match is over. The IRunCards doubles
 * decide when the run asks for cards, and HeardAnalytics writes events down as text. The tests of
 * the first stage share s_Result, which a message handler fills at the end of the battle.
 */
#include "battle/run/StagePlayer.h"

#include "Allocations.h"
#include "abilities/bonus/BonusAbilitySetting.h"
#include "abilities/bonus/CardOffer.h"
#include "battle/BattleMessages.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/enemies/EnemySpawnPoint.h"
#include "battle/agents/units/WeaponUnit.h"
#include "battle/run/BattleCombatTotals.h"
#include "battle/run/GameService.h"
#include "battle/run/GameplayBehaviourSetting.h"
#include "battle/run/IRunCards.h"
#include "cards/BaseUnitSetting.h"
#include "castle/campaign/CastleService.h"
#include "castle/wall/WallData.h"
#include "engine/data/Format.h"
#include "engine/data/Random.h"
#include "platform/IAnalyticService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"
#include "ui/screens/ScreenSetting.h"

namespace Corvane {
namespace {

// The defaulted comparison covers each field, Time included and without tolerance, so two equal
// results mean that the battle ran identically up to its last moment.
struct Result {
    bool Win;
    int Stars, Wave, Enemies;
    int64_t Health, Damage;
    double Time; // of the game's clock
    bool operator==(const Result&) const = default;
};

// Static because the subscribed handler is a plain function without a place for state. OnCompleted
// sets it during the battle, and PlayFirstStage adds the stars and returns a copy.
Result s_Result;

void OnCompleted(const MatchData& match, bool win, const BattleCombatTotals& totals)
{
    // The stars are 0 for now; PlayFirstStage asks the castle service for them once the player is
    // back at the hub.
    s_Result
        = {win, 0, match.Wave, totals.EnemiesDefeated, match.Health, totals.DamageDealt, eng::gameTime()};
}

enum class Aim { ByItself, Aside };

Result PlayFirstStage(Aim aim)
{
    StagePlayer player;
    eng::visualRandom().seedFreshly(); // what is only seen changes nothing
    Messages::Subscribe(BattleMessages::GameplayBattleCompleted, {&OnCompleted});
    const int energy = player.Energy();
    player.PlayWithoutCards();
    player.Begin();
    player.PlayToTheEnd([&] {
        // Aims again in each pass, and only when there is a weapon, because the passes begin
        // before it stands on the wall.
        if (aim == Aim::Aside && player.Weapon())
            player.Weapon()->AimManually(70);
    });
    player.BackAtTheHub();
    // The stage costs 5 energy whether won or lost, as both ways of aiming come through here.
    EXPECT_EQ(player.Energy(), energy - 5);
    s_Result.Stars = player.Service<ICastleService>().GetNumberOfStars(player.Stage, StageDifficulty::Common);
    Messages::Unsubscribe(BattleMessages::GameplayBattleCompleted, {&OnCompleted});
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
    return s_Result;
}

TEST(Stage, IsWonByTheWeaponAloneTwiceInTheSameWay)
{
    const Result first = PlayFirstStage(Aim::ByItself);
    EXPECT_TRUE(first.Win);
    EXPECT_EQ(first.Stars, 3) << "no enemy reached the wall";
    EXPECT_EQ(first.Enemies, 6 + 10 + 14 + 16);
    // The wave counts from zero: 3 is the last of the four whose enemies are added up above. The
    // analytics for a win on the same stage tell 4.
    EXPECT_EQ(first.Wave, 3);
    EXPECT_TRUE(first == PlayFirstStage(Aim::ByItself));
}

TEST(Stage, IsLostWhenAllShotsGoAside)
{
    const Result result = PlayFirstStage(Aim::Aside);
    EXPECT_FALSE(result.Win);
    EXPECT_EQ(result.Stars, 0);
    EXPECT_EQ(result.Health, 0);
}

TEST(Stage, StandsUnderAScreenAndCanBeLeft)
{
    StagePlayer player;
    player.PlayWithoutCards();
    player.Begin();
    player.Wait(6);
    const auto options = Named<ScenerySettingId>("Sceneries/Options");
    player.Run().OpenSceneryInGameplay(options);
    player.Wait(1);
    EXPECT_EQ(player.Scenery(), "Options");
    // Both values are taken with the page already open. If the battle went on behind it, 30
    // seconds would change at least the duration.
    const int left = player.Run().GetEnemiesLeft(), seconds = player.Run().GetGameDuration();
    player.Wait(30);
    EXPECT_EQ(player.Run().GetEnemiesLeft(), left);
    EXPECT_EQ(player.Run().GetGameDuration(), seconds);

    player.WaitFor(player.Service<ISceneryService>().CloseTopScenery());
    player.Wait(3);
    // After three seconds only two are asked for, since the duration is compared in whole seconds
    // and the battle may need a moment to go on.
    EXPECT_GE(player.Run().GetGameDuration(), seconds + 2);

    player.Run().OpenSceneryInGameplay(options);
    player.Wait(1);
    // Leaves with the options page still open on top of the battle, so that page has to go as
    // well.
    player.Run().LeaveGameplay();
    player.PlayToTheEnd();
    player.BackAtTheHub();
    EXPECT_FALSE(player.Service<MatchMakingService>().GetMatchData()->Win);
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(Stage, OffersCardsForTheWallsWeaponOnceItIsStrong)
{
    // The wall's level is set before the battle begins, in a new game for each case. The card's
    // condition is then evaluated directly, because PlayWithoutCards has turned the offers
    // themselves off.
    for (const auto& [level, isOffered] : {std::pair(2, false), {3, true}}) {
        StagePlayer player;
        player.PlayWithoutCards();
        player.Root->GetContext().UserData().Require<WallData>()->m_Levels.Wall = level;
        player.Begin();
        const auto card = CardNamed("Dry Powder");
        EXPECT_EQ(IsTrue(card->ActivationCondition.get(), *player.Scene()), isOffered) << level;
        player.CloseGame();
    }
}

// Writes each event it lets through as one line: the name, then the chosen parameters in the order
// they come, such as "stage_start 1 normal". Other events and parameters are dropped. The type
// asked of each parameter must match what the game sends, since std::get throws on another one;
// "won", for example, is text and not a bool.
struct HeardAnalytics final : IAnalyticService {
    void LogEvent(AnalyticModuleType, const AnalyticEvent& event) override
    {
        if (event.Name != "tutorial_step" && !event.Name.starts_with("stage_"))
            return;
        Events += event.Name;
        for (const auto& [name, value] : event.Parameters)
            if (name == "mode" || name == "won" || name == "main_weapon")
                Events += " " + std::get<std::string>(value);
            else if (name == "number" || name == "wave")
                Events += " " + std::to_string(std::get<int64_t>(value));
            else if (name == "step_number")
                Events += " " + eng::format("{0:0}", std::get<double>(value));
        Events += "\n";
    }
    void SetUserProperty(AnalyticModuleType, std::string_view, std::string_view) override { }
    void LogUserLevelUp(AnalyticModuleType, int) override { }
    void LogGameLogin(AnalyticModuleType) override { }

    std::string Events;
};

TEST(Stage, TellsAnalyticsStepsOfTheTutorialOnlyOnce)
{
    // Declared before the player so that it outlives the game that reports to it. The card doubles
    // in the tests below are declared first for the same reason.
    HeardAnalytics analytics;
    StagePlayer player;
    player.PlayWithoutCards();
    DependencyLocator& services = player.Root->GetContext().Services();
    // The game's own service is taken out first, so that the events reach the double instead.
    services.Unregister(*services.Require<IAnalyticService>());
    services.Register(analytics);
    player.Begin();
    player.PlayToTheEnd();
    EXPECT_EQ(analytics.Events,
        "stage_start 1 normal\ntutorial_step 101\ntutorial_step 102\ntutorial_step 103\n"
        "tutorial_step 104\ntutorial_step 105\n"
        "stage_end 1 normal true 4 ballista\n");
    // The second battle in the same game is compared alone. It is left at once, so it ends in wave
    // 1 and not won, and no tutorial step may come again.
    analytics.Events.clear();
    player.Begin();
    player.Run().LeaveGameplay();
    player.PlayToTheEnd();
    EXPECT_EQ(analytics.Events, "stage_start 1 normal\nstage_end 1 normal false 1 ballista\n");
    player.CloseGame();
}

/// Wants three choices of cards. The player takes two seconds for each, but one of them fails.
struct ThreeChoices final : IRunCards {
    void StartRollSession(const MatchData&) override { IsOpen = true; }
    void EndRollSession() override { IsOpen = false; }
    eng::Task<bool> SpawnWeaponViaCard(int) override { return eng::finished(false); }
    // Asks again after each choice until three are counted. EndRollSession closes the session,
    // which the test checks through IsOpen.
    bool ShouldSwitchToRollState() override { return IsOpen && Choices < 3; }
    eng::Task<> RollBonuses() override
    {
        const double start = eng::gameTime();
        // Waits on the real clock, because the game's clock is expected to stand still and a delay
        // on it might not end.
        co_await eng::delay(2, eng::Clock::Real);
        Passed += eng::gameTime() - start;
        // The choice is counted and its time added before the throw, so the failed one is not
        // repeated and still enters Passed.
        if (++Choices == 2)
            throw eng::Error(eng::ErrorKind::InvalidState, "no cards");
    }

    bool IsOpen = false;
    int Choices = 0;
    double Passed = 0; // of the game's time, during the choices
};

TEST(Stage, StandsWhileThePlayerChoosesCards)
{
    ThreeChoices cards;
    StagePlayer player;
    player.Root->GetContext().Services().Register(cards);
    player.Begin();
    player.PlayToTheEnd();
    EXPECT_EQ(cards.Choices, 3);
    // The three choices take six real seconds together, yet the game's clock may gain less than a
    // tenth of a second.
    EXPECT_LT(cards.Passed, 0.1) << "only the frame in which each began";
    EXPECT_FALSE(cards.IsOpen);
    // The choice that threw must not cost the player the battle. Errors is not compared with empty
    // here, since that exception is intended.
    EXPECT_TRUE(player.Service<MatchMakingService>().GetMatchData()->Win);
    player.BackAtTheHub();
}

/// One choice, as soon as the test wants it.
struct OneChoice final : IRunCards {
    void StartRollSession(const MatchData&) override { }
    void EndRollSession() override { }
    eng::Task<bool> SpawnWeaponViaCard(int) override { return eng::finished(false); }
    bool ShouldSwitchToRollState() override { return IsDue; }
    eng::Task<> RollBonuses() override
    {
        IsDue = false;
        ShownAt = eng::sinceStart();
        return eng::finished();
    }
    bool IsDue = false;
    double ShownAt = 0;
};

TEST(Stage, ComesToRestBeforeTheCardsThatAKillHasEarned)
{
    OneChoice cards;
    StagePlayer player;
    player.Root->GetContext().Services().Register(cards);
    player.Begin();
    player.Wait(5);
    cards.IsDue = true;
    const double earned = eng::sinceStart(), gameTime = eng::gameTime();
    player.WaitUntil([&] { return !cards.IsDue; }, "the cards");
    // The cards come about 0.35 real seconds after they are due. The game's clock gains more than
    // 0.15 in that span, so the battle does not stop dead at the moment of the kill.
    EXPECT_NEAR(cards.ShownAt - earned, 0.35, 0.05);
    EXPECT_GT(eng::gameTime() - gameTime, 0.15) << "one sees the enemy fall";
    player.Wait(0.5);
    EXPECT_EQ(player.Service<GameService>().CurrentGameSpeed(), 1);

    cards.IsDue = true;
    player.Wait(0.1);
    // Withdrawn after 0.1 seconds, well within the 0.35 before cards appear. No choice follows
    // that could restore the speed, so the run has to do it itself.
    cards.IsDue = false; // too late for cards
    player.Wait(0.5);
    EXPECT_EQ(player.Service<GameService>().CurrentGameSpeed(), 1);

    cards.IsDue = true;
    player.Wait(0.1);
    // The wall falls in the same short span while cards are due. IsDue stays true only if
    // RollBonuses was not called before the defeat.
    player.HurtWall(1);
    player.WaitUntil([&] { return player.Scenery() == "Lose"; }, "the defeat");
    EXPECT_TRUE(cards.IsDue) << "no card comes for a wall that has fallen";
    player.PlayToTheEnd();
}

TEST(Stage, LetsABossBurstBeforeHisCards)
{
    OneChoice cards;
    StagePlayer player;
    player.Root->GetContext().Services().Register(cards);
    player.Begin();
    player.Wait(5);
    auto& agents = player.InBattle<AgentService>();
    const auto boss = Named<EnemySettingId>("Enemies setting/Classes/Warlord");
    // The allocation is awaited, so it is complete before the boss is spawned.
    player.WaitFor(agents.AllocateEnemy(boss));
    const eng::Handle<EnemyBase> warlord = agents.SpawnEnemy(boss, {0, 0, 30});
    player.Wait(0.1);
    warlord->AttackActionAgent().DirectResourceEffect(
        Named<ResourceGroupId>("AttributeSystem/Common#Health"), -1e6);
    // The blow gets a few frames to take effect before cards become due, so the time measured from
    // here is that of the boss's fall.
    player.Wait(0.04);
    cards.IsDue = true;
    const double fell = eng::gameTime();
    player.WaitUntil([&] { return !cards.IsDue; }, "the cards");
    // More than a second of game time has to pass, where the test above expects cards after about
    // 0.35 real seconds.
    EXPECT_GT(eng::gameTime() - fell, 1);
}

TEST(Stage, IsNoFurtherThanItsBossIsBeaten)
{
    StagePlayer player;
    player.PlayWithoutCards();
    player.Stage = StageNamed("10 Raiders Camp");
    auto& waves = Change(player.Stage->SpawnPreset).Waves;
    // Must be a copy: the resize below destroys the seventh wave, and a reference into it would
    // dangle.
    const EnemyWaveBlockParallel boss = waves[6].Blocks.back();
    waves.resize(1);
    waves.front().Blocks = {boss};
    player.Begin();
    const auto& enemies = player.InBattle<AgentService>().ActiveEnemies();
    player.WaitUntil([&] { return !enemies.empty(); }, "the boss", 60);
    EnemyBase& warlord = *enemies.front();
    warlord.AttackActionAgent().DirectResourceEffect(Named<ResourceGroupId>("AttributeSystem/Common#Health"),
        -0.75 * static_cast<double>(warlord.GetMaxHealth()));
    player.Wait(0.1);
    // With only the boss's block left in the stage, progress follows his health: a blow of 0.75 of
    // it gives 0.75, though he still stands.
    EXPECT_NEAR(player.Run().GetProgress(), 0.75f, 0.01f);
}

/// Fails a number of times when the run asks it.
struct FailingCards final : IRunCards {
    void StartRollSession(const MatchData&) override { }
    void EndRollSession() override { }
    eng::Task<bool> SpawnWeaponViaCard(int) override { return eng::finished(false); }
    bool ShouldSwitchToRollState() override
    {
        if (Failures-- > 0)
            throw eng::Error(eng::ErrorKind::InvalidState, "no cards");
        return false;
    }
    eng::Task<> RollBonuses() override { return eng::finished(); }
    int Failures = 0;
};

TEST(Stage, SurvivesAFrameThatFailsButNotAll)
{
    struct Case {
        const char* Why;
        int Failures;
        bool Win;
    };
    // One failure must not spoil the win. A million are more than the run lives to see, so there
    // each call throws, and the match has to end as a loss instead of hanging.
    for (const Case& c : {Case{"one frame", 1, true}, {"each frame", 1'000'000, false}}) {
        SCOPED_TRACE(c.Why);
        FailingCards cards;
        cards.Failures = c.Failures;
        StagePlayer player;
        player.Root->GetContext().Services().Register(cards);
        player.Begin();
        player.PlayToTheEnd();
        EXPECT_EQ(player.Service<MatchMakingService>().GetMatchData()->Win, c.Win);
        // The errors have to be reported even where the battle was won.
        EXPECT_NE(player.Errors, "");
        player.BackAtTheHub();
    }
}

TEST(Stage, LeadsBackThoughItsResultCannotBeShown)
{
    StagePlayer player;
    player.PlayWithoutCards();
    // Only the screen of defeat is broken, so the battle itself begins as usual. Leaving it at
    // once leads to that screen, and the match must finish without it.
    Change(Named<ScenerySettingId>("Sceneries/Lose")).ScreenTemplate = eng::AssetAddress("templates/nowhere");
    player.Begin();
    player.Run().LeaveGameplay();
    player.PlayToTheEnd();
    EXPECT_EQ(player.WaitFor(player.Match), MatchStart::Played);
    EXPECT_NE(player.Errors, "");
    player.BackAtTheHub();
}

TEST(Stage, LeadsBackThoughWhatFollowsIsNowhere)
{
    StagePlayer player;
    player.PlayWithoutCards();
    player.Begin();
    player.Run().ExitGameplay(Named<ScenerySettingId>("V1s7MLHSa0mXtPL3gEEhtw"));
    player.PlayToTheEnd();
    // The match still counts as played, because the battle had begun and only the step after it
    // failed.
    EXPECT_EQ(player.WaitFor(player.Match), MatchStart::Played);
    EXPECT_NE(player.Errors, "");
    player.BackAtTheHub();
}

TEST(Stage, CostsNothingWhenItCannotBePlayed)
{
    struct Case {
        const char* Why;
        std::function<void()> Break;
    };
    // The damage is kept as functions because it must be done in each case's own game, which does
    // not exist yet while this table is built.
    const Case cases[] = {
        {"the battle has no screen",
            [] {
                Change(Named<GameplayBehaviourSettingId>("Gameplay/Gameplay Behaviours/Basic"))
                    .GameplaySceneryId
                    = {};
            }},
        {"its land is missing",
            [] {
                Change(StageNamed("01 Wheat Fields")).ArenaTemplate = eng::AssetAddress("templates/nowhere");
            }},
        {"the weapon has no body",
            [] {
                Change(Named<UnitSettingId>("Items/Units/Ballista")).VisualTemplate
                    = eng::AssetAddress("templates/nowhere");
            }},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        StagePlayer player;
        const int energy = player.Energy();
        c.Break();
        player.Begin();
        player.PlayToTheEnd();
        // A start that fails has to give this answer, leave the energy as it was instead of taking
        // 5, and report an error.
        EXPECT_EQ(player.WaitFor(player.Match), MatchStart::NotPossible);
        EXPECT_EQ(player.Energy(), energy);
        EXPECT_NE(player.Errors, "");
        player.BackAtTheHub();
    }
}

TEST(Stage, TakesNothingFromTheHeapWhileThingsRepeat)
{
    StagePlayer player;
    player.Stage = StageNamed("06 Sheep Meadow");
    player.PlayWithoutCards();
    player.Begin();
    int quietFrames = 0;
    for (int frame = 0; frame < 2800; ++frame) {
        // Aims before the counter is made, so what the aimer allocates is not charged to the
        // frame.
        player.Aim();
        const Allocations allocations;
        player.Advance();
        // The first 2300 frames only warm things up. Of the 500 that follow, each without a single
        // allocation adds one.
        quietFrames += frame >= 2300 && allocations.since() == 0;
    }
    EXPECT_GT(quietFrames, 450) << "of 500"; // the others show an enemy, a sign or a sound for the first time
}

TEST(Stage, EndsWhileTheMarkOfAnEnemyTurnsAway)
{
    StagePlayer player;
    player.Service<CastleService>().UpdateStageData(
        StageNamed("18 Lost Lanterns"), 1, 60, StageDifficulty::Common);
    player.Stage = StageNamed("19 Moss Stones"); // has marks
    player.Begin();
    EnemySpawnPoint& mark = player.InBattle<AgentService>().ShowEnemySpawnPoint({0, 0, 20}, 1);
    // Detached and not awaited, so the animation is still running when the next line ends the
    // battle. Waiting for it would remove the very overlap that is tested.
    eng::detach(mark.PlayHideAnimation());
    player.Run().ExitGameplay();
    player.PlayToTheEnd();
    player.BackAtTheHub();
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
