#pragma once

#include "engine/data/DateTime.h"

#include <string>

namespace Corvane {

/// Time spans as players read them where no translated form exists. A negative span reads as the positive
/// one.
struct TimeExtension {
    /// "2h 05m"; seconds only below that many in all.
    static std::string ToReadableStringShort(
        eng::TimeSpan span, bool useSeconds = true, int addSecondsUnder = 600);
};

} // namespace Corvane
