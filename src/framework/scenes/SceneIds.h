#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using SceneSettingId = SettingsID<class SceneSetting>;

} // namespace Corvane
