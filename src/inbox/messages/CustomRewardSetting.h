#pragma once

#include "framework/IContext.h"
#include "inventory/InventoryItemCreateData.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

/// A reward that depends on what the player has done.
class CustomRewardSetting : public SettingObject {
    DESCRIBED(CustomRewardSetting, SettingObject)
public:
    virtual ItemList GetRewards(const IContext& context) const = 0;
};

using CustomRewardSettingId = SettingsID<CustomRewardSetting>;

class CustomRewardCollection final : public SettingsCollection<CustomRewardSetting> {
    DESCRIBED(CustomRewardCollection, SettingsCollection<CustomRewardSetting>)
};

} // namespace Corvane
