#pragma once

#include "settings/SettingObject.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

/// How durations read: formats with numbered places for days, hours, minutes and seconds.
class TimeServiceSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(TimeServiceSetting, SettingObject)
public:
    FIELD(LocalizedTermId, m_Time_D_H_M);
    FIELD(LocalizedTermId, m_Time_H); // whole hours
    FIELD(LocalizedTermId, m_Time_H_M);
    FIELD(LocalizedTermId, m_Time_H_M_S);
    FIELD(LocalizedTermId, m_Time_M);
    FIELD(LocalizedTermId, m_Time_M_S);
    FIELD(LocalizedTermId, m_Time_S);

    std::string Format(eng::TimeSpan span, bool useSeconds, int addSecondsUnder) const;
};

} // namespace Corvane
