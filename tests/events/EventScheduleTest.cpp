/*
 * Checks how a group of schedulers turns a date into one scheduler and a day within it, and how a
 * scheduler turns such a day into start and end times. A group either repeats its schedulers end
 * to end from a starting time or, when date based, brings each back at its own date every year.
 */
#include "TestGame.h"
#include "events/eventery/EventSchedulerSettings.h"
#include "settings/CheckedClass.h"

namespace Corvane {
namespace {

struct Case {
    const char* Why;
    eng::DateTime Now;
    // Scheduler is an index into the group's EventSchedulerIds, and Day counts from 0 within it.
    // Where none is expected, Day isn't looked at.
    int Scheduler, Day; // -1: none
};

void Check(const EventSchedulerGroup& group, const std::vector<Case>& cases)
{
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        const auto found = group.GetScheduler(c.Now);
        EXPECT_EQ(found.has_value(), c.Scheduler >= 0);
        if (!found)
            continue;
        EXPECT_EQ(found->Scheduler, group.EventSchedulerIds[static_cast<size_t>(c.Scheduler)].GetSettings());
        EXPECT_EQ(found->Day, c.Day);
    }
}

TEST(EventSchedule, RepeatsItsSchedulersForEver)
{
    TestGame game;
    EventSchedulerGroup group;
    group.StartingTime = {2023, 3, 1};
    for (const int days : {7, 14}) {
        auto& scheduler = game.Add<EventSchedulerSettings>(std::to_string(days));
        scheduler.totalDays = days;
        group.EventSchedulerIds.emplace_back(scheduler);
    }
    // One round takes 7 + 14 = 21 days. 8 March is day 7, so the second scheduler begins; 22 March
    // is day 21, so the round starts over. Half a day too early still rounds to day 0, while 27
    // February is two whole days early and gives -2.
    Check(group,
        {
            {"the first day", {2023, 3, 1, 10}, 0, 0},
            {"the second one follows", {2023, 3, 8}, 1, 0},
            {"then the first again", {2023, 3, 22}, 0, 0},
            {"half a day before it all began", {2023, 2, 28, 12}, 0, 0},
            {"on days before, nothing runs", {2023, 2, 27}, 0, -2},
        });
}

TEST(EventSchedule, NamesWhatNeverComes)
{
    TestGame game;
    auto& scheduler = game.Add<EventSchedulerSettings>("Spring");
    EventSchedulerGroup group;
    group.EventSchedulerIds = {scheduler};
    EXPECT_EQ(MistakesOf(group).size(), 0u);
    // Nothing but this flag changes. The scheduler was given no StartDate, so a date-based group
    // has no day on which to bring it.
    group.IsDateBased = true;
    EXPECT_EQ(MistakesOf(group).size(), 1u);
    EXPECT_FALSE(group.GetScheduler({2024, 1, 1})) << "not at New Year either";
}

TEST(EventSchedule, ComesBackAtItsDateEachYear)
{
    TestGame game;
    EventSchedulerGroup group;
    group.IsDateBased = true;
    const auto add = [&](const char* name, eng::DateTime start, int days) {
        auto& scheduler = game.Add<EventSchedulerSettings>(name);
        scheduler.StartDate = start;
        scheduler.totalDays = days;
        group.EventSchedulerIds.emplace_back(scheduler);
    };
    add("Winter", {2020, 12, 20}, 30);
    add("Leap", {2020, 2, 29}, 1);
    // 5 January is 16 days after 20 December of the year before, so the search must look back
    // across New Year. 2023 has no 29 February, and the start moves to 1 March.
    Check(group,
        {
            {"its first day", {2024, 12, 20}, 0, 0},
            {"it began last year", {2025, 1, 5, 23}, 0, 16},
            {"the day before", {2024, 12, 19, 23}, -1, 0},
            {"a day that not all years have", {2024, 2, 29}, 1, 0},
            {"in others, the day after", {2023, 3, 1}, 1, 0},
        });
}

TEST(EventSchedule, GivesWholeDays)
{
    EventSchedulerSettings scheduler;
    scheduler.AllEvents.resize(1);
    scheduler.AllEvents[0].startDay = 3;
    scheduler.AllEvents[0].duration = 2;
    // Day 4 is the second day of an event that starts on day 3, so it began on 9 June. The hour is
    // dropped, and the end is one tick before 11 June. Day 5 = 3 + 2 is the first day without it.
    const auto events = scheduler.GetEventsAtDay(4, {2024, 6, 10, 15});
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0].StartTime, eng::DateTime(2024, 6, 9));
    EXPECT_EQ(events[0].EndTime, eng::DateTime(2024, 6, 11) - eng::TimeSpan(1));
    EXPECT_TRUE(scheduler.GetEventsAtDay(5, {2024, 6, 11}).empty());
}

} // namespace
} // namespace Corvane
