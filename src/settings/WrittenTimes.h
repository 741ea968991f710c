#pragma once

#include "engine/data/DateTime.h"

#include <optional>
#include <string_view>

namespace eng {
class JsonConverter;
}

namespace Corvane {

/// Lets settings hold times as people write them: "2026-12-20", "2026-12-20 18:00", "7 days", "1 hour
/// 30 minutes". Whole numbers are ticks, as saves and live data have them.
const eng::JsonConverter& WrittenTimes();

/// "2026-12-20" or "2026-12-20 18:00". None for anything else.
std::optional<eng::DateTime> ReadWrittenDate(std::string_view text);

} // namespace Corvane
