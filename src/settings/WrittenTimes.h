#pragma once

namespace eng {
class JsonConverter;
}

namespace Corvane {

/// Lets settings hold times as people write them: "2026-12-20", "2026-12-20 18:00", "7 days", "1 hour
/// 30 minutes". Whole numbers are ticks, as saves and live data have them.
const eng::JsonConverter& WrittenTimes();

} // namespace Corvane
