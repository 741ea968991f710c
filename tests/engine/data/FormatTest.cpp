/*
 * Compares formatted text with the exact strings expected, for numbers, dates and time spans, in
 * the default language and in one with its own signs. Malformed patterns must throw instead of
 * giving partial text.
 */
#include "engine/data/Format.h"

#include "engine/base/Error.h"

#include <gtest/gtest.h>

namespace {

using namespace eng;

TEST(Format, FollowsPatterns)
{
    const DateTime date(2024, 2, 9, 15, 4, 5);
    // There are ten million ticks to a second, so the first number is 90 seconds; with 26 hours
    // that makes 1.02:01:30.
    const TimeSpan span(9'0000'0000 + 26 * TimeSpan::TicksPerHour);
    // Halves round away from zero, and by the decimal digits one would write: 2.675 gives 2.68
    // although its binary value lies slightly below. A result that rounds to zero loses its minus,
    // as -0.04 shows.
    const std::pair<std::string, const char*> cases[] = {
        {format("{1} of {0}, {{{0}}}", 3, "two"), "two of 3, {3}"},
        {format("{0}|{1}|{2}", 0.1f, 1e6, true), "0.1|1000000|True"},
        {format("{0:0.#}|{1:0.#}|{2:0.#}|{3:0.#}", 1.25, 2.0, -0.04, 0.1 + 0.2), "1.3|2|0|0.3"},
        {format("{0:0.}|{1:0.00}|{2:00}:{3:00}", 1234.5, 2.675, 7, 123), "1235|2.68|07:123"},
        {format("{0:N0}|{1:N1}|{2:N0}", 1234567, -1234.55, 999), "1,234,567|-1,234.6|999"},
        {format("{0:F2}|{1:F0}|{2:F1}", 0.995f, 0.5, 9.96), "1.00|1|10.0"},
        {format("{0:X2}|{1:x}|{2:X}|{3:D2}|{4:D3}", 10, 255, -1, 5, -5), "0A|ff|FFFFFFFF|05|-005"},
        {format("{0:P0}|{1:0.#%}|{2:X-2}", 0.5, 0.123, 1), "50%|12.3%|X-2"},
        {format("{0:0,.#}k|{0:0,,.##}M|{0:#,0}", 1234567), "1234.6k|1.23M|1,234,567"},
        {format("{0:#.##}|{1:#.##}|{2:+0.0' m'}", 0, 0.5, 3), "|.5|+3.0 m"},
        {format("{0}|{1:N0}", INT64_MIN, UINT64_MAX), "-9223372036854775808|18,446,744,073,709,551,615"},
        {format("{0:%d}D {0:%h}H {0:%m}M|{0:hh\\:mm}|{0}", span), "1D 2H 1M|02:01|1.02:01:30"},
        {format("{0:dd.MM.yyyy-HH.mm}|{0:ddd d MMM}|{0:h tt}", date), "09.02.2024-15.04|Fri 9 Feb|3 PM"},
        {format("{0:O}", date), "2024-02-09T15:04:05.0000000Z"},
    };
    for (const auto& [got, wanted] : cases)
        EXPECT_EQ(got, wanted);

    FormatLanguage language;
    language.decimalPoint = ",";
    language.groupSeparator = ".";
    // Days count from Sunday as 0, so 5 is Friday, the weekday of the date above.
    language.shortDays[5] = "Fr.";
    EXPECT_EQ(formatIn(language, "{0:N1} {1:ddd} {2}", 1234.5, date, 0.5), "1.234,5 Fr. 0,5");
}

TEST(Format, RefusesWhatDoesNotFit)
{
    // Places count from 0, so with one argument there is no place 1.
    EXPECT_THROW(format("{1}", 1), Error);
    EXPECT_THROW(format("{0", 1), Error);
    EXPECT_THROW(format("0}", 1), Error);
    EXPECT_THROW(format("{}", 1), Error);
    EXPECT_THROW(format("{-1}", 1), Error);
    EXPECT_THROW(format("{0:Q3}", 1), Error);
}

TEST(Format, WritesTheShortestNumberThatReadsBack)
{
    // Floats are judged as floats: 4.99f needs no more digits, although it differs from the double
    // 4.99. The last number isn't a float, and the nearest one is 123456792.
    EXPECT_EQ(
        shortest(4.99f) + "|" + shortest(0.1 + 0.2) + "|" + shortest(1e-7) + "|" + shortest(123456789.f),
        "4.99|0.30000000000000004|1e-07|123456792");
}

} // namespace
