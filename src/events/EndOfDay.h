#pragma once

#include "framework/ITimeCondition.h"

namespace Corvane {

/// Of the day that the condition tells, or else at midnight.
inline eng::DateTime EndOfDay(const Condition* condition, eng::DateTime now, const IContext& context)
{
    return condition ? PeriodOf(condition, now, context).End : now.date() + eng::TimeSpan::ofDays(1);
}

} // namespace Corvane
