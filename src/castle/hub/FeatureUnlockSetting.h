#pragma once

#include "framework/Condition.h"
#include "settings/SettingsCollection.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

/// When a feature opens to the player.
class FeatureUnlockSetting final : public SettingObject {
    DESCRIBED(FeatureUnlockSetting, SettingObject)
public:
    FIELD(bool, FeatureEnabled) = true; // else it counts as unlocked
    FIELD(LocalizedTermId, m_Description);
    FIELD(std::shared_ptr<Condition>, UnlockCondition);
};

class FeatureUnlockCollection final : public SettingsCollection<FeatureUnlockSetting> {
    DESCRIBED(FeatureUnlockCollection, SettingsCollection<FeatureUnlockSetting>)
};

} // namespace Corvane
