#pragma once

#include "settings/SettingsCollection.h"

namespace Corvane {

struct CameraShakeModule {
    DESCRIBED(CameraShakeModule)
    FIELD(float, StartTime) = 0; // seconds after the action began
    FIELD(float, Duration) = 0.5f; // seconds; it fades meanwhile
    FIELD(float, PositionAmplitude) = 0.3f; // units
    FIELD(float, RotationAmplitude) = 1; // degrees
    FIELD(float, Frequency) = 12; // a second
    FIELD(eng::Vec2, Direction) { 0 }; // of a kick to and fro; 0 trembles every way
    FIELD(float, FalloffRadius) = 0; // from the camera, where nothing is felt any more; 0: felt everywhere
};

/// What players feel when something heavy happens.
class FeelActionSetting final : public SettingObject {
    DESCRIBED(FeelActionSetting, SettingObject)
public:
    FIELD(bool, ActionEnabled) = true;
    FIELD(int, Priority) = 1; // when too much happens at once, the lowest ends
    FIELD(bool, UseUnscaledTime) = false; // goes on while the game stands
    FIELD(std::vector<CameraShakeModule>, Modules);
};

class FeelActionSettingsCollection final : public SettingsCollection<FeelActionSetting> {
    DESCRIBED(FeelActionSettingsCollection, SettingsCollection<FeelActionSetting>)
};

} // namespace Corvane
