#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using ResourcesSettingId = SettingsID<class ResourcesSetting>;
using ResourcesVendorSettingId = SettingsID<class ResourcesVendorSetting>;

} // namespace Corvane
