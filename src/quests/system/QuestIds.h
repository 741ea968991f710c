#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

class QuestNavigationSetting;
class QuestSettings;
class QuestSystemGroupSetting;
class QuestSystemVendorSetting;

using QuestNavigationSettingId = SettingsID<QuestNavigationSetting>;
using QuestSettingsId = SettingsID<QuestSettings>;
using QuestSystemGroupSettingId = SettingsID<QuestSystemGroupSetting>;
using QuestSystemVendorSettingId = SettingsID<QuestSystemVendorSetting>;

} // namespace Corvane
