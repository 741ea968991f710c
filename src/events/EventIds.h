#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using EventeryEventSettingId = SettingsID<class EventeryEventSetting>;

} // namespace Corvane
