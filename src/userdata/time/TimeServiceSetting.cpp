/*
 * Puts a duration into words with the translated format that fits its largest unit.
 */
#include "userdata/time/TimeServiceSetting.h"

namespace Corvane {

std::string TimeServiceSetting::Format(eng::TimeSpan span, bool useSeconds, int addSecondsUnder) const
{
    span = span.magnitude();
    // With a limit of 7200, 3725 seconds read as 1 hour, 2 minutes and 5 seconds; with 3600 the
    // seconds are left out. From one day on they don't show at all.
    const bool withSeconds = useSeconds && span.totalSeconds() < addSecondsUnder;
    if (span.days() >= 1)
        return m_Time_D_H_M.GetTranslationFormatted(span.days(), span.hours(), span.minutes());
    if (span.hours() >= 1 && withSeconds)
        return m_Time_H_M_S.GetTranslationFormatted(span.hours(), span.minutes(), span.seconds());
    if (span.hours() >= 1)
        return span.minutes() == 0 ? m_Time_H.GetTranslationFormatted(span.hours())
                                   : m_Time_H_M.GetTranslationFormatted(span.hours(), span.minutes());
    if (span.minutes() >= 1)
        return withSeconds ? m_Time_M_S.GetTranslationFormatted(span.minutes(), span.seconds())
                           : m_Time_M.GetTranslationFormatted(span.minutes());
    // Below a minute seconds show whatever useSeconds says, as nothing else would be left.
    return m_Time_S.GetTranslationFormatted(span.seconds());
}

} // namespace Corvane
