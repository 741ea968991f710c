#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using UnitSettingId = SettingsID<class BaseUnitSetting>;
using CharacterSettingId = SettingsID<class CharacterSetting>;
using EquipmentSettingId = SettingsID<class EquipmentSetting>;
using GemSettingId = SettingsID<class GemSetting>;
using PlayerIconSettingId = SettingsID<class PlayerIconSetting>;

} // namespace Corvane
