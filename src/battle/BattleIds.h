#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using GameplayBehaviourSettingId = SettingsID<class GameplayBehaviourSetting>;
using SpawnSettingId = SettingsID<class SpawnSetting>;
using EnemySettingId = SettingsID<class BaseEnemySetting>;
using AttackActionSettingId = SettingsID<class AttackActionSetting>;
using AttackFeatureSettingId = SettingsID<class AttackFeatureSetting>;
using AnimationSettingId = SettingsID<class AnimationSetting>;
using ParticleSettingId = SettingsID<class ParticleSetting>;

} // namespace Corvane
