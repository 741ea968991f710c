/*
 * Turns text into the packed form of a tweened value: truth words, up to four numbers, or else a
 * colour.
 */
#include "engine/motion/TweenValue.h"

#include "engine/base/Error.h"

#include <charconv>

namespace eng {

namespace {

Vec4 parseNumbers(std::string_view text)
{
    const char* at = text.data();
    const char* const end = at + text.size();
    Vec4 numbers(0);
    for (int count = 0; at != end; ++count) {
        // A fifth number gets a result that hasn't moved on, which the next test refuses. "1 2"
        // gives (1, 2, 0, 0).
        const auto [after, error]
            = count < 4 ? std::from_chars(at, end, numbers[count]) : std::from_chars_result{at, std::errc()};
        if (error != std::errc() || after == at || (after != end && *after != ' '))
            throw Error(ErrorKind::InvalidData, "\"" + std::string(text) + "\" is no number or vector");
        at = std::find_if(after, end, [](char c) { return c != ' '; });
    }
    return numbers;
}

} // namespace

Vec4 parseTween(std::string_view text)
{
    if (text == "true" || text == "false")
        return Vec4(text == "true" ? 1 : 0, 0, 0, 0);
    // A leading digit, minus or point decides for numbers; the rest, even empty text, goes to the
    // colour.
    if (text.find_first_of("0123456789-.") == 0)
        return parseNumbers(text);
    Colour colour;
    colour.setText(text);
    return {colour.r, colour.g, colour.b, colour.a};
}

} // namespace eng
