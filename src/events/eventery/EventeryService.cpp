/*
 * Keeps the list of running events and takes each from its start to its end. BeginBetweenRuns
 * lengthens saved runs, restores them and starts what is due; UpdateBetweenRuns updates the
 * running events, removes those that are over and, if there were none, starts new ones. New and
 * restored events alike go through Begin, which makes the behaviour and adds it to m_ActiveEvents.
 * EventeryUserData holds the saved times, with the start in UTC and the end by the event's own
 * clock. GetClosestStartTime works from the settings instead, so it also answers for events that
 * aren't running.
 */
#include "events/eventery/EventeryService.h"

#include "core/ICrashService.h"
#include "events/eventery/BaseEventeryEventBehaviour.h"
#include "events/eventery/EventData.h"
#include "events/eventery/EventSchedulerSettings.h"
#include "framework/RegisterService.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/TimeService.h"

namespace Corvane {

namespace {

const RegisterService<EventeryService> Registered;

constexpr int DaysBack = 3; // that a run which is over is still told of

/// By its TimeCondition. As with events of schedulers, a run that has just ended counts before the next one.
ScheduledEvent FindOwnRun(const EventeryEventSettingId& event, const IContext& context)
{
    const auto& time = context.Service<ITimeService>();
    const eng::DateTime now = time.GetTime(event->TimeType);
    const ITimeCondition::Window next = event->GetNextWindow(now, context);
    const ITimeCondition::Window last = event->GetNextWindow(now - eng::TimeSpan::ofDays(DaysBack), context);
    // Asked from three days back, the condition can give a run that has ended since. On the 10th,
    // with runs from the 5th to the 9th and from the 12th on, next is still ahead and last is
    // over, so the run of the 5th is told. If next has begun or last isn't over, next is taken.
    const ITimeCondition::Window& run = next.Start <= now || last.End > now ? next : last;
    return ToLocal({event, run.Start, run.End}, time);
}

} // namespace

void EventeryService::BeginBetweenRuns()
{
    // The order matters. Begin drops a run that is over, so a longer end must be written first.
    // StartEvents passes over running events, so saved ones must be back before it, or their times
    // would be reset.
    ProlongRuns();
    RestoreEvents();
    StartEvents();
    Changed.tell();
}

void EventeryService::UpdateBetweenRuns()
{
    // A failure in one event mustn't keep the others from their update.
    for (const auto& event : m_ActiveEvents)
        eng::guard(nullptr, [&] { event->Update(); });
    // What follows an event begins with the next look: until then everybody has heard that it is over.
    if (!EndEvents() && !StartEvents())
        return;
    // Reached when an event has ended or begun, so an idle look writes nothing.
    UserData<EventeryUserData>().Save();
    Changed.tell();
}

// --- beginning

/// Live settings may have given an event more days since it began.
void EventeryService::ProlongRuns() const
{
    const auto& time = Service<ITimeService>();
    // The runs that hold now, from TimeConditions and from schedulers, with times by each event's
    // own clock.
    std::vector<ScheduledEvent> present;
    for (const EventeryEventSettingId& event : Settings<EventeryEventSettingCollection>().GetAllSettingIds())
        if (const auto window = GetOwnWindow(event))
            present.push_back({event, window->Start, window->End});
    for (const auto& group : Settings<EventSchedulerGroupSettingCollection>().GetAllSettingIds())
        std::ranges::copy(group->GetEvents(time), std::back_inserter(present));
    for (const auto& [event, start, end] : present) {
        EventeryEventUserData* run = UserData<EventeryUserData>().Find(event);
        if (!run || run->GetEnded() || event->EndsForGood()) // what comes but once sets its own end
            continue;
        // The start is saved in UTC but the end by the event's clock, so the start is shifted
        // before the two are compared with the window. For a clock 8 hours behind UTC, 08:00
        // becomes 00:00.
        const eng::DateTime began = run->GetStartTime() + (time.GetTime(event->TimeType) - time.UtcNow());
        if (ITimeCondition::Window{start, end}.Prolongs(began, run->GetEndTime())) {
            run->SetEndTime(end);
            UserData<EventeryUserData>().Save();
        }
    }
}

void EventeryService::RestoreEvents()
{
    // The ids are copied first, since Begin may remove an entry from the very list that is being
    // read.
    std::vector<EventeryEventSettingId> saved;
    for (const EventeryEventUserData& entry : UserData<EventeryUserData>().GetSavedEvents())
        saved.push_back(entry.GetEventId());
    for (const EventeryEventSettingId& event : saved)
        if (event.IsValid()) // a later version may know it again: its data are carried along
            eng::guard(nullptr, [&] { Begin(event, true); });
}

void EventeryService::Begin(const EventeryEventSettingId& event, bool isRestored)
{
    std::unique_ptr<BaseEventeryEventBehaviour> behaviour = event->CreateEventBehaviour();
    behaviour->Create(Context(), event);
    // A saved run may have ended while the game was closed. It doesn't enter the list, and its
    // data go unless the behaviour keeps them.
    if (behaviour->CheckEnd()) {
        if (!behaviour->KeepDataAfterEnd())
            UserData<EventeryUserData>().Remove(event);
        return;
    }
    using Run = BaseEventeryEventBehaviour::Run;
    // Added before Start, so that GetBehaviour finds the event while it starts; it also stays in
    // the list if Start fails. The reference holds when the list grows, since the list stores
    // pointers to the behaviours.
    BaseEventeryEventBehaviour& started = *m_ActiveEvents.emplace_back(std::move(behaviour));
    eng::guard(nullptr, [&] { started.Start(isRestored ? Run::Restored : Run::New); });
}

bool EventeryService::StartEvent(const EventeryEventSettingId& event, eng::DateTime endTime)
{
    if (!event.IsValid() || !event->EventEnabled || IsRunning(event))
        return false;
    EventeryEventUserData& run = UserData<EventeryUserData>().FindOrAdd(event);
    // The entry may be that of an earlier run. Reset clears its mark of a late clock, so
    // SetByLateClock has to come after it.
    run.Reset(endTime, Service<ITimeService>().UtcNow());
    if (event->EndsForGood() && !Service<TimeService>().HasServerTime())
        run.SetByLateClock(); // others come again
    Begin(event, false);
    // False where Begin found that the run was already over.
    return IsRunning(event);
}

bool EventeryService::CanStart(const EventeryEventSettingId& event) const
{
    // IsValid comes first because the later tests read the event's settings. StartEvent itself
    // doesn't ask for completion or the ActivateCondition, so automatic starts have to pass
    // through here.
    return event.IsValid() && event->EventEnabled && !IsRunning(event) && !IsCompleted(event)
        && IsTrue(event->ActivateCondition.get(), Context());
}

bool EventeryService::StartEvents()
{
    bool hasStarted = false;
    for (const EventeryGroupSettingId& group :
        Settings<EventeryGroupSettingCollection>().GetAllSettingIds()) {
        if (!IsGroupUnlocked(group))
            continue;
        // CanStart goes before GetOwnWindow, which reads the settings and so needs a valid id.
        for (const EventeryEventSettingId& event : group->Events)
            if (const auto window = CanStart(event) ? GetOwnWindow(event) : std::nullopt)
                hasStarted |= StartEvent(event, window->End);
    }
    for (const auto& group : Settings<EventSchedulerGroupSettingCollection>().GetAllSettingIds())
        if (IsSchedulerGroupUnlocked(group))
            hasStarted |= StartEventsOf(*group.GetSettings());
    return hasStarted;
}

/// None: it isn't its time, or a scheduler has its times.
std::optional<ITimeCondition::Window> EventeryService::GetOwnWindow(const EventeryEventSettingId& event) const
{
    if (!event->TimeCondition)
        return {};
    const eng::DateTime now = Service<ITimeService>().GetTime(event->TimeType);
    const ITimeCondition::Window window = event->GetNextWindow(now, Context());
    // GetNextWindow may give a run that is still ahead, and that one must not start yet.
    return window.Holds(now) ? std::optional(window) : std::nullopt;
}

bool EventeryService::StartEventsOf(const EventSchedulerGroup& group)
{
    // Planned ahead of the exclusive check, whose early return would otherwise hold up reminders
    // while an event of the group runs.
    m_Reminders.Plan(group, Context());
    if (group.MutuallyExclusive
        && std::ranges::any_of(
            group.GetAllSchedules(), [this](const EventSchedule& entry) { return IsRunning(entry.eventId); }))
        return false;
    bool hasStarted = false;
    for (const ScheduledEvent& event : group.GetEvents(Service<ITimeService>()))
        if (CanStart(event.EventId))
            hasStarted |= StartEvent(event.EventId, event.EndTime);
    return hasStarted;
}

// --- the end

bool EventeryService::EndEvents()
{
    const size_t before = m_ActiveEvents.size();
    // Backwards, so that an erase doesn't shift the events still to be looked at.
    for (size_t i = before; i-- > 0;) {
        BaseEventeryEventBehaviour& event = *m_ActiveEvents[i];
        // An event that is over stays in the list while it is active, and is tried again at the
        // next update.
        if (!event.CheckEnd() || event.IsActive())
            continue;
        // Has to come before the erase, which destroys the behaviour that gives the id.
        if (!event.KeepDataAfterEnd())
            UserData<EventeryUserData>().Remove(event.EventId());
        m_ActiveEvents.erase(m_ActiveEvents.begin() + static_cast<ptrdiff_t>(i));
    }
    return m_ActiveEvents.size() != before;
}

bool EventeryService::IsCompleted(const EventeryEventSettingId& event) const
{
    return UserData<EventeryUserData>().IsCompleted(event);
}

// --- what runs

BaseEventeryEventBehaviour* EventeryService::GetBehaviour(const EventeryEventSettingId& event) const
{
    const auto found = std::ranges::find_if(
        m_ActiveEvents, [&](const auto& active) { return active->EventId() == event; });
    return found == m_ActiveEvents.end() ? nullptr : found->get();
}

bool EventeryService::IsAnyEventRunning(const EventeryGroupSettingId& group) const
{
    return std::ranges::any_of(
        group->Events, [this](const EventeryEventSettingId& event) { return IsRunning(event); });
}

bool EventeryService::IsGroupUnlocked(const EventeryGroupSettingId& group) const
{
    return group->Enabled && IsTrue(group->UnlockCondition.get(), Context());
}

bool EventeryService::IsSchedulerGroupUnlocked(const EventSchedulerGroupSettingId& group) const
{
    return group->Enabled && IsTrue(group->UnlockCondition.get(), Context());
}

ScheduledEvent EventeryService::GetClosestStartTime(const EventeryEventSettingId& event) const
{
    // An event's own condition is asked afresh. Scheduled events come from a table that is filled
    // once per date of the player's clock, as it takes 368 days of every group, from 3 back to 364
    // ahead.
    if (event.IsValid() && event->TimeCondition)
        return FindOwnRun(event, Context());
    if (m_ClosestStartsDay != Service<ITimeService>().Now().date())
        FindClosestStarts();
    const auto found = m_ClosestStarts.find(event);
    if (found != m_ClosestStarts.end())
        return found->second;
    Service<ICrashService>().LogException(FailureOf("no scheduler names the event " + event.ToString()));
    // A day at the very beginning of time, so the event looks long over and not as if it were
    // still to come.
    return {event, eng::DateTime::min(), eng::DateTime::min() + eng::TimeSpan::ofDays(1)};
}

void EventeryService::FindClosestStarts() const
{
    constexpr int DaysAhead = 365;
    const auto& time = Service<ITimeService>();
    m_ClosestStarts.clear();
    m_ClosestStartsDay = time.Now().date();
    // Days go upwards and try_emplace keeps the first run found, so within a group a run that has
    // just ended or still goes on comes before a later one. A run that began yesterday is met at
    // day -1, and finding it again at day 0 changes nothing.
    for (const auto& group : Settings<EventSchedulerGroupSettingCollection>().GetAllSettingIds())
        for (int day = -DaysBack; day < DaysAhead; ++day)
            for (const ScheduledEvent& event : group->GetEvents(time, eng::TimeSpan::ofDays(day)))
                m_ClosestStarts.try_emplace(event.EventId, ToLocal(event, time));
}

// --- playing

eng::Task<> EventeryService::PlayBehaviour(EventeryEventSettingId event)
{
    // A click on an event that isn't running does nothing.
    if (BaseEventeryEventBehaviour* behaviour = GetBehaviour(event))
        co_await behaviour->PlayClick();
}

// The id is taken by value, since a coroutine may go on after the caller's argument is gone.
eng::Task<> EventeryService::OpenGroupScenery(EventeryGroupSettingId group)
{
    if (!group.IsValid() || group->GroupSceneryId.IsEmpty())
        co_return;
    // Set before the screen is shown, so that it can already be read while the screen opens. A
    // group without a screen leaves the last one as it was.
    m_LastOpenedGroup = group;
    co_await Service<ISceneryService>().Show(group->GroupSceneryId, {EventGroupData(group)}).WaitForShow();
}

} // namespace Corvane
