/*
 * Plans device notifications for the starts of yearly events in one scheduler group. Plan returns
 * early while the stored version matches and the earliest planned start is still ahead. Otherwise
 * it takes each entry's next start from GetNextStart, replaces the event's notification and stores
 * the version and the new earliest start. Both are stored under the group's id, so one group's
 * plan doesn't hold up another's.
 */
#include "events/eventery/EventReminders.h"

#include "device/BuilderData.h"
#include "engine/data/Preferences.h"
#include "events/eventery/EventSchedulerSettings.h"
#include "events/eventery/EventeryEventSetting.h"
#include "inbox/IDeviceNotificationService.h"

#include <charconv>

namespace Corvane {

namespace {

// Each is followed by the id of the group.
constexpr const char* VersionKey = "EventScheduler_LastVersion";
constexpr const char* DateKey = "EventScheduler_LastNotificationDate"; // ticks as text

/// The next midnight with which that entry begins.
eng::DateTime GetNextStart(
    const EventSchedulerSettings& scheduler, const EventSchedule& entry, eng::DateTime now)
{
    const eng::TimeSpan offset(entry.startDay * eng::TimeSpan::TicksPerDay);
    // The last yearly start is tried first, since an entry may still lie ahead in a block that has
    // begun. With a block from 20 December and startDay 14, on 1 January the entry is due on 3
    // January.
    const eng::DateTime last = scheduler.GetYearlyStart(now);
    // 366 days reach the next yearly start even across a 29 February; GetYearlyStart then goes
    // back to its exact date.
    const eng::DateTime next = scheduler.GetYearlyStart(last + eng::TimeSpan::ofDays(366));
    return last + offset > now ? last + offset : next + offset;
}

} // namespace

void EventReminders::Plan(const EventSchedulerGroup& group, IContext& context) const
{
    if (!group.IsDateBased || !group.ScheduleNotifications)
        return;
    auto& preferences = eng::Preferences::current();
    const auto& time = context.Service<ITimeService>();
    const eng::DateTime now = time.Now();
    const std::string id = group.GetGuid().toText();
    const std::string version = BuilderData::GetInstance().GetFullVersionText();
    const std::string planned = preferences.text(DateKey + id);
    int64_t next = 0; // also where it can't be read
    std::from_chars(planned.data(), planned.data() + planned.size(), next);
    if (now.ticks() <= next && preferences.text(VersionKey + id) == version)
        return;

    auto& reminders = context.Service<IDeviceNotificationService>();
    eng::DateTime earliest = eng::DateTime::max();
    for (const EventSchedulerSettingId& scheduler : group.EventSchedulerIds) {
        if (!scheduler.IsValid())
            continue;
        for (const EventSchedule& entry : scheduler->AllEvents) {
            if (!entry.eventId.IsValid() || entry.eventId->m_NotificationId.IsEmpty())
                continue;
            const eng::DateTime clock = time.GetTime(entry.eventId->TimeType);
            // Measured on the event's own clock. Being a span, it can be added to UTC for the
            // device and to the player's time for the stored date.
            const eng::TimeSpan wait = GetNextStart(*scheduler.GetSettings(), entry, clock) - clock;
            // An event is planned again and again, so its earlier reminder is withdrawn before the
            // new one is made.
            reminders.CancelNotifications(entry.eventId->m_NotificationId);
            reminders.CreateNotification(entry.eventId->m_NotificationId, time.UtcNow() + wait);
            earliest = std::min(earliest, now + wait);
        }
    }
    preferences.set(VersionKey + id, version);
    preferences.set(DateKey + id, std::to_string(earliest.ticks()));
    preferences.save();
}

} // namespace Corvane
