/*
 * Fills texts that have numbered places, such as "{0}" or "{1:HH:mm}". `formatValues` copies the
 * plain text and gives the part after each colon to `FormatValue::toText`, which chooses by the
 * kind of value. Numbers go to `formatWhole` and `formatFloat`; dates and spans go through
 * `byPattern`, which cuts the pattern into parts and has `datePart` or `spanPart` print each one.
 * Faults in the braces throw `InvalidData` errors that quote the whole text.
 */
#include "engine/data/Format.h"

#include "engine/base/Error.h"
#include "engine/data/DatePattern.h"
#include "engine/data/NumberPattern.h"

#include <charconv>

namespace eng {

namespace {

// Fills up but never cuts: 2024 with one digit stays "2024". The zeros go in front of a minus sign
// too, so it suits numbers that aren't negative.
std::string padded(int64_t number, int digits)
{
    std::string text = std::to_string(number);
    if (const size_t size = static_cast<size_t>(digits); text.size() < size)
        text.insert(0, size - text.size(), '0');
    return text;
}

std::string secondParts(int64_t ticks, int digits)
{
    if (digits > 7)
        throw Error(ErrorKind::InvalidData, "more digits than a second's parts have");
    // Filled to 7 digits before the cut, as a second has 10,000,000 ticks: 500,000 ticks are
    // "0500000", and two digits of it are "05". The rest is dropped, not rounded.
    return padded(ticks % TimeSpan::TicksPerSecond, 7).substr(0, static_cast<size_t>(digits));
}

// Each letter gives what the larger units leave over: 26 hours are 1 day and 2 hours, so "hh"
// alone prints "02".
std::string spanPart(TimeSpan span, PatternPart part)
{
    switch (part.letter) {
    case 'd':
        return padded(span.days(), part.count);
    case 'h':
        return padded(span.hours(), part.count);
    case 'm':
        return padded(span.minutes(), part.count);
    case 's':
        return padded(span.seconds(), part.count);
    case 'f':
        return secondParts(span.ticks(), part.count);
    default:
        return std::string(part.text);
    }
}

std::string datePart(DateTime date, PatternPart part, const FormatLanguage& language)
{
    const auto weekday = static_cast<size_t>(date.weekday());
    // Months count from 1, the lists of names from 0.
    const auto month = static_cast<size_t>(date.month() - 1);
    switch (part.letter) {
    case 'y':
        // One or two letters give the year within its century: 2005 is "5" or "05".
        return padded(part.count > 2 ? date.year() : date.year() % 100, part.count);
    case 'M':
        if (part.count > 2)
            return part.count == 3 ? language.shortMonths[month] : language.months[month];
        return padded(date.month(), part.count);
    case 'd':
        if (part.count > 2)
            return part.count == 3 ? language.shortDays[weekday] : language.days[weekday];
        return padded(date.day(), part.count);
    case 'H':
        return padded(date.hour(), part.count);
    case 'h':
        // Maps 0 to 12, 12 to 12 and 13 to 1: (13 + 11) % 12 + 1 = 1.
        return padded((date.hour() + 11) % 12 + 1, part.count);
    case 'm':
        return padded(date.minute(), part.count);
    case 's':
        return padded(date.second(), part.count);
    case 'f':
        return secondParts(date.ticks(), part.count);
    case 't':
        // One letter gives "A" or "P"; the language has no say here.
        return std::string(date.hour() < 12 ? "AM" : "PM").substr(0, static_cast<size_t>(part.count));
    default:
        return std::string(part.text);
    }
}

template <class Print>
std::string byPattern(std::string_view pattern, std::string_view letters, Print&& print)
{
    std::string text;
    while (!pattern.empty())
        text += print(takePatternPart(pattern, letters));
    return text;
}

[[noreturn]] void failFormat(std::string_view pattern, const std::string& reason)
{
    throw Error(ErrorKind::InvalidData, "format \"" + std::string(pattern) + "\": " + reason);
}

} // namespace

const FormatLanguage& FormatLanguage::english()
{
    // Made on the first call and shared by all later ones, so the reference stays valid.
    static const FormatLanguage language;
    return language;
}

std::string FormatValue::toText(std::string_view pattern, const FormatLanguage& language) const
{
    switch (m_kind) {
    case Kind::Whole:
        return formatWhole(m_whole, pattern, language);
    case Kind::Float:
        return formatFloat(m_float, pattern, language);
    case Kind::Double:
        return formatFloat(m_double, pattern, language);
    case Kind::Text:
        // Text ignores its pattern and is returned unchanged below.
        break;
    case Kind::Date:
        // The short names are replaced by full patterns before the pattern is cut into letters.
        if (pattern.empty())
            pattern = "MM/dd/yyyy HH:mm:ss";
        else if (pattern == "O")
            pattern = "yyyy-MM-ddTHH:mm:ss.fffffff'Z'"; // UTC
        return byPattern(
            pattern, "yMdHhmsft", [&](PatternPart part) { return datePart(m_date, part, language); });
    case Kind::Span:
        if (pattern.empty() || pattern == "c")
            return m_span.toText();
        // Prints the size without the sign: minus 90 minutes with "hh:mm" gives "01:30". The form
        // without a pattern keeps the sign.
        return byPattern(
            pattern, "dhmsf", [&](PatternPart part) { return spanPart(m_span.magnitude(), part); });
    }
    return std::string(m_text);
}

std::string formatValues(
    const FormatLanguage& language, std::string_view pattern, std::span<const FormatValue> values)
{
    std::string text;
    size_t next = 0;
    while (next < pattern.size()) {
        // Without another brace this is the end of the text, so the remainder is copied and the
        // loop ends.
        const size_t brace = std::min(pattern.find_first_of("{}", next), pattern.size());
        text += pattern.substr(next, brace - next);
        if (brace == pattern.size())
            break;
        // A doubled brace stands for a single one. This comes before the search for a partner, so
        // a "}" that gets past it stands alone.
        if (pattern.substr(brace + 1).starts_with(pattern[brace])) {
            text += pattern[brace];
            next = brace + 2;
            continue;
        }
        // The first "}" ends the place, so a value's pattern can't contain one.
        const size_t end = pattern.find('}', brace);
        if (pattern[brace] == '}' || end == std::string_view::npos)
            failFormat(pattern, "a brace without its partner");
        size_t index = 0;
        const char* stop = pattern.data() + end;
        const auto [rest, error] = std::from_chars(pattern.data() + brace + 1, stop, index);
        // Refuses "{}", "{x}", "{-1}", "{0x}" and an index too large for `size_t`; after the
        // digits only a colon or the closing brace may follow.
        if (error != std::errc() || (rest != stop && *rest != ':'))
            failFormat(pattern, "no number in the braces");
        if (index >= values.size())
            failFormat(pattern, "there is no value " + std::to_string(index));
        // "{0}" and "{0:}" both pass an empty pattern, which selects the value's usual form.
        // Values may be used repeatedly, in any order or not at all.
        text += values[index].toText(
            rest == stop ? std::string_view() : std::string_view(rest + 1, stop), language);
        next = end + 1;
    }
    return text;
}

} // namespace eng
