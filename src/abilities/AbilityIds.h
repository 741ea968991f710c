#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using AttributeSettingId = SettingsID<class AttributeSettings>;
using ElementSettingId = SettingsID<class ElementSetting>;
using BuffSettingId = SettingsID<class BuffSetting>;
using BonusAbilitySettingId = SettingsID<class BonusAbilitySetting>;
using RollTableSettingId = SettingsID<class RollTableSetting>;
using ChestSettingId = SettingsID<class ChestSetting>;

} // namespace Corvane
