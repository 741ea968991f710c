#pragma once

#include "device/feel/FeelModule.h"
#include "settings/SettingsCollection.h"

#include <memory>

namespace Corvane {

/// What players feel when something heavy happens.
class FeelActionSetting final : public SettingObject {
    DESCRIBED(FeelActionSetting, SettingObject)
public:
    FIELD(bool, ActionEnabled) = true;
    FIELD(int, Priority) = 1; // when too much happens at once, the lowest ends
    FIELD(bool, UseUnscaledTime) = false; // goes on while the game stands
    FIELD(std::vector<std::unique_ptr<FeelModule>>, Modules); // at most 32
};

class FeelActionSettingsCollection final : public SettingsCollection<FeelActionSetting> {
    DESCRIBED(FeelActionSettingsCollection, SettingsCollection<FeelActionSetting>)
};

} // namespace Corvane
