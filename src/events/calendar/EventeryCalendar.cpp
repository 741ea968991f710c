/*
 * Turns live events into calendar entries, from three origins: the schedules of scheduler groups,
 * the time windows of events in event groups, and whatever is running now without an entry. Each
 * finds runs in the player's time and hands them to one common step, which drops what the calendar
 * shouldn't have and fills in texts, lock, way and news. Settings give the plan, while the event
 * service tells what is unlocked, running or completed.
 */
#include "events/calendar/ICalendarSource.h"
#include "events/eventery/BaseEventeryEventBehaviour.h"
#include "events/eventery/EventData.h"
#include "events/eventery/EventSchedulerSettings.h"
#include "framework/RegisterService.h"

#include <set>

namespace Corvane {

namespace {

/// Brings the live events into the calendar.
class EventeryCalendar final : public ICalendarSource, public UsesContext {
public:
    void AddCalendarEvents(
        eng::DateTime from, eng::DateTime to, std::vector<EventCalendarInfo>& events) const override
    {
        // AddUnplanned must be last: it searches the list for what the other two have added, and
        // would bring runs twice if it came before them.
        AddScheduled(from, to, events);
        AddGrouped(from, to, events);
        AddUnplanned(events);
    }

private:
    void AddScheduled(eng::DateTime from, eng::DateTime to, std::vector<EventCalendarInfo>& events) const
    {
        const auto& time = Service<ITimeService>();
        // Keyed by event and start, as one run may be found on several days or in several groups.
        // The first find counts, even if that run is then kept out.
        std::set<std::pair<eng::Guid, eng::DateTime>> known;
        for (const auto& group : Settings<EventSchedulerGroupSettingCollection>().GetAllSettingIds()) {
            const bool isUnlocked = Service<IEventeryService>().IsSchedulerGroupUnlocked(group);
            // Days are asked for by their distance from now: at 10:00 on 12 May, 9 May 00:00 is
            // -82 hours. A disabled group ends the loop before its first day.
            for (eng::DateTime day = from; group->Enabled && day < to; day = day + eng::TimeSpan::ofDays(1))
                for (const ScheduledEvent& event : group->GetEvents(time, day - time.Now()))
                    if (known.emplace(event.EventId.GetGuid(), event.StartTime).second
                        && !IsKeptOut(*group, ToLocal(event, time)))
                        Add(ToLocal(event, time), isUnlocked, events);
        }
    }

    /// By another event of an exclusive group, in whose time it would have begun.
    bool IsKeptOut(const EventSchedulerGroup& group, const ScheduledEvent& run) const
    {
        // Concerns just the run whose time is now; later ones stay in the calendar. As the event
        // itself isn't running, any running one found in the group is another. The run has to be
        // in local time already, since it is compared with the player's clock.
        const eng::DateTime now = Service<ITimeService>().Now();
        const auto& service = Service<IEventeryService>();
        return group.MutuallyExclusive && run.StartTime <= now && now < run.EndTime
            && !service.IsRunning(run.EventId)
            && std::ranges::any_of(
                group.GetAllSchedules(),
                [&](const EventSchedule& other) { return service.IsRunning(other.eventId); });
    }

    void AddGrouped(eng::DateTime from, eng::DateTime to, std::vector<EventCalendarInfo>& events) const
    {
        const auto& time = Service<ITimeService>();
        for (const auto& group : Settings<EventeryGroupSettingCollection>().GetAllSettingIds()) {
            const bool isUnlocked = Service<IEventeryService>().IsGroupUnlocked(group);
            for (const EventeryEventSettingId& event : group->Events) {
                if (!group->Enabled || !event.IsValid() || !event->TimeCondition)
                    continue;
                // From the event's clock to the player's. If the player has 10:00 and the event's
                // clock 08:00, it is +2 hours: a search from 00:00 asks from 22:00 of the day
                // before, and a window that begins at 06:00 is shown at 08:00.
                const eng::TimeSpan offset = time.Now() - time.GetTime(event->TimeType);
                if (event->EndsForGood()) {
                    AddOnlyRun(event, isUnlocked, events);
                    continue;
                }
                for (eng::DateTime moment = from; moment < to;) {
                    const auto window = event->GetNextWindow(moment - offset, Context());
                    const ScheduledEvent run{event, window.Start + offset, window.End + offset};
                    // The second test also keeps the loop from going on forever: a window that
                    // doesn't end after the moment asked for would not move it forward.
                    if (run.StartTime >= to || run.EndTime <= moment)
                        break;
                    if (group->ShowFutureEvents || run.StartTime <= time.Now())
                        Add(run, isUnlocked, events);
                    // Goes on from the end of this run, even if it wasn't added because its group
                    // hides future ones.
                    moment = run.EndTime;
                }
            }
        }
    }

    /// Its time begins when it is open, and then it has but this one.
    void AddOnlyRun(const EventeryEventSettingId& event, bool isGroupUnlocked,
        std::vector<EventCalendarInfo>& events) const
    {
        const eng::DateTime now = Service<ITimeService>().Now();
        // Without a behaviour there is no end date to show, so nothing is added. The start is
        // given as today's midnight, not as the moment it really began.
        if (const auto* running = Service<IEventeryService>().GetBehaviour(event))
            Add({event, now.date(), running->GetEndDateLocal()}, isGroupUnlocked, events);
    }

    /// What runs though it isn't its time: its days were changed since, or a developer has started it.
    void AddUnplanned(std::vector<EventCalendarInfo>& events) const
    {
        const eng::DateTime now = Service<ITimeService>().Now();
        for (const auto& running : Service<IEventeryService>().GetActiveEvents()) {
            const ScheduledEvent run{running->EventId(), now.date(), running->GetEndDateLocal()};
            // It must be an entry for the present: a later run of the same event doesn't stand for
            // the one that is on.
            const auto isThis = [&](const EventCalendarInfo& event) {
                return event.Event == run.EventId && event.Start <= now && now < event.End;
            };
            // Passed as unlocked, since it is running already.
            if (now < run.EndTime && std::ranges::none_of(events, isThis))
                Add(run, true, events);
        }
    }

    void Add(const ScheduledEvent& run, bool isGroupUnlocked, std::vector<EventCalendarInfo>& events) const
    {
        const EventeryEventSetting& setting = *run.EventId;
        // Left out are disabled events, those without a calendar kind and those the service counts
        // as completed.
        if (!setting.EventEnabled || setting.m_EventCalendarGroupSettingId.IsEmpty()
            || Service<IEventeryService>().IsCompleted(run.EventId))
            return;
        const eng::DateTime now = Service<ITimeService>().Now();
        EventCalendarInfo info;
        info.Type = setting.m_EventCalendarGroupSettingId;
        info.Event = run.EventId;
        info.Name = setting.m_EventName.GetTranslation();
        info.Description = setting.m_CalendarDescription.GetTranslation();
        info.Fact = setting.m_ChallengesDescription.GetTranslation();
        info.Icon = setting.m_EventCalendarIcon;
        info.Banner = setting.m_ChallengesBanner;
        info.Start = run.StartTime;
        info.End = run.EndTime;
        const BaseEventeryEventBehaviour* running = Service<IEventeryService>().GetBehaviour(run.EventId);
        // The behaviour belongs to the event, not to this run. Without the check of the time, next
        // week's run would get the news and the fact of the one that is on now.
        const bool isOn = running && info.Start <= now && now < info.End;
        // A run that is on stays unlocked even if its condition no longer holds, but not if its
        // group is locked.
        info.IsUnlocked = isGroupUnlocked && (isOn || IsOpen(setting, info.IsUpcoming(now)));
        if (!info.IsUnlocked)
            info.Unlock = DescribeLock(setting, isGroupUnlocked);
        // One that is still locked doesn't stand for a place that is open.
        if (setting.m_EventGroupId.IsValid() && (info.IsUnlocked || !isGroupUnlocked))
            info.Place = setting.m_EventGroupId->GroupName.GetTranslation();
        // Done for locked ones too; they still don't open, because EventCalendarInfo::IsOpen asks
        // for the lock first.
        SetWayTo(setting, run.EventId, info);
        // The behaviour's own fact replaces the general one from the settings. Finished news make
        // the run count as expired though its end is still ahead, so the calendar shows it as won.
        if (isOn) {
            const EventNews news = running->GetNews();
            info.Fact = running->GetFact();
            info.HasNotification = news == EventNews::Waiting;
            info.IsNew = news == EventNews::New;
            info.IsCompleted = news == EventNews::Finished;
        }
        events.push_back(std::move(info));
    }

    /// Who can't go to the place at all isn't told when one more of its events opens.
    static std::string DescribeLock(const EventeryEventSetting& setting, bool isGroupUnlocked)
    {
        const EventeryGroupSettingId& group = setting.m_EventGroupId;
        // If the group is locked but has no condition to tell of, the event's own is used; with
        // neither, the text is empty.
        const bool isGroups
            = !isGroupUnlocked && group.IsValid() && group->m_CalendarUnlockCondition.IsValid();
        const auto& condition
            = isGroups ? group->m_CalendarUnlockCondition : setting.m_CalendarUnlockCondition;
        return condition.IsValid() ? condition->Translation() : "";
    }

    /// What only waits for a time is open once that has come.
    bool IsOpen(const EventeryEventSetting& setting, bool isUpcoming) const
    {
        // For a run to come, a condition of time alone isn't a lock, so the calendar shows when it
        // starts instead. Once the start has passed, the condition itself has to hold.
        const Condition* condition = setting.ActivateCondition.get();
        return (isUpcoming && dynamic_cast<const ITimeCondition*>(condition)) || IsTrue(condition, Context());
    }

    static void SetWayTo(
        const EventeryEventSetting& setting, const EventeryEventSettingId& event, EventCalendarInfo& info)
    {
        // The event's own screen goes first, then that of its group, which also gets the group's
        // data. With neither, the scenery stays empty, and a tap leads to the details.
        if (!setting.m_EventScenery.IsEmpty()) {
            info.Scenery = setting.m_EventScenery;
            info.Data = SceneryData(EventData(event));
        } else if (setting.m_EventGroupId.IsValid()) {
            info.Scenery = setting.m_EventGroupId->GroupSceneryId;
            info.Data = SceneryData(EventGroupData(setting.m_EventGroupId), EventData(event));
        }
    }
};

const RegisterService<EventeryCalendar> Registered;

} // namespace

} // namespace Corvane
