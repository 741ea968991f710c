#include "TestGame.h"

#include "abilities/loot/ChestSetting.h"
#include "events/arena/ArenaService.h"
#include "events/eventery/EventeryEventSetting.h"
#include "events/leagues/LeaderboardsService.h"
#include "events/leagues/LeaguesService.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "userdata/time/ITimeService.h"
#include "userdata/time/TimeProviderData.h"

namespace Corvane {
namespace {

/// An arena that gives one ticket an hour, up to five.
struct ArenaServiceTest : testing::Test {
    TestGame Game;
    const ItemSettingsID Ticket{Game.Add<CurrencySettings>("ticket")};
    const ItemSettingsID Gems{Game.Add<CurrencySettings>("gems")};
    const LeaderboardSettingId Board{
        Game.Add<LeaderboardSetting>("board", Game.Settings<LeaderboardsSettingCollection>())};

    void SetUp() override
    {
        auto& settings = Game.Settings<ArenaSettings>();
        settings.m_EventeryGroupSettingId
            = Game.Add<EventeryEventsGroup>("arena", Game.Settings<EventeryGroupSettingCollection>());
        settings.m_LeaderboardSettingId = Board;
        settings.Ticket = {Ticket, 1};
        WinCountReward& day = settings.WinCountRewards.emplace_back();
        day.WinCount = 2;
        day.Reward = {Gems, 7};
        LeaderboardLeague& league = Game.Settings<LeagueSetting>().m_Leagues.emplace_back();
        league.Tiers.emplace_back().SeasonalRewards = {{Gems, 100}};
        Game.Start();
        Game.Advance(3);
    }
    ArenaService& Arena() { return Game.Service<ArenaService>(); }
    void Wait(double minutes)
    {
        auto& time = Game.Service<ITimeService>();
        time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofMinutes(minutes));
        Game.Advance(2);
    }
};

TEST_F(ArenaServiceTest, GivesTicketsForAllTheTimeThatPasses)
{
    EXPECT_EQ(Arena().GetTicketCount(), 5);
    Game.Service<IInventoryController>().Consume({{Ticket, 3}});
    Game.Advance(2);
    Wait(90);
    EXPECT_EQ(Arena().GetTicketCount(), 3);
    Wait(29);
    EXPECT_EQ(Arena().GetTicketCount(), 3);
    Wait(2);
    EXPECT_EQ(Arena().GetTicketCount(), 4) << "the half hour from before counts";
    Wait(600);
    EXPECT_EQ(Arena().GetTicketCount(), 5);
}

TEST_F(ArenaServiceTest, CountsDownToNoTicketThatThereIsNoRoomFor)
{
    auto& inventory = Game.Service<IInventoryController>();
    inventory.Consume({{Ticket, 1}});
    Game.Advance(2);
    EXPECT_GT(Arena().GetNextGenerationTime(), Game.Service<ITimeService>().UtcNow());
    inventory.ClaimReward({{Ticket, 3}});
    EXPECT_EQ(Arena().GetNextGenerationTime(), eng::DateTime()) << "its page asks as soon as they are bought";
}

TEST_F(ArenaServiceTest, PaysByItselfForDaysAndSeasons)
{
    constexpr double Day = 24 * 60; // minutes
    const auto gems = [this] { return Game.Service<IInventoryController>().GetItemsCountByID(Gems); };
    Arena().CountBattle();
    Arena().CountBattle();
    Wait(Day);
    EXPECT_EQ(gems(), 7);
    Wait(7 * Day);
    EXPECT_EQ(gems(), 7) << "a season without a battle for trophies";
    Game.Service<LeaguesService>().AddTrophies(0);
    Wait(7 * Day);
    EXPECT_EQ(gems(), 107) << "a lost one counts";
    Game.Service<LeaguesService>().AddTrophies(1);
    Wait(7 * Day);
    EXPECT_EQ(gems(), 207);
    Wait(7 * Day);
    EXPECT_EQ(gems(), 307) << "he still stands there";
}

TEST_F(ArenaServiceTest, CountsADaysBattlesUntilThePlayersMidnight)
{
    for (int start = 0; start < 20; ++start) // until the game believes it
        Game.UserData<TimeProviderData>().UpdateTimeZone(eng::TimeSpan::ofHours(-5));
    auto& time = Game.Service<ITimeService>();
    time.SetServerTimeUtc(time.UtcNow().date() + eng::TimeSpan::ofHours(24 + 23)); // six in the evening
    Game.Advance(2);
    Arena().CountBattle();
    Wait(2 * 60);
    EXPECT_EQ(Arena().Data().DailyPlayedCount, 1);
    Wait(4 * 60);
    EXPECT_EQ(Arena().Data().DailyPlayedCount, 0);
}

TEST_F(ArenaServiceTest, TellsOfAPromotionInTheSeasonThatHasEnded)
{
    LeaderboardLeague& silver = Game.Settings<LeagueSetting>().m_Leagues.emplace_back();
    silver.Icon = eng::AssetAddress("icons/silver");
    silver.ScoreNextSeason = 0;
    silver.Tiers.emplace_back().MinScore = 10;
    silver.Tiers.front().TierCompleteChest = ChestSettingId(Game.Add<ChestSetting>("chest"));
    Game.Service<LeaguesService>().AddTrophies(10);
    Arena().AddPromotion({});
    Wait(7 * 24 * 60);
    ASSERT_EQ(Game.Service<LeaguesService>().GetScore(), 0);
    EXPECT_EQ(Arena().TakeNews()->Picture, silver.Icon);
    EXPECT_EQ(Game.Service<LeaguesService>().AddTrophies(10).size(), 1u) << "it is won anew";
}

TEST_F(ArenaServiceTest, LetsASeasonEndWithNewSettingsOnce)
{
    constexpr double Day = 24 * 60; // minutes
    const auto gems = [this] { return Game.Service<IInventoryController>().GetItemsCountByID(Gems); };
    auto& leagues = Game.Service<LeaguesService>();
    leagues.AddTrophies(1);
    auto& seasons = Game.Settings<LeagueSetting>().Seasons;
    const eng::DateTime now = Game.Service<ITimeService>().UtcNow();
    seasons.First = now.date() - eng::TimeSpan::ofDays(1);
    for (const int days : {3, 20, 5}) {
        seasons.Days = days;
        Game.Advance(2);
        EXPECT_EQ(gems(), 0);
        EXPECT_EQ(leagues.GetSeasonEnd(), seasons.First + eng::TimeSpan::ofDays(days));
    }
    Wait(5 * Day);
    EXPECT_EQ(gems(), 100);
}

TEST_F(ArenaServiceTest, GivesNoChestsForTiersThatComeBelowThePlayer)
{
    LeaderboardLeague& league = Game.Settings<LeagueSetting>().m_Leagues.front();
    const ChestSettingId chest(Game.Add<ChestSetting>("chest"));
    const auto addTier = [&](int score) {
        LeagueTier& tier = league.Tiers.emplace_back();
        tier.MinScore = score;
        tier.TierCompleteChest = chest;
        std::ranges::sort(league.Tiers, {}, &LeagueTier::MinScore);
    };
    for (const int score : {10, 50})
        addTier(score);
    auto& leagues = Game.Service<LeaguesService>();
    EXPECT_EQ(leagues.AddTrophies(40).size(), 1u);
    for (const int score : {20, 30})
        addTier(score);
    EXPECT_EQ(leagues.AddTrophies(5).size(), 0u);
    EXPECT_EQ(leagues.AddTrophies(5).size(), 1u);
}

TEST_F(ArenaServiceTest, LeavesNobodyWithLessThanNoTrophies)
{
    auto& leagues = Game.Service<LeaguesService>();
    auto& boards = Game.Service<LeaderboardsService>();
    for (const auto& [trophies, score] : {std::pair(20, 20), {-19, 1}, {-2, 0}, {5, 5}}) {
        leagues.AddTrophies(trophies);
        boards.AddBattle(Board, trophies > 0, trophies);
        EXPECT_EQ(leagues.GetScore(), score);
        EXPECT_EQ(boards.GetBoard(Board).m_PlayerScore, score);
    }
}

TEST(Leaderboards, WaitForTheirFirstPeriod)
{
    TestGame game;
    auto& setting = game.Add<LeaderboardSetting>("board", game.Settings<LeaderboardsSettingCollection>());
    setting.Periods.First = eng::DateTime(2030, 1, 7);
    const LeaderboardSettingId board(setting);
    auto& boards = game.Service<LeaderboardsService>();
    game.Advance(3);
    boards.AddBattle(board, true, 20);
    game.Advance(3);
    EXPECT_EQ(boards.GetBoard(board).m_PlayerScore, 20);
    EXPECT_EQ(boards.GetBoard(board).LastResult.PlayerPlace, 0) << "nobody is paid yet";
}

} // namespace
} // namespace Corvane
