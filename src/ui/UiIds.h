#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using ScenerySettingId = SettingsID<class ScenerySetting>;
using ScreenSettingID = SettingsID<class ScreenSetting>;
using FlyOverSettingId = SettingsID<class FlyOverSetting>;
using NewNotificationSettingID = SettingsID<class NewNotificationSetting>;

} // namespace Corvane
