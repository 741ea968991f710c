/*
 * Conditions that ask the eventery service about one event: whether now lies in its time, whether
 * it runs, whether it is completed. They keep no state of their own, so each answer comes fresh
 * from the services of the context. The one about time also hands its window to those that use
 * ITimeCondition, from the same GetRun() that Holds() uses.
 */
#include "events/IEventeryService.h"
#include "framework/Condition.h"
#include "framework/ITimeCondition.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// Follows an event's time in the calendar: it holds while the event is on, and so much longer.
class ConditionTimeEndOfEvent final : public Condition, public ITimeCondition {
    DESCRIBED(ConditionTimeEndOfEvent, Condition)
    FIELD(EventeryEventSettingId, m_EventSettingId);
    FIELD(eng::TimeSpan, m_ExtraTime);

    bool Holds(const IContext& context) const override
    {
        const Window run = GetRun(context);
        const eng::DateTime now = context.Service<ITimeService>().Now();
        // The start belongs to the window, the end doesn't. An event from 10:00 to 12:00 with 30
        // minutes extra holds at 12:29 and no longer at 12:30.
        return run.Start <= now && now < run.End;
    }
    // The time passed in plays no part: the service picks the run closest to its own present.
    Window GetLatestWindow(eng::DateTime, const IContext& context) const override { return GetRun(context); }
    eng::DateTime GetNextStart(eng::DateTime, const IContext& context) const override
    {
        return GetRun(context).Start;
    }
    /// Of the player's time.
    Window GetRun(const IContext& context) const
    {
        const ScheduledEvent event
            = context.Service<IEventeryService>().GetClosestStartTime(m_EventSettingId);
        return {event.StartTime, event.EndTime + m_ExtraTime};
    }
};

/// Whether an event runs.
class ConditionEventActive final : public Condition {
    DESCRIBED(ConditionEventActive, Condition)
    FIELD(EventeryEventSettingId, m_EventSettingId);
    FIELD(bool, m_Active) = true;

    bool Holds(const IContext& context) const override
    {
        // With m_Active false the condition is turned round and holds while the event does not
        // run.
        return context.Service<IEventeryService>().IsRunning(m_EventSettingId) == m_Active;
    }
};

/// Whether an event that comes once has been.
class ConditionEventCompleted final : public Condition {
    DESCRIBED(ConditionEventCompleted, Condition)
    FIELD(EventeryEventSettingId, m_EventSettingId);
    FIELD(bool, m_Completed) = true;

    bool Holds(const IContext& context) const override
    {
        return context.Service<IEventeryService>().IsCompleted(m_EventSettingId) == m_Completed;
    }
};

} // namespace Corvane
