#pragma once

#include "core/Deadline.h"
#include "engine/types/Described.h"

namespace Corvane {

/// Equal spans of days, one behind the other: weeks, seasons. Times are UTC, for all players alike.
struct RepeatingPeriod {
    DESCRIBED(RepeatingPeriod)
    FIELD(eng::DateTime, First); // when the first one begins
    FIELD(int, Days) = 7;

    struct Span {
        int Index; // from 0
        eng::DateTime Start, End;
    };
    /// The one that holds that time; before all of them, the first.
    Span At(eng::DateTime utc) const
    {
        const int days = std::max(Days, 1);
        const int index = std::max((utc - First).days(), 0) / days;
        const auto begin = [&](int period) { return First + eng::TimeSpan::ofDays(period * days); };
        return {index, begin(index), begin(index + 1)};
    }
    /// Lets what ends with a period follow the settings as long as it lasts: its length may have changed
    /// since it began, and a clock may have run ahead then. False: it is over.
    bool Follow(Deadline& end, eng::DateTime utc) const
    {
        if (utc >= end)
            return false;
        end = At(utc).End;
        return true;
    }
};

} // namespace Corvane
