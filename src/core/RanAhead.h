#pragma once

#include "engine/data/DateTime.h"

namespace Corvane {

/// By how many days a moment that was saved as the present lies in the future: the clock ran ahead then. Who
/// measures from it takes it back by so much, so that nothing is delayed or gained; for what has an end see
/// Deadline. Two days count as none: players change their time zone.
inline eng::TimeSpan RanAhead(eng::DateTime saved, eng::DateTime now)
{
    const eng::TimeSpan ahead = saved.date() - now.date();
    return ahead > eng::TimeSpan::ofDays(2) ? ahead : eng::TimeSpan();
}

/// The same for a span of time: it has all its length from now on. True: it was moved.
inline bool TakeBack(eng::DateTime& start, eng::DateTime& end, eng::DateTime now)
{
    const eng::TimeSpan ahead = RanAhead(start, now);
    if (ahead == eng::TimeSpan())
        return false;
    start = start - ahead;
    if (end != eng::DateTime::max())
        end = end - ahead;
    return true;
}

} // namespace Corvane
