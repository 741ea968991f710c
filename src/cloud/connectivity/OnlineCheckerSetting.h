#pragma once

#include "settings/SettingObject.h"
#include "ui/UiIds.h"

#include <vector>

namespace Corvane {

/// How players hear that what they want needs a connection.
class OnlineCheckerSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(OnlineCheckerSetting, SettingObject)
public:
    FIELD(ScenerySettingId, WaitingForInternetSceneryId);
    FIELD(std::vector<std::string>, m_URLs); // asked while nobody knows yet whether there is a connection
};

} // namespace Corvane
