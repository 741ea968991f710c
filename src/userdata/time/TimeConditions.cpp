#include "framework/Condition.h"
#include "framework/IContext.h"
#include "framework/ITimeCondition.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

class TimeWindowCondition : public Condition, public ITimeCondition {
    DESCRIBED(TimeWindowCondition, Condition)
protected:
    FIELD(eng::TimeSpan, m_Duration) = eng::TimeSpan::ofDays(1);

private:
    const ITimeService* m_TimeService = nullptr;

    void OnGameContexts(IContext& context) final
    {
        m_TimeService = context.Services().Require<ITimeService>();
    }
    bool OnIsTrue() const final
    {
        const eng::DateTime now = m_TimeService->Now();
        const Window window = GetWindow(now);
        return window.Start <= now && now < window.End;
    }
};

/// From midnight on.
class ConditionTimeTodayStartOfDay final : public TimeWindowCondition {
    DESCRIBED(ConditionTimeTodayStartOfDay, TimeWindowCondition)

    Window GetLatestWindow(eng::DateTime now) const override { return {now.date(), now.date() + m_Duration}; }
    eng::DateTime GetNextStart(eng::DateTime now) const override
    {
        return now.date() + eng::TimeSpan::ofDays(std::max(1., std::ceil(m_Duration.totalDays())));
    }
};

/// From one weekday on.
class ConditionTimeDayOfWeek final : public TimeWindowCondition {
    DESCRIBED(ConditionTimeDayOfWeek, TimeWindowCondition)
    FIELD(eng::Weekday, m_Day) = eng::Weekday::Monday;

    Window GetLatestWindow(eng::DateTime now) const override
    {
        const auto sinceMonday = [](eng::Weekday day) { return (static_cast<int>(day) + 6) % 7; };
        const int days = sinceMonday(m_Day) - sinceMonday(now.weekday()); // weeks begin on Mondays
        const eng::DateTime start = now.date() + eng::TimeSpan::ofDays(days);
        return {start, start + m_Duration};
    }
    eng::DateTime GetNextStart(eng::DateTime now) const override
    {
        return GetLatestWindow(now).Start + eng::TimeSpan::ofDays(7);
    }
};

} // namespace Corvane
