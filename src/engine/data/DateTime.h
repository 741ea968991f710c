#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace eng {

/// A length of time in ticks of 100 ns. Sums stop at the smallest and the largest value.
class TimeSpan {
public:
    static constexpr int64_t TicksPerSecond = 10'000'000;
    static constexpr int64_t TicksPerMinute = 60 * TicksPerSecond;
    static constexpr int64_t TicksPerHour = 60 * TicksPerMinute;
    static constexpr int64_t TicksPerDay = 24 * TicksPerHour;

    constexpr TimeSpan() = default;
    constexpr explicit TimeSpan(int64_t ticks)
        : m_ticks(ticks)
    {
    }
    static TimeSpan ofDays(double days) { return of(days, TicksPerDay); }
    static TimeSpan ofHours(double hours) { return of(hours, TicksPerHour); }
    static TimeSpan ofMinutes(double minutes) { return of(minutes, TicksPerMinute); }
    static TimeSpan ofSeconds(double seconds) { return of(seconds, TicksPerSecond); }
    static constexpr TimeSpan min() { return TimeSpan(INT64_MIN); }
    static constexpr TimeSpan max() { return TimeSpan(INT64_MAX); }

    constexpr int64_t ticks() const { return m_ticks; }
    // Its parts, cut towards zero and negative in a negative span.
    int days() const { return static_cast<int>(m_ticks / TicksPerDay); }
    int hours() const { return static_cast<int>(m_ticks / TicksPerHour % 24); }
    int minutes() const { return static_cast<int>(m_ticks / TicksPerMinute % 60); }
    int seconds() const { return static_cast<int>(m_ticks / TicksPerSecond % 60); }
    int milliseconds() const { return static_cast<int>(m_ticks / 10'000 % 1000); }
    // All of it, with fractions.
    double totalDays() const { return static_cast<double>(m_ticks) / TicksPerDay; }
    double totalHours() const { return static_cast<double>(m_ticks) / TicksPerHour; }
    double totalMinutes() const { return static_cast<double>(m_ticks) / TicksPerMinute; }
    double totalSeconds() const { return static_cast<double>(m_ticks) / TicksPerSecond; }
    TimeSpan magnitude() const { return m_ticks < 0 ? -*this : *this; }

    std::string toText() const; // [-][d.]hh:mm:ss[.fffffff]

    TimeSpan operator-() const { return TimeSpan(m_ticks == INT64_MIN ? INT64_MAX : -m_ticks); }
    auto operator<=>(const TimeSpan&) const = default;

    // How data holds it.
    int64_t toInteger() const { return m_ticks; }
    void setInteger(int64_t ticks) { m_ticks = ticks; }

private:
    static TimeSpan of(double count, int64_t unit); // to the nearest tick

    int64_t m_ticks = 0;
};

TimeSpan operator+(TimeSpan a, TimeSpan b);
TimeSpan operator-(TimeSpan a, TimeSpan b);
TimeSpan operator*(TimeSpan span, double factor);
double operator/(TimeSpan a, TimeSpan b);

enum class Weekday { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };
struct EnumerationNames;
const EnumerationNames& enumerationNames(Weekday*);

/// A point in time, in ticks of 100 ns since the start of the year 1; it knows no time zone. `min()` and
/// `max()` serve as marks for "never" and "for ever": sums stop there.
class DateTime {
public:
    constexpr DateTime() = default;
    constexpr explicit DateTime(int64_t ticks)
        : m_ticks(ticks)
    {
    }
    /// Throws for a day or an hour that doesn't exist.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static constexpr DateTime min() { return DateTime(); }
    static constexpr DateTime max() { return DateTime(3'155'378'975'999'999'999); } // the year 9999 ends
    static DateTime ofUnixSeconds(int64_t seconds);

    constexpr int64_t ticks() const { return m_ticks; }
    int year() const { return calendar().year; }
    int month() const { return calendar().month; }
    int day() const { return calendar().day; }
    int hour() const { return timeOfDay().hours(); }
    int minute() const { return timeOfDay().minutes(); }
    int second() const { return timeOfDay().seconds(); }
    DateTime date() const { return DateTime(m_ticks - m_ticks % TimeSpan::TicksPerDay); } // at midnight
    TimeSpan timeOfDay() const { return TimeSpan(m_ticks % TimeSpan::TicksPerDay); }
    Weekday weekday() const { return static_cast<Weekday>((m_ticks / TimeSpan::TicksPerDay + 1) % 7); }
    int dayOfYear() const; // 1 to 366
    int isoWeek() const; // 1 to 53; weeks start on Monday, the first one holds the year's first Thursday
    int64_t unixSeconds() const;

    auto operator<=>(const DateTime&) const = default;

    int64_t toInteger() const { return m_ticks; }
    void setInteger(int64_t ticks);

private:
    struct Calendar {
        int year, month, day;
    };
    Calendar calendar() const;

    int64_t m_ticks = 0;
};

DateTime operator+(DateTime time, TimeSpan span);
DateTime operator-(DateTime time, TimeSpan span);
TimeSpan operator-(DateTime a, DateTime b);

/// How far the device's zone is ahead of UTC at that time, summer time included.
TimeSpan zoneOffset(DateTime utc);
inline DateTime toLocal(DateTime utc)
{
    return utc + zoneOffset(utc);
}
/// The zone UTC-8 without summer time.
inline DateTime toPacificStandard(DateTime utc)
{
    return utc - TimeSpan(8 * TimeSpan::TicksPerHour);
}

inline constexpr std::string_view HttpDate = "ddd, dd MMM yyyy HH:mm:ss 'GMT'";
inline constexpr std::string_view IsoDate = "yyyy-MM-ddTHH:mm:ss'Z'";
inline constexpr std::string_view ShortDate = "yy-MM-dd HH:mm:ss"; // two digits: 2000 to 2099
/// Reads exactly the pattern, with English names; none for anything else. `format` writes the same patterns.
std::optional<DateTime> parseDate(std::string_view text, std::string_view pattern);

} // namespace eng
