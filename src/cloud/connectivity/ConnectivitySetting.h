#pragma once

#include "settings/SettingObject.h"

#include <vector>

namespace Corvane {

/// How the game finds out whether it's online. Times are whole seconds.
class ConnectivitySetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(ConnectivitySetting, SettingObject)
public:
    FIELD(bool, m_ConnectivityServiceEnabled) = true;
    FIELD(std::vector<std::string>, m_PrimaryProbeUrls);
    FIELD(std::vector<std::string>, m_BackupProbeUrls); // asked when none of the others answers
    FIELD(std::string, m_ProbeMethod) = "HEAD";
    FIELD(int, m_ProbeTimeoutSeconds) = 15;
    FIELD(int, m_ProbeConcurrency) = 3; // asked at the same time
    FIELD(int, m_NextCheckWhenOfflineDelaySeconds) = 5;
    FIELD(int, m_NextCheckWhenOnlineDelaySeconds) = 30;
    FIELD(int, m_NumConfirmationsToGoOnline) = 1; // good checks in a row
    FIELD(int, m_NumFailuresToGoOffline) = 3; // bad checks in a row
    FIELD(int, m_ActiveWaitSliceSeconds) = 1; // how soon a new network is noticed
};

} // namespace Corvane
