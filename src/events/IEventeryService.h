#pragma once

#include "engine/data/DateTime.h"
#include "engine/objects/Callback.h"
#include "engine/tasks/Task.h"
#include "events/EventIds.h"

#include <memory>
#include <vector>

namespace Corvane {

class BaseEventeryEventBehaviour;

/// One run of a live event.
struct ScheduledEvent {
    EventeryEventSettingId EventId;
    eng::DateTime StartTime, EndTime;
};

/// Knows which live events run. They begin and end about once a second, never during a battle; the first
/// ones once all services have started.
class IEventeryService : public virtual Locatable {
public:
    using Behaviours = std::vector<std::unique_ptr<BaseEventeryEventBehaviour>>;

    virtual const Behaviours& GetActiveEvents() const = 0;
    /// None unless the event runs.
    virtual BaseEventeryEventBehaviour* GetBehaviour(const EventeryEventSettingId& event) const = 0;
    /// The same for who knows its class.
    template <class T> T* GetBehaviour(const EventeryEventSettingId& event) const
    {
        return dynamic_cast<T*>(GetBehaviour(event));
    }
    bool IsRunning(const EventeryEventSettingId& event) const { return GetBehaviour(event) != nullptr; }
    virtual bool IsAnyEventRunning(const EventeryGroupSettingId& group) const = 0;
    virtual bool IsGroupUnlocked(const EventeryGroupSettingId& group) const = 0;
    virtual bool IsSchedulerGroupUnlocked(const EventSchedulerGroupSettingId& group) const = 0;
    /// The run that is on or comes next within a year, or one that ended in the last three days; in the
    /// player's local time. The smallest times for an event that no scheduler names.
    virtual ScheduledEvent GetClosestStartTime(const EventeryEventSettingId& event) const = 0;

    /// What its button does; the task ends with the play. Nothing for an event that doesn't run.
    virtual eng::Task<> PlayBehaviour(EventeryEventSettingId event) = 0;
    virtual bool IsCompleted(const EventeryEventSettingId& event) const = 0; // it came once, and never again

    /// Shows the screen with the group's events.
    virtual eng::Task<> OpenGroupScenery(EventeryGroupSettingId group) = 0;
    virtual EventeryGroupSettingId GetLastOpenedGroup() const = 0; // empty before the first
    virtual void SetLastOpenedGroup(const EventeryGroupSettingId& group) = 0;

    eng::Notice<> Changed; // other events run, or one of them has something new
};

} // namespace Corvane
