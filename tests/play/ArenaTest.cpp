#include "battle/agents/units/WeaponUnit.h"
#include "battle/run/StagePlayer.h"
#include "cards/CardService.h"
#include "castle/campaign/StageSetting.h"
#include "castle/wall/WallSkinService.h"
#include "cloud/links/DeepLinkActionSetting.h"
#include "events/IEventeryService.h"
#include "events/arena/ArenaEventBehaviour.h"
#include "events/arena/ArenaService.h"
#include "events/leagues/LeaderboardsService.h"
#include "events/leagues/LeaguesService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "quests/profile/IUserProfileService.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

struct ArenaPlayer : StagePlayer {
    ArenaPlayer() // whoever comes, he wins
    {
        Change(Named<CastleSettingId>("Gameplay/Castles/Castles/Arena"))
            .CommonGlobalAttributes.CalculatedAttributes.clear();
        const StageSettingId easy = StageNamed("01 Wheat Fields");
        for (int i = 1; i <= 6; ++i)
            Change(StageNamed("Sand " + std::to_string(i))).SpawnPreset = easy->SpawnPreset;
        HasWon(12);
        Wait(4); // events begin
        ComeTo("ActUnlocked");
        Tap("Later");
        ComeTo("Hub");
        Tap("Events");
        Wait(1);
        Tap("Fight");
        ComeTo("Arena");
    }
    eng::Colour Daylight() const { return Weapon()->object().scene()->ambient; }
    void FightToTheEnd()
    {
        WaitUntil(
            [this] {
                if (IsChoosing())
                    TakeCard();
                return Scenery() == "ArenaWin" || Scenery() == "Lose";
            },
            "the end of the battle", 900);
    }
};

TEST(PlayArena, FightsWithALineUpForTrophies)
{
    ArenaPlayer player;
    const int tickets = player.Service<ArenaService>().GetTicketCount();
    player.Tap("Fight");
    player.ComeTo("ArenaLineUp");
    player.Tap("Keep");
    player.Wait(1);
    player.Tap("New line-up");
    player.WaitUntil(
        [&] { return player.Sees("Thanks"); }, "the end of the video"); // the first costs no gems
    player.Tap("Thanks");
    player.Wait(1.5);
    player.Tap("Start");
    player.ComeTo("Battle");
    EXPECT_EQ(player.Service<ArenaService>().GetTicketCount(), tickets - 1);
    EXPECT_NE(player.Weapon(), nullptr);
    const eng::Colour day = player.Daylight();
    player.Wait(4);
    player.FightToTheEnd();
    EXPECT_NE(player.Daylight(), day);
    const auto& leagues = player.Service<LeaguesService>();
    const eng::DateTime end = leagues.GetSeasonEnd();
    player.Service<ITimeService>().SetServerTimeUtc(end + eng::TimeSpan::ofHours(1));
    player.Wait(3);
    EXPECT_EQ(player.Scenery(), "ArenaWin");
    EXPECT_EQ(leagues.GetScore(), 30);
    EXPECT_EQ(leagues.GetSeasonEnd(), end) << "it waits until the battle's result was seen";
    player.LeaveResult();
    player.ComeTo("Arena");
    player.Wait(3);
    EXPECT_GT(leagues.GetSeasonEnd(), end);
    while (player.Scenery() == "ArenaNews") {
        player.Tap("Continue");
        player.Wait(1);
    }
    player.Tap("Fight");
    player.ComeTo("ArenaLineUp");
    player.Tap("Start");
    player.ComeTo("Battle");
    EXPECT_EQ(player.Daylight(), day) << "not in the evening of the battle before";
}

TEST(PlayArena, LeadsLosersToWeaponsThatItMayDraw)
{
    ArenaPlayer player;
    auto& inventory = player.Service<IInventoryController>();
    const ItemSettingsID coins = SettingsManager::Get<ItemSettingsCollection>()->CoinID;
    inventory.ClaimReward({{Named<ItemSettingsID>("Items/Tokens/Twin Cannon Token"), 1}});
    auto& walls = player.Service<WallSkinService>();
    while (walls.GetWallLevel() < 9) {
        inventory.ClaimReward(walls.GetLevelPrice());
        ASSERT_TRUE(walls.UpgradeWall());
    }
    inventory.ClaimReward({{coins, 1000}});
    auto& cards = player.Service<CardService>();
    while (cards.LevelUp(cards.GetEquipped())) { }
    inventory.Consume({{coins, inventory.GetItemsCountByID(coins)}});
    inventory.ClaimReward({{coins, 60}}); // too little for a higher wall
    for (player.Wait(1); player.Scenery() == "CardUnlocked"; player.Wait(1))
        player.Tap("Go on");
    player.Tap("Fight");
    player.ComeTo("ArenaLineUp");
    player.Tap("Start");
    player.WaitUntil(
        [&] {
            if (player.Scenery() == "CardUnlocked") {
                player.Wait(2);
                player.Tap("Go on");
                player.Wait(1);
            }
            if (player.IsChoosing())
                player.TakeCard();
            return player.Scenery() == "Battle";
        },
        "the fight", 30);
    player.Wait(1);
    player.Tap("Pause");
    player.Wait(1);
    player.Tap("Leave");
    player.FightToTheEnd();
    player.Wait(2);
    EXPECT_TRUE(player.Sees("This helps most now: Twin Cannon"));
    player.Tap("Improve");
    player.ComeTo("Cards");
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayArena, StaysWithTheKindOfBattleThatThePlayerChose)
{
    ArenaPlayer player;
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 9, 12}); // the elite one opens at weekends
    player.Wait(3);
    while (player.Scenery() == "ArenaNews") {
        player.Tap("Continue");
        player.Wait(1);
    }
    player.ComeTo("Arena");
    EXPECT_FALSE(player.Sees("Elite > On"));
    player.Tap("Elite");
    player.Wait(0.5);
    player.Tap("Fight");
    player.FightToTheEnd();
    player.LeaveResult();
    player.ComeTo("Arena");
    EXPECT_TRUE(player.Sees("Elite > On"));
    player.Tap("Back");
    player.ComeTo("Events");
    player.Wait(1);
    player.Tap("Fight");
    player.ComeTo("Arena");
    EXPECT_TRUE(player.Sees("Elite > On"));
}

TEST(PlayArena, TellsWhereAChestComesFromThatOpensOnTheNextDay)
{
    ArenaPlayer player;
    player.Service<ArenaService>().CountBattle(); // its chest isn't taken
    player.Tap("Back"); // the arena's own page would tell it at once
    player.ComeTo("Events");
    auto& time = player.Service<ITimeService>();
    time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(1));
    player.Wait(3);
    player.Tap("Tabs > Home");
    player.ComeTo("ArenaNews");
    EXPECT_TRUE(player.Sees("You had earned them, but not taken them."));
    player.Tap("Continue");
    player.ComeTo("Reward");
}

TEST(PlayArena, OpensWithAllTickets)
{
    Player player;
    player.Wait(4); // the season has begun
    auto& arena = player.Service<ArenaService>();
    EXPECT_EQ(arena.GetTicketCount(), 0);
    player.HasWon(12);
    player.Wait(2.2);
    EXPECT_EQ(arena.GetTicketCount(), arena.GetCurrentCapacity());
}

TEST(PlayArena, ReturnsTheTicketOfABattleThatTheGamesEndBrokeOff)
{
    ArenaPlayer player;
    const int tickets = player.Service<ArenaService>().GetTicketCount();
    player.Tap("Fight");
    player.ComeTo("ArenaLineUp");
    EXPECT_EQ(player.Service<ArenaService>().GetTicketCount(), tickets - 1);
    for (int start = 0; start < 2; ++start) { // once
        player.CloseGame();
        player.OpenGame();
        player.WaitForFirstScenery();
        EXPECT_EQ(player.Service<ArenaService>().GetTicketCount(), tickets);
    }
}

TEST(PlayArena, ListsTheSpoilsOfThePlayersOwnTier)
{
    ArenaPlayer player;
    auto& leagues = player.Service<LeaguesService>();
    leagues.AddTrophies(leagues.Ladder().GetNextPlace(leagues.GetScore()).Tier->MinScore);
    player.Tap("All spoils");
    player.ComeTo("ArenaSpoils");
    EXPECT_TRUE(player.Sees("+29")) << "30 are won in the tier below";
}

TEST(PlayArena, NamesTheTrophiesThatAreFoughtForUntilTheEnd)
{
    ArenaPlayer player;
    auto& leagues = player.Service<LeaguesService>();
    const int next = leagues.Ladder().GetNextPlace(leagues.GetScore()).Tier->MinScore;
    leagues.AddTrophies(next - 1); // the victory leads to where fewer are won
    player.Tap("Fight");
    player.ComeTo("ArenaLineUp");
    player.Tap("Start");
    player.ComeTo("Battle");
    player.WaitUntil(
        [&] {
            if (player.IsChoosing())
                player.TakeCard();
            return leagues.GetScore() > next;
        },
        "the victory", 900);
    player.Wait(0.1);
    EXPECT_EQ(player.Scenery(), "Battle");
    EXPECT_TRUE(player.Sees("+30"));
}

TEST(PlayArena, SellsTicketsToWhoHasNone)
{
    ArenaPlayer player;
    auto& inventory = player.Service<IInventoryController>();
    const ItemSettingsID ticket = SettingsManager::Get<ArenaSettings>()->Ticket.Sid;
    inventory.Consume({{ticket, inventory.GetItemsCountByID(ticket)}});
    player.Tap("Fight");
    player.ComeTo("ArenaTickets");
    player.Tap("Yes");
    player.ComeTo("BuyProduct");
    player.Tap("Pay");
    player.ComeTo("ArenaTickets");
    EXPECT_EQ(inventory.GetItemsCountByID(ticket), 3);
    player.Wait(0.5);
    player.Tap("Close");
    player.ComeTo("Arena");
    player.Wait(0.5);
    player.Tap("Fight");
    player.ComeTo("ArenaLineUp");
}

TEST(PlayArena, ShowsWhoHasRisenSinceTheLastLook)
{
    ArenaPlayer player;
    auto& boards = player.Service<LeaderboardsService>();
    const auto board = Named<LeaderboardSettingId>("Gameplay/Leaderboards/Arena");
    boards.MarkPlacesSeen(board, boards.GetStandings(board));
    boards.AddBattle(board, true, 100000);
    const std::vector<LeagueParticipantData> now = boards.GetStandings(board);
    EXPECT_LT(now[0].Index, 0) << "the player leads";
    EXPECT_GT(now[0].SeenPlace, 1);
    EXPECT_EQ(now[1].SeenPlace, 1) << "who led before";
}

TEST(PlayArena, OpensTheBoardWhereThePlayerStands)
{
    ArenaPlayer player;
    player.WaitFor(player.Service<ISceneryService>()
            .Show(Named<ScenerySettingId>("Sceneries/ArenaBoard"))
            .WaitForShow());
    player.Wait(1);
    const float y = player.PixelOf("Own row > Name").y;
    EXPECT_GT(y, 0);
    EXPECT_LT(y, 1920);
    auto& time = player.Service<ITimeService>();
    time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(7));
    player.ComeTo("Arena"); // its week is over
}

TEST(PlayArena, TellsHowTheSeasonAndTheWeekEnded)
{
    ArenaPlayer player;
    auto* arena = player.Service<IEventeryService>().GetBehaviour<ArenaEventBehaviour>(
        Named<EventeryEventSettingId>("Eventery/Events/Elements Arena"));
    MatchData match;
    match.Host = arena;
    match.LocationId = Named<CastleSettingId>("Gameplay/Castles/Castles/Arena");
    arena->Prepare(match);
    match.Win = true;
    player.Tap("Back");
    player.ComeTo("Events");
    for (int i = 0; i < 5; ++i)
        arena->Finish(match);
    player.Wait(1);
    player.CloseGame(); // before he has heard of it
    player.OpenGame();
    player.WaitForFirstScenery();
    player.Wait(4);
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Arena"));
    const auto hear = [&](const char* news) {
        player.ComeTo("ArenaNews");
        player.Wait(0.5);
        EXPECT_TRUE(player.Sees(news)) << news;
        player.Tap("Continue");
        player.Wait(1);
    };
    hear("You are now in Wood League\u00A0II!");
    player.ComeTo("Arena");
    player.Tap("Back");
    player.ComeTo("Hub");
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 6, 12});
    player.Wait(3);
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Arena"));
    hear("You had earned them, but not taken them."); // on the last day
    hear("Season 1 is over");
    hear("The week is over");
    hear("A new season has begun! You start in Wood League\u00A0III.");
    player.ComeTo("Arena");
}

TEST(PlayArena, TellsWhoWatchesHowTheWeekEnds)
{
    ArenaPlayer player;
    player.Service<LeaderboardsService>().AddBattle(
        Named<LeaderboardSettingId>("Gameplay/Leaderboards/Arena"), true, 30);
    player.Service<ITimeService>().SetServerTimeUtc({2024, 5, 6, 1}); // on Monday
    player.ComeTo("ArenaNews");
    EXPECT_TRUE(player.Sees("The week is over"));
}

TEST(PlayArena, OpensByALinkOnceItIsThere)
{
    StagePlayer player;
    const DeepLinkActionSettingId link = Named<DeepLinkActionSettingId>("General/DeepLinks/Arena");
    player.WaitFor(link->Execute(player.Context()));
    EXPECT_EQ(player.Scenery(), "Hub");
    player.HasWon(9);
    player.WaitFor(link->Execute(player.Context()));
    EXPECT_EQ(player.Scenery(), "Events");
    player.HasWon(12);
    player.WaitFor(link->Execute(player.Context()));
    EXPECT_EQ(player.Scenery(), "Arena");
    player.ComeTo("Arena");
    player.Tap("Back");
    player.ComeTo("Events");
}

} // namespace
} // namespace Corvane
