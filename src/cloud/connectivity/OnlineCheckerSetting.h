#pragma once

#include "engine/data/DateTime.h"
#include "settings/SettingObject.h"
#include "ui/UiIds.h"

#include <vector>

namespace Corvane {

/// How players hear that what they want needs a connection.
class OnlineCheckerSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(OnlineCheckerSetting, SettingObject)
public:
    FIELD(bool, CheckerEnabled, eng::storedAs("Enabled")) = false;
    FIELD(ScenerySettingId, WaitingForInternetSceneryId);
    FIELD(eng::TimeSpan, m_TimeCheckSafeZone) { eng::TimeSpan::TicksPerMinute };
    FIELD(std::vector<std::string>, m_URLs);

    const std::vector<std::string>& GetPingUrls() const { return m_URLs; }
    eng::TimeSpan GetTimeCheckSafeZone() const { return m_TimeCheckSafeZone; }
};

} // namespace Corvane
