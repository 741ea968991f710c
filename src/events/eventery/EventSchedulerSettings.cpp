/*
 * Works out which events run at a moment, from blocks of days that follow each other in a cycle or
 * return at yearly dates. GetEvents asks GetScheduler, once for each clock, for the block and the
 * day in it, and GetEventsAtDay turns that day back into start and end times. Those times are told
 * by the event's own clock until ToLocal shifts them to the player's. The checks report entries
 * that don't fit their block, and missing dates or unlock conditions.
 */
#include "events/eventery/EventSchedulerSettings.h"

#include "events/eventery/EventeryEventSetting.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

eng::DateTime DaysLater(eng::DateTime time, int days)
{
    return time + eng::TimeSpan(days * eng::TimeSpan::TicksPerDay);
}

/// In a year without 29 February the day after.
eng::DateTime SameDayIn(int year, eng::DateTime date)
{
    // 31 December is day 366 in leap years alone.
    const bool isLeapYear = eng::DateTime(year, 12, 31).dayOfYear() == 366;
    if (date.month() == 2 && date.day() == 29 && !isLeapYear)
        return {year, 3, 1};
    return {year, date.month(), date.day()};
}

const CheckedClass<EventSchedulerSettings> Checked([](const EventSchedulerSettings& scheduler) {
    Mistakes mistakes;
    // An entry may end with the block's last day but not after it. With totalDays 30 and startDay
    // 28, duration 2 passes, as 28 + 2 is 30, while duration 3 is reported as days 28 to 30.
    for (const EventSchedule& entry : scheduler.AllEvents)
        if (entry.duration < 1)
            mistakes.push_back("has " + entry.eventId.ToString() + " for " + std::to_string(entry.duration)
                + " days: its duration must be 1 or more");
        else if (entry.startDay < 0 || entry.startDay + entry.duration > scheduler.totalDays)
            mistakes.push_back("has " + entry.eventId.ToString() + " from day "
                + std::to_string(entry.startDay) + " to "
                + std::to_string(entry.startDay + entry.duration - 1) + ", but only days 0 to "
                + std::to_string(scheduler.totalDays - 1)
                + ": look at startDay and duration, or at its totalDays");
    return mistakes;
});

const CheckedClass<EventSchedulerGroup> CheckedGroup([](const EventSchedulerGroup& group) {
    Mistakes mistakes;
    // GetSchedulerByDate passes over a scheduler without a StartDate, so the group would not bring
    // its events.
    for (const EventSchedulerSettingId& id : group.EventSchedulerIds)
        if (group.IsDateBased && id.IsValid() && id->StartDate == eng::DateTime())
            mistakes.push_back("goes by date, but its scheduler has no StartDate: " + id.ToString());
    for (const EventSchedule& event : group.GetAllSchedules())
        if (group.UnlockCondition && event.eventId.IsValid()
            && !event.eventId->m_CalendarUnlockCondition.IsValid())
            mistakes.push_back("opens later, but this event has no m_CalendarUnlockCondition to tell when: "
                + event.eventId.ToString());
    return mistakes;
});

} // namespace

std::vector<ScheduledEvent> EventSchedulerSettings::GetEventsAtDay(int day, eng::DateTime now) const
{
    std::vector<ScheduledEvent> events;
    for (const EventSchedule& entry : AllEvents) {
        // The first day counts towards the duration: startDay 3 with duration 2 covers days 3 and
        // 4.
        if (day < entry.startDay || day >= entry.startDay + entry.duration)
            continue;
        // Counted from today's midnight: on day 4, an entry with startDay 3 began yesterday. Its
        // end is one tick before a midnight, so it doesn't overlap a run that starts on the
        // following day.
        const eng::DateTime start = DaysLater(now.date(), entry.startDay - day);
        events.push_back({entry.eventId, start, DaysLater(start, entry.duration) - eng::TimeSpan(1)});
    }
    return events;
}

eng::DateTime EventSchedulerSettings::GetYearlyStart(eng::DateTime now) const
{
    const eng::DateTime thisYear = SameDayIn(now.year(), StartDate);
    // The year of StartDate plays no part. With a start on 20 December, on 5 January 2025 this
    // year's date is still ahead, so the block began on 20 December 2024.
    return thisYear <= now.date() ? thisYear : SameDayIn(now.year() - 1, StartDate);
}

std::optional<EventSchedulerGroup::SchedulerDay> EventSchedulerGroup::GetScheduler(eng::DateTime now) const
{
    return IsDateBased ? GetSchedulerByDate(now) : GetSchedulerInCycle(now);
}

std::optional<EventSchedulerGroup::SchedulerDay> EventSchedulerGroup::GetSchedulerInCycle(
    eng::DateTime now) const
{
    int cycle = 0;
    for (const EventSchedulerSettingId& id : EventSchedulerIds)
        cycle += id.IsValid() ? id->totalDays : 0;
    int day = (now - StartingTime).days();
    // The cycle is 0 if no valid scheduler has days, and a remainder by 0 is undefined.
    if (cycle > 0)
        day %= cycle;
    for (const EventSchedulerSettingId& id : EventSchedulerIds) {
        if (!id.IsValid())
            continue;
        // Each scheduler that is passed takes its days off. With totalDays 30 and 10, day 75 is
        // day 35 of the cycle, and so day 5 of the second scheduler.
        if (day < id->totalDays)
            return SchedulerDay{id.GetSettings(), day};
        day -= id->totalDays;
    }
    return {};
}

std::optional<EventSchedulerGroup::SchedulerDay> EventSchedulerGroup::GetSchedulerByDate(
    eng::DateTime now) const
{
    for (const EventSchedulerSettingId& id : EventSchedulerIds) {
        if (!id.IsValid() || id->StartDate == eng::DateTime())
            continue;
        // The yearly start isn't later than today, so the day is 0 or more. Where blocks overlap,
        // the first in EventSchedulerIds is taken.
        const int day = (now.date() - id->GetYearlyStart(now)).days();
        if (day < id->totalDays)
            return SchedulerDay{id.GetSettings(), day};
    }
    return {};
}

std::vector<ScheduledEvent> EventSchedulerGroup::GetEvents(
    const ITimeService& time, eng::TimeSpan later) const
{
    std::vector<ScheduledEvent> events;
    // The date can differ from clock to clock, so the day is looked up by each, and an event is
    // kept where the clock is its own. This also keeps it from being listed once per clock.
    for (const TimeZoneType clock : {TimeZoneType::Local, TimeZoneType::Utc, TimeZoneType::Pst}) {
        const eng::DateTime now = time.GetTime(clock) + later;
        const std::optional<SchedulerDay> found = GetScheduler(now);
        if (!found)
            continue;
        for (const ScheduledEvent& event : found->Scheduler->GetEventsAtDay(found->Day, now))
            if (event.EventId.IsValid() && event.EventId->TimeType == clock)
                events.push_back(event);
    }
    return events;
}

std::vector<EventSchedule> EventSchedulerGroup::GetAllSchedules() const
{
    std::vector<EventSchedule> all;
    for (const EventSchedulerSettingId& id : EventSchedulerIds)
        if (id.IsValid())
            all.insert(all.end(), id->AllEvents.begin(), id->AllEvents.end());
    return all;
}

ScheduledEvent ToLocal(const ScheduledEvent& event, const ITimeService& time)
{
    // If the player's clock shows 19:00 and the event's 10:00, the offset is 9 hours, and a start
    // at midnight becomes 09:00. The id must be valid, as its settings are read here.
    const eng::TimeSpan offset = time.Now() - time.GetTime(event.EventId->TimeType);
    return {event.EventId, event.StartTime + offset, event.EndTime + offset};
}

} // namespace Corvane
