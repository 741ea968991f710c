/*
 * Joins days, hours, minutes and, for short spans, seconds into one text, working on the span
 * without its sign.
 */
#include "core/TimeExtension.h"

namespace Corvane {

namespace {

std::string TwoDigits(int number)
{
    return (number < 10 ? "0" : "") + std::to_string(number);
}

} // namespace

std::string TimeExtension::ToReadableStringShort(eng::TimeSpan span, bool useSeconds, int addSecondsUnder)
{
    span = span.magnitude();
    std::string text = span.days() > 0 ? std::to_string(span.days()) + "d" : "";
    const auto add = [&text](int number, const char* letter) {
        // Only the first unit goes without a leading zero: 1 day and 2 hours give "1d 02h".
        text += text.empty() ? std::to_string(number) + letter : " " + TwoDigits(number) + letter;
    };
    if (span.hours() > 0)
        add(span.hours(), "h");
    if (span.minutes() > 0)
        add(span.minutes(), "m");
    // Unlike the larger units, zero seconds are written: five minutes give "5m 00s" by default.
    if (useSeconds && span.totalSeconds() < addSecondsUnder)
        add(span.seconds(), "s");
    return !text.empty() ? text : useSeconds ? "0s" : "0m";
}

} // namespace Corvane
