#pragma once

#include "engine/data/Format.h"
#include "engine/text/Texts.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// "Today" or "12 May", by the player's clock.
inline std::string ShortDate(eng::DateTime utc, const ITimeService& clock)
{
    const eng::DateTime local = utc + clock.TimeZoneOffset();
    if (local.date() == clock.Now().date())
        return eng::translate("CALENDAR_TODAY");
    return eng::format(eng::translate("DATE_DAY_MONTH"), local.day(),
        eng::translate("MONTH_" + std::to_string(local.month())));
}

} // namespace Corvane
