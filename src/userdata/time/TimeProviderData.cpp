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

void TimeProviderData::SetFirstStartTime(eng::DateTime time)
{
    m_FirstAppStart = time;
    m_Starts.FirstIsKnown = 1;
    MarkAsDirty();
}

void TimeProviderData::Login(eng::DateTime now)
{
    if (HasFirstStartTime()) {
        m_LastAppStart = m_CurrentAppStart;
        m_FirstAppStart = std::min(m_FirstAppStart, now); // the device's clock may have run ahead
    } else {
        m_FirstAppStart = m_LastAppStart = now;
        m_Starts.FirstIsKnown = 1;
    }
    m_CurrentAppStart = now;
    MarkAsDirty();
}

std::optional<eng::DateTime> TimeProviderData::LastKnownServerTime() const
{
    return m_LastServerTime == eng::DateTime::min() ? std::nullopt : std::optional(m_LastServerTime);
}

void TimeProviderData::SetLastKnownServerTime(eng::DateTime time)
{
    m_LastServerTime = time;
    MarkAsDirty();
}

void TimeProviderData::UpdateTimeZone(eng::TimeSpan deviceOffset)
{
    MarkAsDirty();
    if (m_Offset.totalDays() > 2) {
        m_Offset = m_NewOffset = deviceOffset;
        m_Starts.SawNewOffset = 0;
    } else if (m_Offset == deviceOffset) {
        m_Starts.SawNewOffset = 0;
    } else if (m_NewOffset != deviceOffset) {
        m_NewOffset = deviceOffset;
        m_Starts.SawNewOffset = 0;
    } else if (++m_Starts.SawNewOffset >= UpdateTimeZoneLimit) {
        m_Offset = m_NewOffset;
        m_Starts.SawNewOffset = 0;
    }
}

} // namespace Corvane
