/*
 * Reads a date by going through pattern and text together: each piece of the pattern must take its
 * part from the front of the text, and the first that can't ends the attempt. The fields collect
 * in the parser and become a date once both are used up. A text that doesn't fit gives no value,
 * but a quote left open in the pattern throws.
 */
#include "engine/base/Error.h"
#include "engine/data/DatePattern.h"
#include "engine/data/Format.h"

namespace eng {

namespace {

struct DateFields {
    // What the pattern leaves out keeps these values, so "HH:mm" gives a time on the first day of
    // year 1.
    int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
    // Stays -1 when the text names no weekday.
    int weekday = -1;
};

class DateParser {
public:
    explicit DateParser(std::string_view text)
        : m_rest(text)
    {
    }

    bool take(const PatternPart& part)
    {
        if (!part.letter) {
            if (!m_rest.starts_with(part.text))
                return false;
            m_rest.remove_prefix(part.text.size());
            return true;
        }
        const FormatLanguage& english = FormatLanguage::english();
        switch (part.letter) {
        case 'y':
            if (!takeNumber(part.count, fields.year))
                return false;
            // Two digits always mean this century: "99" becomes 2099.
            fields.year += part.count == 2 ? 2000 : 0;
            return true;
        case 'M':
            if (part.count < 3)
                return takeNumber(part.count, fields.month);
            // The index counts from 0 and months from 1. The raised number is never 0, so the
            // result stays true.
            return takeName(part.count == 3 ? english.shortMonths : english.months, fields.month)
                && ++fields.month;
        case 'd':
            if (part.count < 3)
                return takeNumber(part.count, fields.day);
            return takeName(part.count == 3 ? english.shortDays : english.days, fields.weekday);
        case 'H':
            return takeNumber(part.count, fields.hour);
        case 'm':
            return takeNumber(part.count, fields.minute);
        // Only "s" is left, since `parseDate` asks for no other letters.
        default:
            return takeNumber(part.count, fields.second);
        }
    }
    bool isAtEnd() const { return m_rest.empty(); }

    DateFields fields;

private:
    bool takeNumber(int digits, int& number) // a single letter takes one or two digits
    {
        const size_t longest = static_cast<size_t>(digits == 1 ? 2 : digits);
        size_t count = 0;
        number = 0;
        // "H" takes 12 from "123" and leaves the "3" for the next piece.
        for (; count < longest && count < m_rest.size() && m_rest[count] >= '0' && m_rest[count] <= '9';
            ++count)
            number = number * 10 + (m_rest[count] - '0');
        m_rest.remove_prefix(count);
        // "HH" needs both digits, so it refuses "7:30", which "H" accepts.
        return digits == 1 ? count > 0 : count == longest;
    }

    template <class Names> bool takeName(const Names& names, int& index)
    {
        // The first name that fits wins, so a name must not stand before a longer one that begins
        // with it.
        for (size_t i = 0; i < names.size(); ++i) {
            if (m_rest.starts_with(names[i])) {
                m_rest.remove_prefix(names[i].size());
                index = static_cast<int>(i);
                return true;
            }
        }
        return false;
    }

    std::string_view m_rest;
};

} // namespace

std::optional<DateTime> parseDate(std::string_view text, std::string_view pattern)
{
    DateParser parser(text);
    while (!pattern.empty())
        if (!parser.take(takePatternPart(pattern, "yMdHms")))
            return {};
    if (!parser.isAtEnd())
        return {};
    const DateFields& f = parser.fields;
    try {
        const DateTime date(f.year, f.month, f.day, f.hour, f.minute, f.second);
        // The weekday doesn't help to find the date, but it must agree with it.
        if (f.weekday >= 0 && f.weekday != static_cast<int>(date.weekday()))
            return {};
        return date;
    } catch (const Error&) {
        // The constructor checks the ranges; a 30 February throws there and ends as no value here.
        return {};
    }
}

} // namespace eng
