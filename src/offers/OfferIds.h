#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using VipPassSettingId = SettingsID<class VipPassSetting>;
using VipTokenSettingId = SettingsID<class VipTokenSetting>;

} // namespace Corvane
