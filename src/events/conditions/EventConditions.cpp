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
    Window m_Run; // of the player's time, as it was when the condition was bound
    const ITimeService* m_Time = nullptr;

    void OnGameContexts(IContext& context) override
    {
        const ScheduledEvent event
            = context.Service<IEventeryService>().GetClosestStartTime(m_EventSettingId);
        m_Run = {event.StartTime, event.EndTime + m_ExtraTime};
        m_Time = &context.Service<ITimeService>();
    }
    bool OnIsTrue() const override { return m_Run.Start <= m_Time->Now() && m_Time->Now() < m_Run.End; }
    Window GetLatestWindow(eng::DateTime) const override { return m_Run; }
    eng::DateTime GetNextStart(eng::DateTime) const override { return m_Run.Start; }
};

/// Whether an event runs.
class ConditionEventRunning final : public Condition {
    DESCRIBED(ConditionEventRunning, Condition)
    FIELD(EventeryEventSettingId, m_EventSettingId);
    FIELD(bool, m_IsRunning) = true;
    const IEventeryService* m_Events = nullptr;

    void OnGameContexts(IContext& context) override { m_Events = &context.Service<IEventeryService>(); }
    bool OnIsTrue() const override { return m_Events->IsRunning(m_EventSettingId) == m_IsRunning; }
};

/// Whether an event was completed for good: `ActivateCondition` of those that come once.
class ConditionEventCompleted final : public Condition {
    DESCRIBED(ConditionEventCompleted, Condition)
    FIELD(EventeryEventSettingId, m_EventSettingId);
    FIELD(bool, m_IsCompleted) = false;
    const IEventeryService* m_Events = nullptr;

    void OnGameContexts(IContext& context) override { m_Events = &context.Service<IEventeryService>(); }
    bool OnIsTrue() const override { return m_Events->IsCompleted(m_EventSettingId) == m_IsCompleted; }
};

} // namespace Corvane
