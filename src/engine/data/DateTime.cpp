/*
 * Keeps dates and spans as counts of ticks and calculates with those, turning to the calendar only
 * where years, months and days go in or come out. Sums that leave the range stop at its end
 * instead of wrapping round: spans at the limits of 64 bits, dates at their own minimum and
 * maximum. Impossible fields and stored ticks outside the range throw instead.
 */
#include "engine/data/DateTime.h"

#include "engine/base/Error.h"
#include "engine/base/Maths.h"
#include "engine/types/ValueType.h"

#include <chrono>
#include <cstdio>
#include <ctime>

namespace eng {

namespace {

constexpr int64_t UnixStart = 62'135'596'800; // 1970, in seconds since the year 1
// Divides without a rest, 719'162 days, so days can be shifted between the two starts exactly.
constexpr int64_t DaysToUnixStart = UnixStart / 86'400;

int64_t addSaturating(int64_t a, int64_t b)
{
    int64_t sum = 0;
    // A sum overflows only if both have the same sign, so the sign of `b` tells at which end.
    if (__builtin_add_overflow(a, b, &sum))
        return b > 0 ? INT64_MAX : INT64_MIN;
    return sum;
}

DateTime clamped(int64_t ticks)
{
    return DateTime(std::clamp(ticks, DateTime::min().ticks(), DateTime::max().ticks()));
}

} // namespace

TimeSpan TimeSpan::of(double count, int64_t unit)
{
    return TimeSpan(nearest(count * static_cast<double>(unit)));
}

std::string TimeSpan::toText() const
{
    // The smallest 64-bit number has no positive counterpart, so the sign is dropped in unsigned
    // arithmetic.
    const uint64_t ticks = m_ticks < 0 ? -static_cast<uint64_t>(m_ticks) : static_cast<uint64_t>(m_ticks);
    // 90 minutes are 1 hour, and 90 % 60 = 30 minutes are left.
    const auto part
        = [&](int64_t unit, unsigned count) { return static_cast<unsigned>(ticks / unit % count); };
    char clock[24];
    std::snprintf(clock, sizeof clock, "%02u:%02u:%02u", part(TicksPerHour, 24), part(TicksPerMinute, 60),
        part(TicksPerSecond, 60));
    std::string text = m_ticks < 0 ? "-" : "";
    if (ticks >= TicksPerDay)
        text += std::to_string(ticks / TicksPerDay) + ".";
    text += clock;
    // A whole second shows no fraction. Otherwise the leading zeros stay, or a few ticks would
    // read as a large part of a second.
    if (const unsigned rest = part(1, TicksPerSecond); rest > 0) {
        std::snprintf(clock, sizeof clock, ".%07u", rest);
        text += clock;
    }
    return text;
}

TimeSpan operator+(TimeSpan a, TimeSpan b)
{
    return TimeSpan(addSaturating(a.ticks(), b.ticks()));
}

TimeSpan operator-(TimeSpan a, TimeSpan b)
{
    int64_t difference = 0;
    // Taking away a negative span can overflow only upwards, a positive one only downwards.
    if (__builtin_sub_overflow(a.ticks(), b.ticks(), &difference))
        return b.ticks() < 0 ? TimeSpan::max() : TimeSpan::min();
    return TimeSpan(difference);
}

TimeSpan operator*(TimeSpan span, double factor)
{
    // Goes through a double, so beyond 2^53 ticks the last digits may be lost.
    return TimeSpan(nearest(static_cast<double>(span.ticks()) * factor));
}

double operator/(TimeSpan a, TimeSpan b)
{
    // Divides as doubles: an empty divisor gives infinity or not-a-number and doesn't throw.
    return static_cast<double>(a.ticks()) / static_cast<double>(b.ticks());
}

const EnumerationNames& enumerationNames(Weekday*)
{
    static const EnumerationNames names{{{"Sunday", 0}, {"Monday", 1}, {"Tuesday", 2}, {"Wednesday", 3},
        {"Thursday", 4}, {"Friday", 5}, {"Saturday", 6}}};
    return names;
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second)
{
    const std::chrono::year_month_day date{std::chrono::year(year),
        std::chrono::month(static_cast<unsigned>(month)), std::chrono::day(static_cast<unsigned>(day))};
    // The library's month and day hold only small numbers, so 257 could come out as 1; the plain
    // numbers are therefore checked too. `ok` then finds days that the month lacks, such as 30
    // February.
    const bool isDate
        = year >= 1 && year <= 9999 && month > 0 && day > 0 && month <= 12 && day <= 31 && date.ok();
    const bool isTime = hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60;
    if (!isDate || !isTime) {
        char text[96];
        std::snprintf(
            text, sizeof text, "no such time: %d-%d-%d %d:%d:%d", year, month, day, hour, minute, second);
        throw Error(ErrorKind::Argument, text);
    }
    // The library counts days from 1970, the ticks from year 1.
    const int64_t days = std::chrono::sys_days(date).time_since_epoch().count() + DaysToUnixStart;
    m_ticks = days * TimeSpan::TicksPerDay + hour * TimeSpan::TicksPerHour + minute * TimeSpan::TicksPerMinute
        + second * TimeSpan::TicksPerSecond;
}

DateTime DateTime::ofUnixSeconds(int64_t seconds)
{
    // The seconds are limited first so that the product fits into 64 bits; the result is then
    // limited to the range of dates.
    constexpr int64_t Largest = INT64_MAX / TimeSpan::TicksPerSecond - UnixStart;
    return clamped((std::clamp(seconds, -UnixStart, Largest) + UnixStart) * TimeSpan::TicksPerSecond);
}

int64_t DateTime::unixSeconds() const
{
    return m_ticks / TimeSpan::TicksPerSecond - UnixStart;
}

DateTime::Calendar DateTime::calendar() const
{
    const std::chrono::days days(m_ticks / TimeSpan::TicksPerDay - DaysToUnixStart);
    const std::chrono::year_month_day date{std::chrono::sys_days(days)};
    return {
        int(date.year()), static_cast<int>(unsigned(date.month())), static_cast<int>(unsigned(date.day()))};
}

int DateTime::dayOfYear() const
{
    // The first of January is 0 days after itself, so one is added to count from 1.
    return (date() - DateTime(year(), 1, 1)).days() + 1;
}

int DateTime::isoWeek() const
{
    // A week belongs to the year of its Thursday.
    const int fromMonday = (static_cast<int>(weekday()) + 6) % 7;
    // Sunday is 0 and so 6 days from Monday: 3 - 6 leads back three days to its Thursday.
    const int64_t thursday = m_ticks / TimeSpan::TicksPerDay + 3 - fromMonday;
    // A Thursday on day 4 gives 3 / 7 + 1 = week 1, one on day 8 gives 7 / 7 + 1 = week 2.
    return (clamped(thursday * TimeSpan::TicksPerDay).dayOfYear() - 1) / 7 + 1;
}

void DateTime::setInteger(int64_t ticks)
{
    // A number that clamping would change is outside the range. It throws before the old value is
    // touched.
    if (clamped(ticks).ticks() != ticks)
        throw Error(ErrorKind::InvalidData, std::to_string(ticks) + " is no date");
    m_ticks = ticks;
}

DateTime operator+(DateTime time, TimeSpan span)
{
    // Limited twice: the sum to 64 bits, then the result to the range of dates.
    return clamped(addSaturating(time.ticks(), span.ticks()));
}

DateTime operator-(DateTime time, TimeSpan span)
{
    return time + -span;
}

TimeSpan operator-(DateTime a, DateTime b)
{
    return TimeSpan(a.ticks() - b.ticks());
}

TimeSpan zoneOffset(DateTime utc)
{
    const time_t seconds = utc.unixSeconds();
    tm local{};
    tzset(); // the player may have travelled since
    // The offset is the one in force at the given time, summer time included, so it can differ
    // between two dates in one zone. If the system can't convert the time, a default span is
    // returned.
    return localtime_r(&seconds, &local) ? TimeSpan(local.tm_gmtoff * TimeSpan::TicksPerSecond) : TimeSpan();
}

} // namespace eng
