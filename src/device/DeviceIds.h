#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using FeelActionSettingsId = SettingsID<class FeelActionSetting>;
using NotificationSettingId = SettingsID<class NotificationSetting>;

} // namespace Corvane
