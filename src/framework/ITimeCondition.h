#pragma once

#include "core/Locatable.h"
#include "engine/data/DateTime.h"
#include "framework/Condition.h"

namespace Corvane {

/// A condition that also knows since when it holds and until when: a day, a week.
class ITimeCondition : public virtual Locatable {
public:
    struct Window {
        eng::DateTime Start, End;

        bool Holds(eng::DateTime time) const { return Start <= time && time < End; }
        /// Live settings may give something more time while it runs. Whether they did: this is the present
        /// window, that of the run began in it and ends sooner.
        bool Prolongs(eng::DateTime start, eng::DateTime end) const { return Holds(start) && end < End; }
    };
    /// The window that holds `now`, or the next one.
    Window GetWindow(eng::DateTime now, const IContext& context) const
    {
        const Window window = GetLatestWindow(now, context);
        return window.End > now ? window : GetLatestWindow(GetNextStart(now, context), context);
    }

protected:
    virtual Window GetLatestWindow(eng::DateTime now, const IContext& context) const = 0; // may be over
    virtual eng::DateTime GetNextStart(eng::DateTime now, const IContext& context) const = 0;
};

/// The condition's window; from today on without end when it has none, or there is no condition.
inline ITimeCondition::Window PeriodOf(const Condition* condition, eng::DateTime now, const IContext& context)
{
    const auto* time = dynamic_cast<const ITimeCondition*>(condition);
    return time ? time->GetWindow(now, context) : ITimeCondition::Window{now.date(), eng::DateTime::max()};
}

/// Of the day that the condition's window tells. Without an end there it's midnight.
inline eng::DateTime EndOfDay(const Condition* condition, eng::DateTime now, const IContext& context)
{
    const eng::DateTime end = PeriodOf(condition, now, context).End;
    return end == eng::DateTime::max() ? now.date() + eng::TimeSpan::ofDays(1) : end;
}

} // namespace Corvane
