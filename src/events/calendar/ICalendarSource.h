#pragma once

#include "events/calendar/EventCalendarInfo.h"

#include <vector>

namespace Corvane {

/// For services that have something on at certain times: events, offers, the temple.
class ICalendarSource : public virtual Locatable {
public:
    /// Adds all that runs between these times (the player's), each with its whole time.
    virtual void AddCalendarEvents(
        eng::DateTime from, eng::DateTime to, std::vector<EventCalendarInfo>& events) const
        = 0;
};

} // namespace Corvane
