#pragma once

namespace Corvane {

class EventSchedulerGroup;
class IContext;

/// Has the device tell players of events that come back each year.
class EventReminders {
public:
    /// Again with each new build, and once the earliest of the planned ones has come. Costs little when there
    /// is nothing to do.
    void Plan(const EventSchedulerGroup& group, IContext& context) const;
};

} // namespace Corvane
