#pragma once

#include "events/IEventeryService.h"
#include "framework/Condition.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

class ITimeService;

/// One event of a scheduler.
struct EventSchedule {
    DESCRIBED(EventSchedule)
    FIELD(EventeryEventSettingId, eventId);
    FIELD(int, startDay) = 0; // the scheduler's first day is 0
    FIELD(int, duration) = 0; // days
};

/// A block of days, and what runs on them.
class EventSchedulerSettings final : public SettingObject {
    DESCRIBED(EventSchedulerSettings, SettingObject)
public:
    FIELD(int, totalDays) = 30;
    FIELD(eng::DateTime, StartDate); // for groups by date: month and day of its first day in each year
    FIELD(std::vector<EventSchedule>, AllEvents);

    /// What runs on that day of the scheduler, which is the date of `now`.
    std::vector<ScheduledEvent> GetEventsAtDay(int day, eng::DateTime now) const;
    /// The last first day up to `now`.
    eng::DateTime GetYearlyStart(eng::DateTime now) const;
};

/// Schedulers that follow each other for ever, or come back at their dates each year. Its days are those of
/// each event's own clock.
class EventSchedulerGroup final : public SettingObject {
    DESCRIBED(EventSchedulerGroup, SettingObject)
public:
    FIELD(bool, Enabled) = true;
    FIELD(std::vector<EventSchedulerSettingId>, EventSchedulerIds); // in their order
    FIELD(std::shared_ptr<Condition>, UnlockCondition); // none: open to all
    FIELD(eng::DateTime, StartingTime); // when the first one began; not for groups by date
    FIELD(bool, IsDateBased) = false;
    FIELD(bool, ScheduleNotifications) = false; // by date only: the device tells of each event's start
    FIELD(bool, MutuallyExclusive) = false; // nothing starts while an event of the group runs

    struct SchedulerDay {
        const EventSchedulerSettings* Scheduler;
        int Day;
    };
    /// None where no scheduler has a day.
    std::optional<SchedulerDay> GetScheduler(eng::DateTime now) const;
    /// What runs now, or so much later, each by the event's own clock.
    std::vector<ScheduledEvent> GetEvents(const ITimeService& time, eng::TimeSpan later = {}) const;
    std::vector<EventSchedule> GetAllSchedules() const; // of all its schedulers

private:
    std::optional<SchedulerDay> GetSchedulerInCycle(eng::DateTime now) const;
    std::optional<SchedulerDay> GetSchedulerByDate(eng::DateTime now) const;
};

/// The same run by the player's clock.
ScheduledEvent ToLocal(const ScheduledEvent& event, const ITimeService& time);

class EventSchedulerCollection final : public SettingsCollection<EventSchedulerSettings> {
    DESCRIBED(EventSchedulerCollection, SettingsCollection<EventSchedulerSettings>)
};

class EventSchedulerGroupSettingCollection final : public SettingsCollection<EventSchedulerGroup> {
    DESCRIBED(EventSchedulerGroupSettingCollection, SettingsCollection<EventSchedulerGroup>)
};

} // namespace Corvane
