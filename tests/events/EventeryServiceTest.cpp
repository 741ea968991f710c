/*
 * Drives the service that starts, prolongs and ends timed events, with a made-up fair whose
 * behaviour writes its callbacks to a global log and counts rounds in its saved data. FairGame
 * adds the fair and its group before the game starts and lets a test change settings or saved runs
 * at that point. After that a test moves the server clock, lets the game advance so that the
 * service looks again, and asks what is running. Some tests work on the user data alone, and the
 * last ones ask the calendar what it shows of such events.
 */
#include "events/eventery/EventeryService.h"
#include "TestGame.h"
#include "engine/data/DescribedJson.h"
#include "events/calendar/EventCalendarService.h"
#include "events/calendar/EventCalendarSettings.h"
#include "events/eventery/BaseEventeryEventBehaviour.h"
#include "events/eventery/EventSchedulerSettings.h"

namespace Corvane {
namespace {

struct FairData {
    DESCRIBED(FairData)
    FIELD(int, Rounds) = 0;
};

std::string Log; // what the behaviours were told

class FairSetting final : public EventeryEventSetting {
    DESCRIBED(FairSetting, EventeryEventSetting)
public:
    FIELD(bool, KeepsData) = false;
    // Defined after FairBehaviour, because make_unique needs that class complete, and it in turn
    // is built on this one.
    std::unique_ptr<BaseEventeryEventBehaviour> CreateEventBehaviour() const override;
};

class FairBehaviour final : public EventBehaviour<FairSetting, FairData> {
    void OnStart(Run run) override { Log += run == Run::New ? "new " : "restored "; }
    void OnEnd() override { Log += "end "; }
    void OnEnded() override { Log += "ended "; }
    bool KeepDataAfterEnd() const override { return Setting().KeepsData; }
    eng::Task<> OnPlayClick() override
    {
        // The round is counted and saved before the delay, so it stands even while the play goes
        // on. The five seconds keep the task pending, which a test uses to let the event's time
        // run out in the middle of it.
        ++Data().Rounds;
        Save();
        co_await eng::delay(5);
    }
};

std::unique_ptr<BaseEventeryEventBehaviour> FairSetting::CreateEventBehaviour() const
{
    return std::make_unique<FairBehaviour>();
}

/// A fair on certain days, and a clock that goes where the test wants it.
struct FairGame : TestGame {
    explicit FairGame(const std::function<void(FairGame&)>& setUp = [](FairGame&) { })
    {
        // The log is global and outlives each game, so what an earlier one wrote has to go before
        // this one starts.
        Log.clear();
        Fair = &Add<FairSetting>("Fair", Settings<EventeryEventSettingCollection>());
        Fair->TimeType = TimeZoneType::Utc;
        Group = &Add<EventeryEventsGroup>("Fairs", Settings<EventeryGroupSettingCollection>());
        Group->Events.emplace_back(*Fair);
        // Comes after the fair and its group exist, so that it can change them, and before Start,
        // so that the service finds the changed settings and saved runs when it first looks.
        setUp(*this);
        Start();
        Advance(3); // services look about only when the start is over
    }
    void OnDay(const std::string& weekday, int days = 1)
    {
        // The duration is given in ticks. Three days from Tuesday, 30 April 2024 last through
        // Thursday and end on 3 May at midnight.
        Fair->TimeCondition = eng::makeFromJson<Condition>(
            eng::Json::parse(R"({"$type": "ConditionTimeDayOfWeek", "m_Day": ")" + weekday
                + R"(", "m_Duration": )" + std::to_string(days * eng::TimeSpan::TicksPerDay) + "}"));
    }
    void OnMondays() { OnDay("Monday"); } // 6 May 2024 is one
    void GoTo(eng::DateTime utc)
    {
        Service<ITimeService>().SetServerTimeUtc(utc);
        Advance(3);
    }
    EventeryService& Events() { return Service<EventeryService>(); }

    // Both point at what Add returned and own nothing.
    FairSetting* Fair;
    EventeryEventsGroup* Group;
};

TEST(Eventery, RunsAnEventForAsLongAsItsTimeLasts)
{
    FairGame game;
    game.OnMondays();
    EXPECT_FALSE(game.Events().IsRunning(*game.Fair));
    game.GoTo({2024, 5, 6});
    ASSERT_TRUE(game.Events().IsRunning(*game.Fair));
    EXPECT_EQ(game.Events().GetBehaviour(*game.Fair)->GetEndTime(), eng::DateTime(2024, 5, 7));
    game.GoTo({2024, 5, 6, 23, 59});
    EXPECT_TRUE(game.Events().IsRunning(*game.Fair));
    game.GoTo({2024, 5, 7});
    EXPECT_FALSE(game.Events().IsRunning(*game.Fair));
    game.GoTo({2024, 5, 13, 8});
    EXPECT_TRUE(game.Events().IsRunning(*game.Fair));
    // OnEnded comes before OnEnd. The second Monday brings a new run, not a restored one, since
    // the first was over.
    EXPECT_EQ(Log, "new ended end new ");
}

TEST(Eventery, TellsWhenAnEventWithTimesOfItsOwnComes)
{
    FairGame game;
    game.OnMondays();
    struct Case {
        const char* Why;
        eng::DateTime Now;
        int Day; // of May
    };
    // A run that is over still counts as the closest for some three days. Monday's ended on 7 May
    // at midnight: on 9 May at 23:00 the answer is still the 6th, on 10 May at 1:00 it is the
    // 13th.
    const Case cases[] = {{"it is on", {2024, 5, 6, 10}, 6}, {"it has just ended", {2024, 5, 7}, 6},
        {"three days ago", {2024, 5, 9, 23}, 6}, {"that is forgotten", {2024, 5, 10, 1}, 13}};
    for (const Case& c : cases) {
        game.GoTo(c.Now);
        const auto& time = game.Service<ITimeService>();
        const eng::DateTime start = game.Events().GetClosestStartTime(*game.Fair).StartTime;
        // The start comes in the player's local time, and taking the offset off gives the UTC date
        // that the table holds.
        EXPECT_EQ(start - time.TimeZoneOffset(), eng::DateTime(2024, 5, c.Day)) << c.Why;
    }
}

TEST(Eventery, HandsOverWhatARunHasDoneInItsLastFrame)
{
    FairGame game;
    EventeryUserData saved;
    EventeryEventUserData& fair = saved.FindOrAdd(*game.Fair);
    // The handle is gone at the end of this statement and nothing was saved, yet the next LoadData
    // must find the 3 and not the 0 that Rounds begins with.
    fair.LoadData<FairData>()->Rounds = 3; // it was paid, say, and nothing is written yet
    EXPECT_EQ(fair.LoadData<FairData>()->Rounds, 3);
}

TEST(Eventery, LeavesTheTimeOfAnEventToItsOwnClock)
{
    struct Case {
        const char* Why;
        TimeZoneType Clock;
        eng::DateTime Utc;
        bool IsRunning;
    };
    // This clock is eight hours behind UTC in May as well, without summer time. Its Monday begins
    // at 8:00 UTC, and 7:00 UTC on Tuesday is 23:00 on Monday there, so the fair still runs.
    const Case cases[] = {
        {"Monday has begun", TimeZoneType::Utc, {2024, 5, 6, 1}, true},
        {"but not in the west", TimeZoneType::Pst, {2024, 5, 6, 1}, false},
        {"there it begins eight hours later", TimeZoneType::Pst, {2024, 5, 6, 8}, true},
        {"and ends as much later", TimeZoneType::Pst, {2024, 5, 7, 7}, true},
    };
    // An event gets its time either from a scheduler or from its own condition, and the same table
    // has to hold for both.
    for (const bool isScheduled : {false, true}) {
        for (const Case& c : cases) {
            SCOPED_TRACE(c.Why);
            FairGame game;
            game.Fair->TimeType = c.Clock;
            if (isScheduled) {
                auto& days = game.Add<EventSchedulerSettings>("Days");
                // The week that begins on 29 April comes round again on 6 May, and the fair takes
                // one day of it, the Monday.
                days.totalDays = 7;
                days.AllEvents.resize(1);
                days.AllEvents[0].eventId = EventeryEventSettingId(*game.Fair);
                days.AllEvents[0].duration = 1;
                auto& group = game.Add<EventSchedulerGroup>(
                    "Weeks", game.Settings<EventSchedulerGroupSettingCollection>());
                group.StartingTime = {2024, 4, 29}; // a Monday
                group.EventSchedulerIds.emplace_back(days);
            } else {
                game.OnMondays();
            }
            game.GoTo(c.Utc);
            EXPECT_EQ(game.Events().IsRunning(*game.Fair), c.IsRunning);
        }
    }
}

/// Live settings may give a running event more days; the game starts on Wednesday, 1 May 2024, at noon.
TEST(Eventery, GoesOnWithARunThatHasGotMoreDays)
{
    struct Case {
        const char* Why;
        eng::DateTime Began, Ends;
        int Days; // from Tuesday on
        int Rounds;
        eng::DateTime EndsNow;
    };
    // The setting's time is Tuesday, 30 April plus `Days`, and the later of its end and the saved
    // end counts. With three days it ends on 3 May: a saved 2 May moves there, a saved 4 May
    // stays. In the third row the saved end has passed, but the run began within the same time and
    // goes on. The last one began a week earlier, so a new run starts with no rounds.
    const Case cases[] = {
        {"as long as before", {2024, 4, 30, 8}, {2024, 5, 2}, 2, 3, {2024, 5, 2}},
        {"one day more", {2024, 4, 30, 8}, {2024, 5, 2}, 3, 3, {2024, 5, 3}},
        {"more, after it would have ended", {2024, 4, 30, 8}, {2024, 5, 1}, 3, 3, {2024, 5, 3}},
        {"a day less: that was promised", {2024, 4, 30, 8}, {2024, 5, 4}, 3, 3, {2024, 5, 4}},
        {"that of last week is over", {2024, 4, 23, 8}, {2024, 4, 25}, 3, 0, {2024, 5, 3}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        FairGame game([&](FairGame& before) {
            before.OnDay("Tuesday", c.Days);
            EventeryEventUserData& run = before.UserData<EventeryUserData>().FindOrAdd(*before.Fair);
            run.Reset(c.Ends, c.Began);
            run.LoadData<FairData>()->Rounds = 3;
        });
        const auto* run = game.Events().GetBehaviour<FairBehaviour>(*game.Fair);
        // Leaves the test if nothing runs, since the lines below go through the pointer.
        ASSERT_TRUE(run);
        EXPECT_EQ(run->GetEndTime(), c.EndsNow);
        EXPECT_EQ(run->Data().Rounds, c.Rounds);
    }
}

TEST(Eventery, LetsThePlayerFinishWhatHePlays)
{
    FairGame game;
    game.OnMondays();
    game.Fair->KeepsData = true;
    // GoTo lets three seconds pass, so the play begins about three seconds before midnight and
    // takes five. After the next GoTo some of it is left, which holds the event open; the Advance
    // after that lets it finish, and the event ends.
    game.GoTo({2024, 5, 6, 23, 59, 54});
    const eng::Task<> play = game.Events().PlayBehaviour(*game.Fair);
    game.GoTo({2024, 5, 7});
    EXPECT_TRUE(game.Events().IsRunning(*game.Fair));
    game.Advance(5);
    EXPECT_FALSE(play.pending());
    EXPECT_FALSE(game.Events().IsRunning(*game.Fair));
    game.GoTo({2024, 5, 13});
    EXPECT_EQ(game.Events().GetBehaviour<FairBehaviour>(*game.Fair)->Data().Rounds, 1); // they were kept
}

TEST(Eventery, BringsNothingBackThatComesOnce)
{
    FairGame game;
    game.OnMondays();
    // Marked before its Monday comes, so the right day alone must not start it.
    game.UserData<EventeryUserData>().AddCompletedEvent(*game.Fair);
    game.GoTo({2024, 5, 6});
    EXPECT_FALSE(game.Events().IsRunning(*game.Fair));
}

TEST(Eventery, AClockThatRanAheadDoesntProlongARun)
{
    EventeryEventUserData run;
    // Reset takes the end first and then the start, so this run lasts one day and lies a year
    // ahead. Mending moves its start to 10 May 2024 and keeps the length, which makes the end 11
    // May. In the second call the start is just one hour ahead, and that is left alone.
    run.Reset({2025, 5, 7}, {2025, 5, 6});
    run.MendTimes({2024, 5, 10});
    EXPECT_EQ(run.GetEndTime(), eng::DateTime(2024, 5, 11)) << "it lasts as long as it should have";
    run.MendTimes({2024, 5, 9, 23});
    EXPECT_EQ(run.GetEndTime(), eng::DateTime(2024, 5, 11)) << "clocks are corrected a little all the time";
}

/// One start of the game after the other, on what was saved.
TEST(Eventery, RemembersItsRunsAndTheirData)
{
    EventeryUserData saved;
    // A random id belongs to no setting, so saving and loading runs has to work without one.
    const EventeryEventSettingId fair(eng::Guid::random());
    saved.FindOrAdd(fair).Reset({2024, 5, 7}, {2024, 5, 6});
    saved.Find(fair)->LoadData<FairData>()->Rounds = 3;
    const eng::Json first = eng::toJson(saved);
    EventeryUserData next;
    eng::fromJson(first, next);
    // Data that nobody has loaded must be written back as it was read, or a save made before the
    // behaviour starts would lose the rounds.
    const eng::Json untouched = eng::toJson(next); // no behaviour has asked for its data
    EXPECT_EQ(untouched.toText(), first.toText());
    const auto data = next.Find(fair)->LoadData<FairData>();
    EXPECT_EQ(data->Rounds, 3);
    data->Rounds = 4;
    EXPECT_EQ(next.Find(fair)->LoadData<FairData>()->Rounds, 4)
        << "the next run begins before they are written";
    EXPECT_EQ(next.Find(fair)->GetEndTime(), eng::DateTime(2024, 5, 7));
}

TEST(Eventery, NamesALockedEventAfterItsPlaceOnlyWhileThatIsClosed)
{
    for (const bool isOpen : {true, false}) {
        FairGame game([&](FairGame& before) {
            // The game starts on a Wednesday, so the fair's time has come, but its own condition
            // keeps it locked in both passes. Just the group's condition differs: while the group
            // is closed the title is the group's, otherwise the event's.
            before.OnDay("Wednesday");
            before.Fair->ActivateCondition = std::make_shared<FalseCondition>();
            before.Fair->m_EventCalendarGroupSettingId = before.Add<EventCalendarGroupSetting>("All");
            before.Fair->m_EventName = LocalizedTermId("EMPIRE_MURKFEN");
            before.Fair->m_EventGroupId = EventeryGroupSettingId(*before.Group);
            before.Group->GroupName = LocalizedTermId("EMPIRE_TITLE");
            if (!isOpen)
                before.Group->UnlockCondition = std::make_shared<FalseCondition>();
        });
        const auto shown = game.Service<EventCalendarService>().GetChallenges().Active;
        ASSERT_EQ(shown.size(), 1u);
        EXPECT_EQ(shown.front().GetTitle(), eng::translate(isOpen ? "EMPIRE_MURKFEN" : "EMPIRE_TITLE"));
    }
}

TEST(Eventery, ShowsOfAnExclusiveGroupOnlyWhatRuns)
{
    FairGame game;
    auto& market = game.Add<FairSetting>("Market", game.Settings<EventeryEventSettingCollection>());
    auto& days = game.Add<EventSchedulerSettings>("Days");
    days.totalDays = 7;
    for (FairSetting* event : {game.Fair, &market}) {
        event->TimeType = TimeZoneType::Utc;
        // Each event gets a calendar group of its own, so a shared one can't be the reason why a
        // single event is shown.
        event->m_EventCalendarGroupSettingId = game.Add<EventCalendarGroupSetting>(event->GetName());
        event->m_EventName = LocalizedTermId(event->GetName());
        EventSchedule& entry = days.AllEvents.emplace_back();
        entry.eventId = EventeryEventSettingId(*event);
        entry.duration = 7;
    }
    auto& group = game.Add<EventSchedulerGroup>("All", game.Settings<EventSchedulerGroupSettingCollection>());
    group.EventSchedulerIds = {days};
    group.MutuallyExclusive = true;
    // Both events fill the same seven days of the scheduler, so the dates alone don't choose
    // between them. Starting the market does, and the fair has to drop out of the calendar.
    game.Events().StartEvent(market, game.Service<ITimeService>().UtcNow() + eng::TimeSpan::ofDays(1));
    const auto shown = game.Service<EventCalendarService>().GetChallenges().Active;
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_EQ(shown.front().Event, EventeryEventSettingId(market));
}

TEST(Eventery, ShowsWhatRunsThoughItIsNotItsTime)
{
    FairGame game;
    auto& market = game.Add<FairSetting>("Market", game.Settings<EventeryEventSettingCollection>());
    market.TimeType = TimeZoneType::Utc;
    market.m_EventCalendarGroupSettingId = game.Add<EventCalendarGroupSetting>("All");
    market.m_EventName = LocalizedTermId("Market");
    const auto& calendar = game.Service<EventCalendarService>();
    // The market has neither a time condition nor a place in a schedule, so the calendar has no
    // reason to list it until it is started by hand.
    EXPECT_TRUE(calendar.GetChallenges().Active.empty());
    game.Events().StartEvent(market, game.Service<ITimeService>().UtcNow() + eng::TimeSpan::ofDays(1));
    const auto shown = calendar.GetChallenges().Active;
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_TRUE(shown.front().IsUnlocked);
}

} // namespace
} // namespace Corvane
