#pragma once

#include "engine/data/DateTime.h"

namespace Corvane {

/// By how much the player's clock may go back when the time zone changes: from UTC+14 to UTC-12.
inline constexpr eng::TimeSpan Journey(26 * eng::TimeSpan::TicksPerHour);

/// A time at which something ends, as saved games keep it. A clock that ran ahead, at a first start without a
/// net or by a server's wrong date, may have set it far too late. So whoever asks also tells the latest time
/// at which it can end, as seen from now: what would last longer has been set by such a clock.
class Deadline : public eng::DateTime {
public:
    constexpr Deadline() = default;
    constexpr Deadline(eng::DateTime end)
        : DateTime(end)
    {
    }

    bool IsOver(eng::DateTime now, eng::DateTime latest) const { return now >= *this || *this > latest; }
    bool IsDayOver(eng::DateTime now) const // of what ends at midnight
    {
        return IsOver(now, (now + Journey).date() + eng::TimeSpan::ofDays(1));
    }
    /// For what has all its time from now on, if such a clock began it. True: it was so.
    bool Limit(eng::DateTime latest)
    {
        const bool isTooLate = *this > latest;
        if (isTooLate)
            *this = latest;
        return isTooLate;
    }
};

} // namespace Corvane
