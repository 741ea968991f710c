#pragma once

#include "engine/data/DateTime.h"

namespace Corvane {

/// By how many days a moment that was saved as the present lies in the future: the clock ran ahead then, at a
/// first start without a net or by a server's wrong date. Whoever measures from it takes it back by so much,
/// so that nothing is delayed or gained. Two days count as none: players change their time zone.
inline eng::TimeSpan RanAhead(eng::DateTime saved, eng::DateTime now)
{
    const eng::TimeSpan ahead = saved.date() - now.date();
    return ahead > eng::TimeSpan::ofDays(2) ? ahead : eng::TimeSpan();
}

/// Whether a day has ended that was to end at that moment. One that would last beyond the next midnight has,
/// too: a clock ran ahead when it began.
inline bool IsDayOver(eng::DateTime end, eng::DateTime now)
{
    return now >= end || end > now.date() + eng::TimeSpan::ofDays(1);
}

} // namespace Corvane
