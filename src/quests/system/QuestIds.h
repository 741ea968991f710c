#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

class QuestSettings;
class QuestSystemGroupSetting;
class QuestSystemVendorSetting;

using QuestSettingsId = SettingsID<QuestSettings>;
using QuestSystemGroupSettingId = SettingsID<QuestSystemGroupSetting>;
using QuestSystemVendorSettingId = SettingsID<QuestSystemVendorSetting>;

} // namespace Corvane
