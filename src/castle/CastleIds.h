#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using CastleSettingId = SettingsID<class CastleSetting>;
using StageSettingId = SettingsID<class StageSetting>;
using StoryActSettingId = SettingsID<class StoryActSetting>;
using CastleSkinSettingsId = SettingsID<class CastleSkinSetting>;
using CastleSkillSettingId = SettingsID<class CastleSkillSetting>;
using WallSkinSettingsId = SettingsID<class WallSkinSetting>;
using WallSkillSettingId = SettingsID<class WallSkillSetting>;
using FeatureUnlockSettingId = SettingsID<class FeatureUnlockSetting>;

} // namespace Corvane
