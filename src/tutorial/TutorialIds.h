#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using TutorialSettingId = SettingsID<class TutorialSetting>;

} // namespace Corvane
