#include "framework/Condition.h"
#include "framework/ConditionCompare.h"
#include "framework/IContext.h"
#include "framework/ITimeCondition.h"
#include "settings/CheckedClass.h"
#include "settings/CheckedNumbers.h"
#include "userdata/time/ITimeService.h"
#include "userdata/time/TimeProviderData.h"

namespace Corvane {

namespace {

/// A divisor of 0 leaves the number as it is.
int Remainder(int number, int divisor)
{
    return divisor == 0 ? number : number % divisor;
}

} // namespace

class TimeWindowCondition : public Condition, public ITimeCondition {
    DESCRIBED(TimeWindowCondition, Condition)
protected:
    FIELD(eng::TimeSpan, m_Duration) = eng::TimeSpan::ofDays(1);

private:
    bool Holds(const IContext& context) const final
    {
        const eng::DateTime now = context.Service<ITimeService>().Now();
        const Window window = GetWindow(now, context);
        return window.Start <= now && now < window.End;
    }
};

/// Always, and a window that begins at the moment of asking.
class ConditionTimeNow final : public TimeWindowCondition {
    DESCRIBED(ConditionTimeNow, TimeWindowCondition)

    Window GetLatestWindow(eng::DateTime now, const IContext&) const override
    {
        return {now, now + m_Duration};
    }
    eng::DateTime GetNextStart(eng::DateTime now, const IContext&) const override { return now; }
};

/// From midnight on.
class ConditionTimeTodayStartOfDay final : public TimeWindowCondition {
    DESCRIBED(ConditionTimeTodayStartOfDay, TimeWindowCondition)

    Window GetLatestWindow(eng::DateTime now, const IContext&) const override
    {
        return {now.date(), now.date() + m_Duration};
    }
    eng::DateTime GetNextStart(eng::DateTime now, const IContext&) const override
    {
        return now.date() + eng::TimeSpan::ofDays(std::max(1., std::ceil(m_Duration.totalDays())));
    }
};

/// From one weekday on.
class ConditionTimeDayOfWeek final : public TimeWindowCondition {
    DESCRIBED(ConditionTimeDayOfWeek, TimeWindowCondition)
    FIELD(eng::Weekday, m_Day) = eng::Weekday::Monday;

    Window GetLatestWindow(eng::DateTime now, const IContext&) const override
    {
        const auto sinceMonday = [](eng::Weekday day) { return (static_cast<int>(day) + 6) % 7; };
        const int days = sinceMonday(m_Day) - sinceMonday(now.weekday()); // weeks begin on Mondays
        const eng::DateTime start = now.date() + eng::TimeSpan::ofDays(days);
        return {start, start + m_Duration};
    }
    eng::DateTime GetNextStart(eng::DateTime now, const IContext& context) const override
    {
        return GetLatestWindow(now, context).Start + eng::TimeSpan::ofDays(7);
    }
};

/// From one weekday on, but only in some weeks.
class CertainWeeksCondition : public TimeWindowCondition {
    DESCRIBED(CertainWeeksCondition, TimeWindowCondition)
protected:
    FIELD(eng::Weekday, m_Day) = eng::Weekday::Monday;

    virtual bool IsIn(eng::DateTime weekStart) const = 0; // a Monday

private:
    static constexpr int MostWeeks = 110; // two years: none qualifies any more

    static eng::DateTime WeekStart(eng::DateTime time)
    {
        return time.date() - eng::TimeSpan::ofDays((static_cast<int>(time.weekday()) + 6) % 7);
    }
    eng::DateTime DayOf(eng::DateTime weekStart) const
    {
        return weekStart + eng::TimeSpan::ofDays((static_cast<int>(m_Day) + 6) % 7);
    }
    /// The first start on the way through the weeks that isn't on the other side of `now`.
    eng::DateTime FindStart(eng::DateTime now, int step) const
    {
        for (int week = 0; week < MostWeeks; ++week) {
            const eng::DateTime start = WeekStart(now) + eng::TimeSpan::ofDays(7 * week * step);
            const eng::DateTime day = DayOf(start);
            if (IsIn(start) && (step > 0 ? day > now : day <= now))
                return day;
        }
        return eng::DateTime::max(); // never: settings that no week fits
    }
    Window GetLatestWindow(eng::DateTime now, const IContext&) const override
    {
        const eng::DateTime start = FindStart(now, -1);
        return {start, start + m_Duration};
    }
    eng::DateTime GetNextStart(eng::DateTime now, const IContext&) const override
    {
        return FindStart(now, 1);
    }

public:
    static Mistakes Check(const CertainWeeksCondition& condition)
    {
        return condition.FindStart({2027, 1, 1}, 1) == eng::DateTime::max()
            ? Mistakes{"never comes: there is no such week"}
            : Mistakes();
    }
};

/// In that week of each month; the first one begins with the month's first Monday.
class ConditionTimeDayOfWeekInMonth final : public CertainWeeksCondition {
    DESCRIBED(ConditionTimeDayOfWeekInMonth, CertainWeeksCondition)
    FIELD(int, m_WeekInMonth) = 1;

    bool IsIn(eng::DateTime weekStart) const override { return (weekStart.day() + 6) / 7 == m_WeekInMonth; }
};

/// In one week of every `m_Divider` weeks of the year.
class ConditionTimeDayOfWeekInYear final : public CertainWeeksCondition {
    DESCRIBED(ConditionTimeDayOfWeekInYear, CertainWeeksCondition)
    FIELD(int, m_Divider) = 1;
    FIELD(int, m_WeekModulo) = 0; // what is left of the week's number

    bool IsIn(eng::DateTime weekStart) const override
    {
        return Remainder(weekStart.isoWeek(), m_Divider) == m_WeekModulo;
    }
};

/// From the same day of each year on.
class ConditionTimeAnnualDate final : public TimeWindowCondition {
    DESCRIBED(ConditionTimeAnnualDate, TimeWindowCondition)
    FIELD(int, m_StartMonth) = 1;
    FIELD(int, m_StartDay) = 1;

public:
    ConditionTimeAnnualDate() { m_Duration = eng::TimeSpan::ofDays(7); } // a feast is a week long

private:
    eng::DateTime StartIn(int year) const { return {year, m_StartMonth, m_StartDay}; }
    Window GetLatestWindow(eng::DateTime now, const IContext&) const override
    {
        const eng::DateTime start = StartIn(StartIn(now.year()) <= now ? now.year() : now.year() - 1);
        return {start, start + m_Duration};
    }
    eng::DateTime GetNextStart(eng::DateTime now, const IContext&) const override
    {
        return StartIn(StartIn(now.year()) > now ? now.year() : now.year() + 1);
    }

public:
    static Mistakes Check(const ConditionTimeAnnualDate& date)
    {
        constexpr int Days[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31}; // that all years have
        const int month = date.m_StartMonth, day = date.m_StartDay;
        if (month < 1 || month > 12)
            return {"has an m_StartMonth of " + std::to_string(month)};
        return day >= 1 && day <= Days[month - 1]
            ? Mistakes()
            : Mistakes{"has an m_StartDay that not every year has: " + std::to_string(day)};
    }
};

/// On one day of every `m_Divider` days of the year.
class ConditionDayOfYear final : public Condition {
    DESCRIBED(ConditionDayOfYear, Condition)
    FIELD(int, m_Divider) = 1;
    FIELD(int, m_Modulo) = 0; // what is left of the day's number, 1 to 366

    bool Holds(const IContext& context) const override
    {
        return HoldsOn(context.Service<ITimeService>().Now().dayOfYear());
    }
    bool HoldsOn(int day) const { return Remainder(day, m_Divider) == m_Modulo; }

public:
    static Mistakes Check(const ConditionDayOfYear& condition)
    {
        for (int day = 1; day <= 365; ++day)
            if (condition.HoldsOn(day))
                return {};
        return {"holds on no day of the year"};
    }
};

/// How long the player has played, in all.
class ConditionInGameTime final : public Condition {
    DESCRIBED(ConditionInGameTime, Condition)
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time) = eng::TimeSpan::ofSeconds(300);

    bool Holds(const IContext& context) const override
    {
        return Compare(m_Compare, context.UserData<TimeProviderData>().GetInGameTime(), m_Time);
    }
};

/// When the player started the game for the first time.
class ConditionFirstAppStart final : public Condition {
    DESCRIBED(ConditionFirstAppStart, Condition)
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::DateTime, m_Time);

    bool Holds(const IContext& context) const override
    {
        return Compare(m_Compare, context.Service<ITimeService>().FirstStartTimeUtc(), m_Time);
    }
};

/// How long the game has run, this time.
class ConditionTimeSinceAppStart final : public Condition {
    DESCRIBED(ConditionTimeSinceAppStart, Condition)
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time) = eng::TimeSpan::ofSeconds(300);

    bool Holds(const IContext& context) const override
    {
        return Compare(m_Compare, context.Service<ITimeService>().TimeSinceStartUp(), m_Time);
    }
};

namespace {

const CheckedNumbers<TimeWindowCondition> Durations(NumberRange::Positive, {"m_Duration"});
const CheckedClass<CertainWeeksCondition> CheckedWeeks(&CertainWeeksCondition::Check);
const CheckedClass<ConditionTimeAnnualDate> CheckedDate(&ConditionTimeAnnualDate::Check);
const CheckedClass<ConditionDayOfYear> CheckedDay(&ConditionDayOfYear::Check);

} // namespace

} // namespace Corvane
