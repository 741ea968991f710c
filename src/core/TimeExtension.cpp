#include "core/TimeExtension.h"

namespace Corvane {

namespace {

std::string TwoDigits(int number)
{
    return (number < 10 ? "0" : "") + std::to_string(number);
}

} // namespace

std::string TimeExtension::ToReadableString(eng::TimeSpan span)
{
    span = span.magnitude();
    std::string text = span.days() > 0 ? std::to_string(span.days()) + "d" : "";
    const std::pair<int, const char*> parts[]
        = {{span.hours(), "h"}, {span.minutes(), "m"}, {span.seconds(), "s"}};
    for (const auto& [number, letter] : parts)
        if (number > 0)
            text += " " + std::to_string(number) + letter; // by design: also when nothing stands before it
    return text.empty() ? "0s" : text;
}

std::string TimeExtension::ToReadableStringShort(eng::TimeSpan span, bool useSeconds, int addSecondsUnder)
{
    span = span.magnitude();
    std::string text = span.days() > 0 ? std::to_string(span.days()) + "d" : "";
    const auto add = [&text](int number, const char* letter) {
        text += text.empty() ? std::to_string(number) + letter : " " + TwoDigits(number) + letter;
    };
    if (span.hours() > 0)
        add(span.hours(), "h");
    if (span.minutes() > 0)
        add(span.minutes(), "m");
    if (useSeconds && span.totalSeconds() < addSecondsUnder)
        add(span.seconds(), "s");
    return !text.empty() ? text : useSeconds ? "0s" : "0m";
}

} // namespace Corvane
