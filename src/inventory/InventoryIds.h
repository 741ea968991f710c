#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using ItemSettingsID = SettingsID<class IItemSettings>;
using RaritySettingId = SettingsID<class RaritySetting>;

} // namespace Corvane
