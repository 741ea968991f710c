#include "userdata/time/TimeProviderData.h"

namespace Corvane {

namespace {

constexpr int UpdateTimeZoneLimit = 10; // starts that confirm a new offset, after the one that noted it

} // namespace

void TimeProviderData::AddInGameTime(eng::TimeSpan span)
{
    m_InGameTime = m_InGameTime + span;
    MarkAsDirty();
}

void TimeProviderData::Login(eng::DateTime now)
{
    if (HasFirstStartTime()) {
        m_LastAppStart = m_CurrentAppStart;
    } else {
        m_FirstAppStart = m_LastAppStart = now;
        m_D1.y = 1;
    }
    m_CurrentAppStart = now;
    MarkAsDirty();
}

std::optional<eng::DateTime> TimeProviderData::LastKnownServerTime() const
{
    return LKST == eng::DateTime::min() ? std::nullopt : std::optional(LKST);
}

void TimeProviderData::SetLastKnownServerTime(eng::DateTime time)
{
    LKST = time;
    MarkAsDirty();
}

void TimeProviderData::UpdateTimeZone(eng::TimeSpan deviceOffset)
{
    MarkAsDirty();
    if (TZO.totalDays() > 2) {
        TZO = TZOU = deviceOffset;
        m_D1.x = 0;
    } else if (TZO == deviceOffset) {
        m_D1.x = 0;
    } else if (TZOU != deviceOffset) {
        TZOU = deviceOffset;
        m_D1.x = 0;
    } else if (++m_D1.x >= UpdateTimeZoneLimit) {
        TZO = TZOU;
        m_D1.x = 0;
    }
}

} // namespace Corvane
