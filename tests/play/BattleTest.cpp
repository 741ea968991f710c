#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/BonusAbilitySetting.h"
#include "abilities/bonus/CardOffer.h"
#include "abilities/bonus/ICardForecast.h"
#include "abilities/bonus/ICardLedger.h"
#include "abilities/loot/ChestService.h"
#include "abilities/loot/ClaimedReward.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/WeaponTrajectory.h"
#include "battle/agents/units/WeaponUnit.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/StagePlayer.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "castle/ICastleService.h"
#include "castle/campaign/StageDataV2.h"
#include "castle/campaign/StageSetting.h"
#include "castle/wall/WallSkinService.h"
#include "designer/AllRoots.h"
#include "engine/app/App.h"
#include "engine/data/Random.h"
#include "engine/motion/Animator.h"
#include "engine/tasks/Time.h"
#include "framework/scenes/SceneSetting.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "quests/IUserLevelData.h"
#include "quests/system/QuestSystemService.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/widgets/ProgressBarWidget.h"
#include "userdata/CommonData.h"

namespace Corvane {
namespace {

/// Somebody who only has a screen and fingers.
struct PlayBattle : testing::Test {
    StagePlayer player;

    void Start()
    {
        player.Wait(0.5);
        player.Tap("Battle");
        player.WaitUntil(
            [this] { return player.FindRun() && !player.Service<IInputBlockingService>().IsInputBlocked(); },
            "the battle");
    }
    /// Takes cards on the way, with a free finger.
    void FightUntil(const char* result, std::optional<eng::Vec2> aim = {})
    {
        player.WaitUntil(
            [&] {
                if (player.Scenery() == "CardChoice")
                    player.ChooseCard();
                if (aim && player.Scenery() == "Battle")
                    player.Hold(*aim);
                return player.Scenery() == result;
            },
            result, 600);
        player.LetGo();
    }
    void GoBack()
    {
        player.LeaveResult();
        player.WaitUntil(
            [this] { return !player.Service<MatchMakingService>().IsMatchRunning(); }, "the hub");
        player.BackAtTheHub();
    }
    int Coins() const
    {
        return player.Service<IInventoryController>().GetItemsCountByID(
            SettingsManager::Get<ItemSettingsCollection>()->CoinID);
    }
    double Played() const { return eng::gameTime(); }
    float Yaw() const { return std::remainder(player.Weapon()->WeaponTransform().angles().y, 360.f); }
};

TEST_F(PlayBattle, WonThenLostThenLeft)
{
    constexpr eng::Vec2 Left(260, 1100), Right(820, 1100), Aside(15, 560);
    const int coins = Coins();
    Start();
    player.Wait(0.5);
    player.Hold(Left);
    player.Wait(0.3);
    EXPECT_LT(Yaw(), -10);
    player.Hold(Right);
    player.Wait(0.3);
    EXPECT_GT(Yaw(), 10);
    player.LetGo();
    player.WaitUntil([this] { return player.Sees("Coin"); }, "somebody's fall, which counts for a card");
    FightUntil("Win");
    player.Wait(3);
    EXPECT_TRUE(player.Sees("Victory!"));
    EXPECT_TRUE(player.Sees("Third star"));
    const int won = Coins() - coins;
    EXPECT_GT(won, 0);
    player.Tap("Offer"); // for gems
    player.ComeTo("BuyProduct");
    player.Tap("Pay");
    player.Wait(2);
    EXPECT_EQ(Coins() - coins, 2 * won);
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Chests/Wooden Chest"), 1}});
    eng::detach(player.Service<ChestService>().CollectAllChestFromInventory({})); // over the result
    player.TakeRewards();
    EXPECT_TRUE(player.Sees("Victory!"));
    EXPECT_FALSE(player.Sees("Offer")) << "once is enough";
    GoBack();
    const int doubled = Coins();
    EXPECT_GT(player.Context().UserData<CommonData>().GetGameplayTime(), 20) << "seconds of a whole stage";

    Start();
    FightUntil("Lose", Aside);
    EXPECT_TRUE(player.Sees("The wall fell"));
    const int kept = Coins() - doubled;
    EXPECT_GE(kept, 0);
    EXPECT_LT(kept, won);
    GoBack();

    player.Begin(); // the stage that is won already
    EXPECT_TRUE(player.Sees("2.0x"));
    player.Wait(2);
    player.Tap("Pause");
    player.Wait(1);
    player.Tap("Leave");
    FightUntil("Lose");
    player.Wait(2);
    EXPECT_TRUE(player.Sees("Retreat"));
    GoBack();
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayBattle, CountsDownForWhoComesBackFromAnotherApp)
{
    Start();
    player.Wait(1);
    eng::App::current().setPaused(true);
    player.Wait(0.1);
    eng::App::current().setPaused(false);
    player.ComeTo("ExitGameplay");
    EXPECT_TRUE(player.Sees("Stage 1 · Wheat Fields")) << "he may have forgotten where he was";
    player.Tap("Go on");
    player.ComeTo("Countdown");
    const double before = Played();
    player.Wait(1.2);
    EXPECT_EQ(Played(), before) << "the enemies wait";
    player.Wait(1);
    EXPECT_EQ(player.Scenery(), "Battle");
    EXPECT_GT(Played(), before);

    eng::App::current().setPaused(true);
    eng::App::current().setPaused(false);
    player.ComeTo("ExitGameplay");
    const eng::Vec2 goOn = player.PixelOf("Go on");
    player.Tap(goOn);
    player.Wait(0.24);
    player.Tap(goOn); // the other half of a double tap skips nothing
    player.ComeTo("Countdown");
    player.Tap("Skip");
    player.Wait(0.3);
    EXPECT_EQ(player.Scenery(), "Battle") << "nobody has to wait";

    player.Tap("Pause");
    player.ComeTo("ExitGameplay");
    player.Tap("Go on");
    player.Wait(0.3);
    EXPECT_EQ(player.Scenery(), "Battle") << "he was there all the time";
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayBattle, AimsWithAFingerThatWaitedForTheScreenToClose)
{
    constexpr eng::Vec2 Right(820, 1100);
    Start();
    player.Wait(0.5);
    player.Tap("Pause");
    player.ComeTo("ExitGameplay");
    player.Tap("Go on");
    player.Hold(Right);
    player.Wait(1);
    EXPECT_EQ(player.Scenery(), "Battle");
    EXPECT_GT(Yaw(), 10);
    player.LetGo();

    player.WaitUntil([this] { return player.Scenery() == "CardChoice"; }, "a choice", 60);
    player.Wait(2);
    player.Tap("Offered card");
    player.Wait(0.5);
    player.Tap("Take");
    player.Wait(0.5);
    EXPECT_EQ(player.Scenery(), "CardChoice") << "the card flies to its place";
    player.Hold(Right);
    player.Wait(1.5);
    EXPECT_EQ(player.Scenery(), "Battle");
    EXPECT_GT(Yaw(), 10);
}

TEST_F(PlayBattle, StandsInPausesAndRunsAtEachSpeed)
{
    const auto secondsIn = [this](double realSeconds) {
        const double start = eng::gameTime();
        player.Wait(realSeconds);
        return eng::gameTime() - start;
    };
    player.PlayWithoutCards();
    Start();
    EXPECT_NEAR(secondsIn(2), 2, 0.1);
    player.Tap("Speed");
    EXPECT_TRUE(player.Sees("1.5x"));
    EXPECT_NEAR(secondsIn(2), 3, 0.1);
    player.Tap("Speed");
    EXPECT_TRUE(player.Sees("1.0x"));
    EXPECT_TRUE(player.Sees("Win here once to play faster than 1.5x."));

    player.Wait(0.5); // buttons ignore faster taps
    player.Tap("Pause");
    player.Wait(0.5);
    EXPECT_EQ(secondsIn(5), 0);
    player.Tap("Go on");
    player.Wait(0.5);
    EXPECT_NEAR(secondsIn(2), 2, 0.1);

    player.PressBack();
    player.Wait(0.5);
    EXPECT_EQ(player.Scenery(), "ExitGameplay") << "the back key asks, too";
    player.Tap("Leave");
    FightUntil("Lose");
    GoBack();
}

TEST_F(PlayBattle, LeadsLosersToWhatTheyCanPay)
{
    auto& inventory = player.Service<IInventoryController>();
    auto& walls = player.Service<WallSkinService>();
    const ItemSettingsID coins = SettingsManager::Get<ItemSettingsCollection>()->CoinID;
    struct Case {
        const char* Why;
        int WallLevel, Coins;
        const char* Advice;
    };
    const Case cases[] = {
        {"nothing can be paid", 1, 0, "Save your coins for this: Wall"},
        {"the best is cheap", 1, 100, "This helps most now: Wall"},
        {"who is rich gets more than a crumb", 4, 20000, "This helps most now: Wall"},
        {"who has little gets the most for each coin", 9, 1000, "This helps most now: Ballista"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        if (player.Scenery() == "Lose")
            GoBack();
        while (walls.GetWallLevel() < c.WallLevel) {
            inventory.ClaimReward(walls.GetLevelPrice());
            ASSERT_TRUE(walls.UpgradeWall());
        }
        inventory.Consume({{coins, Coins()}});
        inventory.ClaimReward({{coins, c.Coins}});
        Start();
        player.Wait(1);
        player.HurtWall(0.4); // nobody needs a better one whose wall is whole
        eng::detach(player.InBattle<BonusAbilityService>().TakeCard(CardNamed("War Song")));
        player.Tap("Pause");
        player.Wait(1);
        player.Tap("Leave");
        FightUntil("Lose");
        player.Wait(2);
        EXPECT_TRUE(player.Sees(c.Advice));
        EXPECT_TRUE(player.Sees(player.Service<IUpgradeAdvisor>().GetAdvice()->Gain)) << "without the cards";
    }
    player.Context().UserData().Require<IUserLevelData>()->SetLevelAsAnnounced(1);
    inventory.ClaimReward({{SettingsManager::Get<ItemSettingsCollection>()->ExperienceID, 60}});
    player.Tap("Improve");
    player.ComeTo("LevelUp");
    player.Wait(4);
    EXPECT_EQ(player.Scenery(), "LevelUp") << "nobody takes it away";
    player.Tap("Close");
    player.ComeTo("Cards");
    EXPECT_TRUE(player.Sees("Ballista"));
    EXPECT_NE(player.Service<IUpgradeAdvisor>().GetAdvice()->Name, "Ballista") << "level 3 brings the cannon";
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayBattle, CountsOnlyTheCardsThatThePlayerChose)
{
    const auto count = [this]() -> int {
        const auto chapter = Named<QuestSystemVendorSettingId>("Quests/Vendors/Chapter 1");
        const auto chooseCards = Named<QuestSettingsId>("Quests/Groups/Chapter 1/Choose Cards");
        for (const Quest* quest : player.Service<QuestSystemService>().GetVendor(chapter).GetQuests())
            if (quest->SettingsId() == chooseCards)
                return quest->Goals().front().Count;
        return -1;
    };
    Start();
    EXPECT_EQ(count(), 0) << "the weapon comes as a card, too";
    player.WaitUntil([this] { return player.Scenery() == "CardChoice"; }, "a choice", 60);
    player.ChooseCard();
    player.Wait(1);
    EXPECT_EQ(count(), 1);
}

TEST_F(PlayBattle, ShowsNoMoreEnemiesAboveTheCardsThanCanBeToldApart)
{
    player.Stage = StageNamed("12 Mushroom Wood"); // ten kinds come
    player.SetStrength(35.6, 2.5);
    player.Service<IInventoryController>().ClaimReward(
        {{SettingsManager::Get<ItemSettingsCollection>()->CoinID, 10'000}});
    while (player.Service<WallSkinService>().UpgradeWall()) { } // or it falls before the first cards
    player.Begin();
    player.WaitUntil([this] { return player.IsChoosing(); }, "the first cards");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("+1"));
}

TEST_F(PlayBattle, BeginsWhileChestsOpen)
{
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Chests/Silver Chest")}});
    player.Wait(1);
    player.CloseGame();
    player.OpenGame();
    player.WaitForFirstScenery();
    ASSERT_EQ(player.Scenery(), "Reward");
    player.Begin();
    player.Wait(4);
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayBattles, CanBeginWhileTheHubShowsAReward)
{
    StagePlayer player;
    IContext& hub = *player.Service<IContextProvider>().GetCurrentSceneContext();
    RewardInfo coins;
    coins.Rewards = {{Named<ItemSettingsID>("Items/Currencies/Coins"), 5}};
    eng::detach(ShowReward(hub, coins));
    player.ComeTo("Reward");
    player.Begin();
    player.Wait(2);
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayBattles, GoOnWhileTheyOfferAPassToWhoWantsThemFaster)
{
    StagePlayer player;
    player.HasWon(11);
    player.PlayWithoutCards();
    player.Begin(); // a stage that he has won: it runs at the fastest speed
    EXPECT_TRUE(player.Sees("2.0x"));
    EXPECT_FALSE(player.Sees("2.5x"));
    player.Tap("Speed");
    player.Wait(0.6);
    EXPECT_TRUE(player.Sees("1.0x"));
    EXPECT_FALSE(player.Sees("Win here once to play faster than 2.0x.")) << "he has";
    EXPECT_EQ(player.Scenery(), "Battle");
    EXPECT_TRUE(player.Sees("2.5x"));
    player.Wait(8);
    EXPECT_FALSE(player.Sees("2.5x")) << "it doesn't stay in the way";
    for (int press = 0; press < 3; ++press) {
        player.Tap("Speed");
        player.Wait(0.6);
    }
    player.Tap("2.5x");
    player.ComeTo("Vip");
    player.PressBack();
    player.ComeTo("Battle");
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayBattles, ShowsLosersHowFarTheBattleWas)
{
    StagePlayer player;
    player.PlayWithoutCards();
    player.Begin();
    player.WaitUntil([&] { return player.Run().GetProgress() > 0.3f; }, "some battle", 100);
    const float progress = player.Run().GetProgress();
    player.HurtWall(2);
    player.ComeTo("Lose");
    const auto bars = AllOf<ProgressBarWidget>();
    const auto bar = std::ranges::find(bars, "Waves", [](const auto* bar) { return bar->object().name(); });
    ASSERT_NE(bar, bars.end());
    EXPECT_NEAR((*bar)->GetFillAmount(), progress, 0.1f) << "as the bar of the battle";
    const MatchData& match = *player.Run().GetMatchData();
    EXPECT_EQ(static_cast<int>(match.Progress * static_cast<float>(match.WaveCount)), match.Wave)
        << "the bar ends within the wave";
}

TEST(PlayBattles, ShowWhoDidWhatAsOftenAsOneLooks)
{
    StagePlayer player;
    player.PlayWithoutCards();
    player.Begin();
    using Bars = std::vector<float>;
    const auto look = [&] {
        player.Tap("Pause");
        player.ComeTo("ExitGameplay");
        player.Tap("Details");
        player.ComeTo("BattleDetails");
        player.Wait(0.5);
        Bars drawn, meant;
        for (const ProgressBarWidget* bar : AllOf<ProgressBarWidget>())
            if (bar->isRunning() && bar->object().name() == "Share") {
                drawn.push_back(bar->object().children().front()->get<eng::Block>()->fillAmount());
                meant.push_back(bar->GetFillAmount());
            }
        EXPECT_EQ(drawn, meant);
        return meant;
    };
    player.Wait(12);
    const Bars first = look();
    EXPECT_FALSE(player.Sees("Aimed at somebody")) << "the crew has shot alone";
    player.Tap("Close");
    player.ComeTo("ExitGameplay");
    player.Tap("Go on");
    player.ComeTo("Battle");
    player.WaitUntil(
        [&] {
            player.Aim();
            return player.Run().GetGameDuration() > 30;
        },
        "some battle", 100);
    player.LetGo();
    player.Wait(0.5);
    EXPECT_NE(look(), first);
    EXPECT_TRUE(player.Sees("Aimed at somebody"));
}

TEST(PlayBattles, LetsEnemiesStrikeFromSeveralSides)
{
    StagePlayer player;
    player.Stage = StageNamed("05 Scarecrow Row");
    player.PlayWithoutCards();
    player.Service<IInventoryController>().ClaimReward(
        {{SettingsManager::Get<ItemSettingsCollection>()->CoinID, 100'000}});
    while (player.Service<WallSkinService>().UpgradeWall()) { } // or it falls too soon
    player.Begin();
    std::set<std::string> ways;
    player.WaitUntil(
        [&] {
            constexpr eng::Vec2 Corner(20, 400);
            player.Hold(Corner);
            for (const auto& enemy : player.InBattle<AgentService>().ActiveEnemies())
                ways.insert(enemy->object().below<eng::Animator>()->stateName(1));
            return ways.contains("StrikesLeft") && ways.contains("StrikesRight");
        },
        "strikes from both sides", 200);
}

TEST(PlayBattles, LetTheCrewFallWithTheirWall)
{
    StagePlayer player;
    player.Begin();
    player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed("Archer")));
    player.Hold({540, 1000});
    player.Wait(1); // until the leader stands there, too
    const auto* line = player.Weapon()->object().below<WeaponTrajectory>();
    EXPECT_TRUE(line->isRunning());
    player.HurtWall(2);
    player.Wait(0.2);
    EXPECT_FALSE(line->isRunning()) << "nobody aims any more";
    const auto& crew = player.InBattle<AgentService>().SpawnedUnits();
    ASSERT_EQ(crew.size(), 2u);
    for (const eng::Handle<UnitBase>& unit : crew)
        EXPECT_EQ(unit->Crew()->object().below<eng::Animator>()->stateName(), "Fall");
}

TEST(PlayBattles, TellsLosersWhoAimedAtNobody)
{
    for (const bool aims : {false, true}) {
        StagePlayer player;
        player.Begin();
        player.WaitUntil(
            [&] {
                constexpr eng::Vec2 Corner(20, 400);
                if (player.IsChoosing())
                    player.ChooseCard();
                aims ? player.Aim() : player.Hold(Corner);
                return player.Run().GetGameDuration() > 40;
            },
            "some battle", 100);
        player.LetGo();
        player.HurtWall(2);
        player.ComeTo("Lose");
        EXPECT_NE(player.Sees("Many of your shots hit nobody. Follow enemies as you aim!"), aims);
    }
}

TEST(PlayBattles, TellsLosersHowToBeatWhoBrokeThroughAndOfUnspentCoins)
{
    for (const bool isRich : {false, true}) {
        StagePlayer player;
        if (isRich)
            player.Service<IInventoryController>().ClaimReward(
                {{Named<ItemSettingsID>("Items/Currencies/Coins"), 10'000}});
        player.Stage = StageNamed("12 Mushroom Wood");
        player.Begin();
        player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed("Archer")));
        EnemySettingId worst;
        player.WaitUntil(
            [&] {
                if (player.IsChoosing())
                    player.ChooseCard();
                player.Aim();
                if (player.Scenery() == "Battle")
                    worst = player.InBattle<WallDefendedBase>().GetWorstEnemy();
                return player.Scenery() == "Lose";
            },
            "the defeat", 100);
        player.Wait(2);
        ASSERT_TRUE(worst.IsValid());
        const std::string advice = worst->EnemyAdvice.GetTranslation();
        EXPECT_TRUE(player.Sees(advice)) << "one reason is enough for who has just lost";
        player.Tap("Details");
        player.Wait(1);
        EXPECT_TRUE(
            player.Sees(isRich ? advice + "\nYour coins pay for many upgrades: buy them first!" : advice));
    }
}

TEST(PlayBattles, TellsAfterAPoorVictoryWhatBringsMoreStars)
{
    struct Case {
        double Aim; // the share of shots at somebody; 0: leaves the weapon alone
        const char* Card;
        double Hurt;
        const char* Advice;
        int Coins = 0;
    };
    const Case cases[] = {
        {0, "Archer", 0.1, "Always aim at enemies: more stars"},
        {1, "Heavy Bolts", 0.1, "More heroes keep the wall whole: more stars"},
        {1, "Archer", 0.1, "A wall with full health brings all stars"},
        {0.6, "Archer", 0.1, "A wall with full health brings all stars"},
        {1, "Archer", 0.6, "Half of the wall brings the second star"},
        {1, "Archer", 0.1, "Spend your coins: that brings more stars", 10'000},
    };
    for (const Case& c : cases) {
        StagePlayer player;
        player.PlayWithoutCards();
        const auto coins = Named<ItemSettingsID>("Items/Currencies/Coins");
        player.Service<IInventoryController>().Consume({{coins, 250}});
        player.Service<IInventoryController>().ClaimReward({{coins, c.Coins}});
        player.Begin();
        for (const char* card : {"Skewer", c.Card})
            player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed(card)));
        player.HurtWall(c.Hurt);
        player.WaitUntil(
            [&] {
                if (c.Aim > 0)
                    player.Aim();
                while (player.InBattle<BattleInformationService>().GetAim().value_or(0) > c.Aim)
                    player.InBattle<AgentService>().ShotAimed(false);
                return player.Scenery() == "Win";
            },
            "the victory", 100);
        player.Wait(2);
        EXPECT_TRUE(player.Sees(c.Advice)) << c.Advice;
        const auto& record = player.Context().UserData<StageDataV2>().GetStage(player.Stage);
        EXPECT_EQ(player.Run().GetGameDuration(), record.Progress.LongestRun) << "the cheers don't count";
    }
}

TEST(PlayBattles, TellsWhatEachCardHasBrought)
{
    const std::pair<const char*, const char*> cards[] = {
        {"Archer", " damage"},
        {"Heavy Bolts", " more damage"},
        {"Fire Tips", " damage"},
        {"Thorn Hedge", " damage"},
        {"Battering Bolts", "× pushed back"},
        {"Frost Tips", "× held up"},
        {"Palisade", "× held up"},
        {"Spikes", " damage"},
        {"Barbs", " damage since then"},
        {"Weighted Net", " more damage"},
        {"Mud", " s later at the wall"},
        {"Bad Omens", " less health to beat"},
        {"Blunt Blades", " damage kept off the wall"},
    };
    StagePlayer player;
    player.Stage = StageNamed("12 Mushroom Wood");
    player.SetStrength(35.6, 2.5); // which a new player withstands for long enough
    player.PlayWithoutCards();
    player.Begin();
    for (const auto& [name, deed] : cards)
        player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed(name)));
    const auto deedsOf
        = [&](const std::string& name) { return player.InBattle<ICardLedger>().GetDeeds(*CardNamed(name)); };
    EXPECT_EQ(deedsOf("Thorn Hedge"), "no living enemy struck the wall");
    const auto hasDone = [&](const auto& card) {
        const std::string deeds = deedsOf(card.first);
        return !deeds.starts_with("0 ") && !deeds.starts_with("no ");
    };
    player.WaitUntil([&] { return std::ranges::all_of(cards, hasDone); }, "a deed of each card", 100);
    for (const auto& [name, deed] : cards) {
        const std::string deeds = deedsOf(name);
        EXPECT_NE(deeds.find(deed), std::string::npos) << name << ": " << deeds;
    }
}

TEST(PlayBattles, CountsWhatCopiesOfACardDidOnce)
{
    StagePlayer player;
    player.Stage = StageNamed("12 Mushroom Wood");
    player.PlayWithoutCards();
    player.Begin();
    for (const char* card : {"Spikes", "Barbs", "Barbs"})
        player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed(card)));
    const auto damage = [&] {
        return player.InBattle<BattleInformationService>().GetDamage(
            Named<UnitSettingId>("Items/Units/Spikes").GetGuid());
    };
    player.WaitUntil([&] { return damage() > 0; }, "somebody on the spikes", 100);
    EXPECT_EQ(player.InBattle<ICardLedger>().GetDeeds(*CardNamed("Barbs")),
        FlyOverDamageFormatter::Format(damage()) + " damage since then");
}

TEST(PlayBattles, TellsOfCardsOnceTheyHadTimeToHelp)
{
    StagePlayer player;
    player.Stage = StageNamed("05 Scarecrow Row");
    player.SetStrength(10.6, 1.1); // which a new player withstands for long enough
    player.PlayWithoutCards();
    player.Begin();
    for (int copy = 0; copy < 2; ++copy)
        player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed("War Song")));
    const auto newsAt = [&](int second) {
        player.WaitUntil(
            [&] {
                player.Aim();
                return player.Run().GetGameDuration() >= second;
            },
            "that second");
        return player.InBattle<ICardLedger>().GetNews();
    };
    EXPECT_EQ(newsAt(25), "") << "they would seem to break their promise";
    EXPECT_TRUE(newsAt(35).starts_with("2 × War Song so far: about ")) << newsAt(35);
}

TEST(PlayBattles, TellsBeforehandHowMuchLaterEnemiesComeThroughMud)
{
    StagePlayer player;
    player.PlayWithoutCards();
    player.Begin();
    auto& ledger = player.InBattle<ICardLedger>();
    const auto mud = CardNamed("Mud");
    const auto secondsIn = [](const std::string& text) {
        const size_t digits = text.find_first_of("0123456789");
        return digits == std::string::npos ? 0 : std::stoi(text.substr(digits));
    };
    player.Wait(15);
    const int promised = secondsIn(ledger.GetOccasion(*mud));
    EXPECT_GT(promised, 0);
    const auto gate = CardNamed("Open Gate");
    EXPECT_EQ(player.InBattle<ICardForecast>().Describe(*gate), "") << "less health, but it has its price:";
    EXPECT_TRUE(ledger.GetOccasion(*gate).ends_with(" s sooner at the wall")) << ledger.GetOccasion(*gate);
    player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(mud));
    EXPECT_GT(secondsIn(ledger.GetOccasion(*mud)), promised) << "slower ones lose more time";
    player.Wait(15);
    EXPECT_NEAR(secondsIn(ledger.GetDeeds(*mud)), promised, 2);
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayBattles, TellNothingOfTheWallBeforeAnybodyCouldHurtIt)
{
    StagePlayer player;
    player.PlayWithoutCards();
    player.Begin();
    const auto& ledger = player.InBattle<ICardLedger>();
    const auto hedge = CardNamed("Thorn Hedge");
    EXPECT_EQ(ledger.GetOccasion(*hedge), "");
    player.Wait(15);
    EXPECT_EQ(ledger.GetOccasion(*hedge), "Nobody has hurt the wall so far");
}

TEST(PlayBattles, AskForNoCardsWhenOnlyOneEnemyIsLeft)
{
    StagePlayer player;
    RollRulesSetting& rolls = Change(player.Stage).RollBonusSetup;
    rolls.m_Presets = {1}; // one choice
    rolls.UnusedCountFromEnd = 1;
    player.Begin();
    player.WaitUntil(
        [&] {
            player.Aim();
            return player.IsChoosing() || player.Scenery() == "Win";
        },
        "the end", 600);
    EXPECT_EQ(player.Scenery(), "Win");
}

TEST(PlayBattles, LeavesEggsOutOfWhatMudDelays)
{
    StagePlayer player;
    player.Stage = StageNamed("29 Ice Needles"); // where 3 eggs lie, as if they needed minutes
    player.PlayWithoutCards();
    player.Begin();
    player.Wait(12);
    EXPECT_EQ(player.InBattle<ICardLedger>().GetOccasion(*CardNamed("Mud")),
        "Each enemy about 10 s later at the wall");
}

TEST(PlayBattles, TellsLosersWhenHeroesDidLittle)
{
    for (const bool hasHeroes : {false, true}) {
        StagePlayer player;
        player.Begin();
        for (const char* card : {hasHeroes ? "Archer" : "Skewer", "Heavy Bolts"})
            player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed(card)));
        player.HurtWall(2);
        player.ComeTo("Lose");
        player.Wait(2);
        EXPECT_NE(player.Sees("Hardly any hero helped you. Take their cards early!"), hasHeroes);
        EXPECT_TRUE(player.Sees("Improve")) << "what can be bought helps, too";
        EXPECT_EQ(player.Errors, "");
    }
}

TEST(PlayBattles, GoTheSameWayWhateverScreensAreReady)
{
    const auto getChance = [](bool arePreloaded) { // of the first frame
        StagePlayer player;
        if (!arePreloaded)
            Change(Named<SceneSettingId>("Scenes/GameplayScene")).m_PreloadScreensOnStart.clear();
        player.Begin();
        return eng::Generator(eng::sharedRandom()).bits();
    };
    EXPECT_EQ(getChance(true), getChance(false));
}

} // namespace
} // namespace Corvane
