#pragma once

#include "engine/data/DateTime.h"
#include "events/EventIds.h"

namespace Corvane {

/// One run of a live event, in the player's local time.
struct ScheduledEvent {
    EventeryEventSettingId EventId;
    eng::DateTime StartTime, EndTime;
};

/// Knows when the live events are.
class IEventeryService : public virtual Locatable {
public:
    /// The run that is on or comes next, or the last one.
    virtual ScheduledEvent GetClosestStartTime(const EventeryEventSettingId& event) const = 0;
    virtual bool IsRunning(const EventeryEventSettingId& event) const = 0;
};

} // namespace Corvane
