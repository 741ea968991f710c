/*
 * Checks dates and time spans: the calendar, sums at the ends of the range, text written and read
 * back, and the local time zone. Most cases sit at an edge, such as a leap day or the largest
 * span, where arithmetic on ticks would go wrong first.
 */
#include "engine/data/DateTime.h"

#include "engine/base/Error.h"
#include "engine/data/Format.h"

#include <cstdlib>
#include <ctime>
#include <gtest/gtest.h>

namespace {

using namespace eng;

TEST(DateTime, KnowsTheCalendar)
{
    struct Case {
        const char* Why;
        int Year, Month, Day;
        Weekday OnDay;
        int DayOfYear, Week;
    };
    const Case cases[] = {
        {"the first day of all", 1, 1, 1, Weekday::Monday, 1, 1},
        {"a leap day", 2024, 2, 29, Weekday::Thursday, 60, 9},
        {"a year's end in the next year's first week", 2024, 12, 31, Weekday::Tuesday, 366, 1},
        {"a year's start in the old year's last week", 2021, 1, 3, Weekday::Sunday, 3, 53},
        {"the last day of all", 9999, 12, 31, Weekday::Friday, 365, 52},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        // The last second of the day shows that the time of day doesn't push the date into the
        // next one.
        const DateTime date(c.Year, c.Month, c.Day, 23, 59, 59);
        // Packs the date into one number, as 20240229 for the leap day, so one comparison covers
        // all three parts.
        EXPECT_EQ(
            date.year() * 10000 + date.month() * 100 + date.day(), c.Year * 10000 + c.Month * 100 + c.Day);
        EXPECT_EQ(date.weekday(), c.OnDay);
        EXPECT_EQ(date.dayOfYear(), c.DayOfYear);
        EXPECT_EQ(date.isoWeek(), c.Week);
    }
    // A tick is 100 nanoseconds and counting starts with the year 1.
    EXPECT_EQ(DateTime(1970, 1, 1).ticks(), 621'355'968'000'000'000);
    EXPECT_EQ(DateTime(2023, 3, 1) - DateTime(2023, 2, 28), TimeSpan::ofDays(1));
    EXPECT_THROW(DateTime(2023, 2, 29), Error);
    EXPECT_THROW(DateTime(2023, 1, 1, 24), Error);
    EXPECT_THROW(DateTime().setInteger(-1), Error);
}

TEST(DateTime, SumsStopAtTheMarks)
{
    EXPECT_EQ(DateTime::max() + TimeSpan::ofSeconds(1), DateTime::max());
    EXPECT_EQ(DateTime(2024, 1, 1) + TimeSpan::max(), DateTime::max());
    EXPECT_EQ(DateTime(2024, 1, 1) - TimeSpan::max(), DateTime::min());
    // The smallest span has no positive counterpart in 64 bits, so a subtraction can't simply
    // negate it and add.
    EXPECT_EQ(DateTime::min() - TimeSpan::min(), DateTime::max());
    EXPECT_EQ(TimeSpan::max() + TimeSpan(1), TimeSpan::max());
    EXPECT_EQ(TimeSpan::min() - TimeSpan(1), TimeSpan::min());
    EXPECT_EQ(TimeSpan::max() * 2, TimeSpan::max());
    EXPECT_EQ(TimeSpan::ofDays(-1.9).days(), -1); // whole days are cut towards zero
    EXPECT_EQ((TimeSpan() - TimeSpan::ofMinutes(1.5)).toText(), "-00:01:30");
    // One tick is the seventh decimal of a second; the case above has whole seconds and shows no
    // decimals.
    EXPECT_EQ(TimeSpan(TimeSpan::TicksPerDay + 1).toText(), "1.00:00:00.0000001");
    EXPECT_EQ(TimeSpan::min().toText(), "-10675199.02:48:05.4775808");
}

TEST(DateTime, ReadsWhatItsPatternsWrite)
{
    const DateTime date(2024, 2, 9, 15, 4, 5);
    for (const std::string_view pattern : {HttpDate, IsoDate, ShortDate}) {
        const std::string text = format("{0:" + std::string(pattern) + "}", date);
        EXPECT_EQ(parseDate(text, pattern), date) << text;
        // A pattern must match the whole text, so one character too many or too few is refused.
        EXPECT_FALSE(parseDate(text + " ", pattern));
        EXPECT_FALSE(parseDate(text.substr(0, text.size() - 1), pattern));
    }
    EXPECT_EQ(parseDate("Fri, 09 Feb 2024 15:04:05 GMT", HttpDate), date);
    EXPECT_FALSE(parseDate("Sat, 09 Feb 2024 15:04:05 GMT", HttpDate)); // it was a Friday
    EXPECT_FALSE(parseDate("24-02-30 00:00:00", ShortDate));
}

TEST(DateTime, FollowsSummerTime)
{
    // In this notation the sign counts westwards: CET-1 is one hour ahead of UTC, and summer time
    // runs from the last Sunday of March to the last of October. In July 22:30 is therefore 00:30
    // of the next day.
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    EXPECT_EQ(zoneOffset(DateTime(2024, 1, 1)), TimeSpan::ofHours(1));
    EXPECT_EQ(toLocal(DateTime(2024, 7, 1, 22, 30)), DateTime(2024, 7, 2, 0, 30));
    unsetenv("TZ");
    // The C library takes up a changed TZ when tzset is called, so the zone is dropped for
    // whatever runs later in this process.
    tzset();
}

} // namespace
