/*
 * Plays the whole game through long stretches of simulated time and checks what its events do on
 * the way: a year of daily games and festivals, saved times that lie too far ahead, and an arena
 * season of thirty days. Visitor supplies the player, jumps of the server clock and restarts, and
 * the tests then ask the game's services or look into its user data. A jump needs a short wait
 * after it, since the services notice a new time only when they next look. LetterOf and FestivalOn
 * put a day's events into a form that is easy to compare.
 */
#include "battle/run/MatchData.h"
#include "events/IEventeryService.h"
#include "events/arena/ArenaEventBehaviour.h"
#include "events/arena/ArenaService.h"
#include "events/eventery/BaseEventeryEventBehaviour.h"
#include "events/leagues/LeaderboardsUserData.h"
#include "events/leagues/LeaguesService.h"
#include "events/temple/TempleService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemCategory.h"
#include "play/Player.h"
#include "userdata/time/ITimeService.h"
#include "userdata/time/TimeProviderData.h"

namespace Corvane {
namespace {

/// Somebody who has all events, and lives through them day by day.
struct Visitor : Player {
    Visitor()
        : Player(Phone{.Frame = 0.05})
    {
        WaitForFirstScenery();
        GoTo({2027, 1, 4, 10}); // a Monday
        HasWon(12);
    }
    void GoTo(eng::DateTime utc)
    {
        Service<ITimeService>().SetServerTimeUtc(utc);
        Wait(2.2); // each service looks about once a second
    }
    void Restart()
    {
        CloseGame();
        OpenGame();
        WaitForFirstScenery();
        Wait(4.2); // they take a rest after the start
    }
    void Travel(int hoursAhead) // for as long as it takes until the game believes it
    {
        auto& time = *Context().UserData().Require<TimeProviderData>();
        for (int start = 0; start < 20; ++start)
            time.UpdateTimeZone(eng::TimeSpan::ofHours(hoursAhead));
    }
    void DropChests()
    {
        auto& inventory = Service<IInventoryController>();
        for (const ItemPointer& chest : inventory.GetItems(ItemCategory::Chest))
            inventory.Consume(chest->ItemUID(), chest->GetCount());
    }
    std::string Running() const // by their names
    {
        std::string names;
        // The names are run together with a semicolon behind each. Callers search the text for a
        // name, but the check after a restart compares it whole, so there the order of the events
        // counts too.
        for (const auto& event : Service<IEventeryService>().GetActiveEvents())
            names += event->EventId().ToString() + ";";
        return names;
    }
};

/// One line a month, one letter a day: the game of the day, a capital one while the elite arena is open.
char LetterOf(const std::string& running)
{
    const std::pair<const char*, char> games[]
        = {{"Harvest Wheel", 'w'}, {"Dice Feast", 'd'}, {"Lantern Night", 'l'}, {"Buried Cards", 'c'}};
    // '-' stands for no game yet. The first match replaces it, and a further one finds something
    // else there and sets '!': Dice Feast with Lantern Night gives 'd', then '!'. The year's test
    // rejects both signs.
    char letter = '-';
    for (const auto& [name, sign] : games)
        if (running.find(name) != std::string::npos)
            letter = letter == '-' ? sign : '!'; // never two of them
    // toupper leaves '-' and '!' as they are, so a missing or doubled game still shows at a
    // weekend.
    return running.find("Elite Arena") == std::string::npos ? letter
                                                            : static_cast<char>(std::toupper(letter));
}

/// The festival of that day, or nothing.
std::string FestivalOn(eng::DateTime date)
{
    struct Festival {
        const char* Name;
        int Month, First, Last;
    };
    // Both days of a range belong to it, and a range lies within one month. That is why the Night
    // of Masks, which runs from 27 October to 2 November, has two rows.
    const Festival festivals[] = {{"Blossom Fair", 4, 5, 11}, {"Midsummer", 6, 20, 26},
        {"Night of Masks", 10, 27, 31}, {"Night of Masks", 11, 1, 2}, {"Midwinter", 12, 20, 29}};
    for (const auto& [name, month, first, last] : festivals)
        if (date.month() == month && date.day() >= first && date.day() <= last)
            return name;
    return "";
}

TEST(EventYear, BringsAGameEachDayAndEliteArenasAtWeekends)
{
    Visitor visitor;
    const eng::DateTime first(2027, 1, 4, 10);
    std::string year, blessings;
    // 364 days are 52 full weeks, from Monday, 4 January 2027 to Sunday, 2 January 2028.
    for (int day = 0; day < 364; ++day) {
        const eng::DateTime now = first + eng::TimeSpan::ofDays(day);
        // At ten o'clock UTC it is 19:00 with nine hours ahead and 3:00 with seven behind. The
        // local date stays that of UTC, so the expected calendar needs no shift.
        if (day == 100)
            visitor.Travel(9);
        if (day == 200)
            visitor.Travel(-7);
        visitor.GoTo(now);
        if (day % 40 == 39) {
            const std::string before = visitor.Running();
            visitor.Restart();
            EXPECT_EQ(visitor.Running(), before) << "after a restart on day " << day;
        }
        // The checks below still expect the events of `now`, so the step back has to be ignored.
        // The next day's GoTo sets the clock right again.
        if (day % 50 == 49)
            visitor.GoTo(now - eng::TimeSpan::ofDays(20)); // a clock that lies changes nothing
        if (now.day() == 1)
            year += "\n";
        const std::string running = visitor.Running();
        year += LetterOf(running);
        const bool isWeekend = now.weekday() == eng::Weekday::Friday
            || now.weekday() == eng::Weekday::Saturday || now.weekday() == eng::Weekday::Sunday;
        EXPECT_EQ(running.find("Elite Arena") != std::string::npos, isWeekend) << day;
        EXPECT_NE(running.find("Elements Arena"), std::string::npos) << day;
        for (const char* festival : {"Blossom Fair", "Midsummer", "Night of Masks", "Midwinter"})
            EXPECT_EQ(running.find(festival) != std::string::npos, FestivalOn(now) == festival) << day;
        // Compared with the event's own Now, which need not be the UTC time that the test has set.
        for (const auto& event : visitor.Service<IEventeryService>().GetActiveEvents())
            EXPECT_GT(event->GetEndTime(), event->Now()) << running;
        // One letter a week, the first of the blessing's name, or '-' if that period has none. The
        // blessings change by period, so asking on Mondays is enough.
        if (now.weekday() == eng::Weekday::Monday) {
            const auto& temple = *SettingsManager::Get<TempleCommonSetting>();
            const WeeklyBlessing* blessing = temple.GetWeeklyBlessing(temple.Periods.At(now).Index);
            blessings += blessing ? blessing->BlessingName.GetTranslation().front() : '-';
        }
    }
    EXPECT_EQ(year.find_first_of("-!"), std::string::npos) << year;
    EXPECT_EQ(std::ranges::count(blessings, '-'), 0);
    EXPECT_NE(blessings[0], blessings[1]);
    // A round takes four weeks: if the first four letters read ABCD, the next four must too.
    EXPECT_EQ(blessings.substr(0, 4), blessings.substr(4, 4)) << "they come in turn";
    if (HasFailure())
        ADD_FAILURE() << year;
}

TEST(EventYear, AClockThatRanAheadDelaysNothing)
{
    Visitor visitor;
    visitor.ComeTo("ActUnlocked");
    visitor.Tap("Later");
    visitor.ComeTo("Hub");
    visitor.HasWon(14);
    visitor.Wait(2.2);
    const DependencyLocator& saved = visitor.Context().UserData();
    auto& arena = *saved.Require<ArenaUserData>();
    auto& leagues = *saved.Require<LeaguesUserData>();
    auto& boards = saved.Require<LeaderboardsUserData>()->LeaderboardUserDataList;
    auto& temple = *saved.Require<TempleData>();
    // These point straight into the user data that the services work on, so the test can both
    // spoil the times and see them mended. They stay valid only while the first board stays where
    // it is.
    eng::DateTime* const times[]
        = {&arena.m_DailyEndTime, &leagues.LeagueEndTime, &boards.front().m_LeaderboardEndTime,
            &temple.m_AutomaticRefreshEndTime, &temple.m_WeeklyRotationEndTime};
    std::vector<eng::DateTime> right;
    for (eng::DateTime* time : times) {
        // The right time is kept before 400 days are added, as if it had been saved while the
        // clock ran ahead. The services must then bring back exactly this value, not just some
        // nearer one.
        right.push_back(*time);
        *time = *time + eng::TimeSpan::ofDays(400);
    }
    visitor.Wait(2.2);
    for (size_t i = 0; i < right.size(); ++i)
        EXPECT_EQ(*times[i], right[i]) << i;

    visitor.Service<IInventoryController>().Consume({SettingsManager::Get<ArenaSettings>()->Ticket});
    const eng::DateTime now = visitor.Service<ITimeService>().UtcNow();
    arena.m_LastGeneratedTicketTime = now + eng::TimeSpan::ofDays(400);
    visitor.Wait(2.2);
    // `now` was read before the wait of 2.2 seconds, so a time that was set anew during the wait
    // lies within three seconds of it.
    EXPECT_LT(arena.m_LastGeneratedTicketTime, now + eng::TimeSpan::ofSeconds(3));
}

/// Fights with all tickets of a day, and wins up to that rank.
int SeasonOf(int strongest, int battlesADay)
{
    // Gives back a number for the league reached in one season, or -1 if the arena is closed on
    // some day. The player is a new one for each call, so seasons don't affect each other.
    Visitor player;
    const auto gems = [&] {
        return player.Service<IInventoryController>().GetItemsCountByID(
            Named<ItemSettingsID>("Items/Currencies/Gems"));
    };
    player.GoTo({2027, 1, 6, 1}); // a season begins
    auto& leagues = player.Service<LeaguesService>();
    const eng::DateTime end = leagues.GetSeasonEnd();
    EXPECT_EQ(end, eng::DateTime(2027, 2, 5));
    // The thirtieth pass is at noon on 4 February, still half a day before the season ends.
    for (int day = 0; day < 30; ++day) {
        player.GoTo(eng::DateTime(2027, 1, 6, 12) + eng::TimeSpan::ofDays(day));
        auto* arena = player.Service<IEventeryService>().GetBehaviour<ArenaEventBehaviour>(
            Named<EventeryEventSettingId>("Eventery/Events/Elements Arena"));
        if (!arena) {
            ADD_FAILURE() << "the arena is closed on day " << day;
            return -1;
        }
        for (int battle = 0; battle < battlesADay; ++battle) {
            MatchData match;
            match.Host = arena;
            match.LocationId = Named<CastleSettingId>("Gameplay/Castles/Castles/Arena");
            arena->Prepare(match);
            match.WaveCount = 10;
            match.Wave = 5;
            // The rank is asked for anew before each battle, as the one before may have changed
            // it. With `strongest` at 3 the player wins at ranks up to 3 and loses above, so he
            // settles about there.
            match.Win = player.Service<LeaguesService>().GetPlace().Rank <= strongest;
            arena->Finish(match);
        }
        for (size_t reward = 0; reward < SettingsManager::Get<ArenaSettings>()->WinCountRewards.size();
            ++reward)
            player.Service<ArenaService>().ClaimBigReward(reward); // else the day's end pays them
        if (day % 10 == 9)
            player.Restart();
    }
    const LeagueSetting::Place place = player.Service<LeaguesService>().GetPlace();
    // Taking TierIndex off the rank gives one number for a whole league: rank 7 at index 2 and
    // rank 6 at index 1 both give 5.
    const int league = place.Rank - place.TierIndex, before = static_cast<int>(gems());
    int prize = 0;
    for (const InventoryItemCreateData& item : place.Tier->SeasonalRewards)
        prize
            += item.Sid == Named<ItemSettingsID>("Items/Currencies/Gems") ? static_cast<int>(item.Count) : 0;
    // Stops just short of the end, so that gems from elsewhere are counted apart from the season's
    // prize. With 100 gems before and 130 now, `boards` is 30, and a prize of 50 must make it 180.
    // The wait in GoTo is over well before the 30 seconds are.
    player.GoTo(end - eng::TimeSpan::ofSeconds(30));
    const int boards = static_cast<int>(gems()) - before; // those of the weeks pay too
    EXPECT_EQ(player.Service<LeaguesService>().GetSeasonEnd(), end);
    player.GoTo(end + eng::TimeSpan::ofSeconds(1));
    EXPECT_EQ(gems(), before + boards + prize) << "the season pays";
    EXPECT_EQ(player.Service<LeaguesService>().Data().LastSeason.Rank, place.Rank);
    player.DropChests(); // the hub would open them, and gems of theirs aren't the season's
    player.Restart();
    player.GoTo(end + eng::TimeSpan::ofHours(2));
    EXPECT_EQ(gems(), before + boards + prize) << "but only once";
    return league;
}

TEST(ArenaSeason, EndsForPlayersOfThreeKindsInThreeLeagues)
{
    // Over thirty days these are 60, 150 and 360 battles, won up to ranks 3, 6 and 11.
    const int careless = SeasonOf(3, 2), steady = SeasonOf(6, 5), keen = SeasonOf(11, 12);
    EXPECT_LT(careless, steady);
    EXPECT_LT(steady, keen);
}

} // namespace
} // namespace Corvane
