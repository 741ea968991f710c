#pragma once

#include "inventory/InventoryItemCreateData.h"
#include "quests/goals/GoalSettings.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

struct AwardTierInfo {
    DESCRIBED(AwardTierInfo)
    FIELD(int, Goal)
        = 0; // deeds since the tier before it was rewarded; of what is measured, the value to reach
    FIELD(ItemList, Rewards);
};

/// What players work on all their life. After the last tier it begins again with each further goal.
class AwardSetting final : public SettingObject {
    DESCRIBED(AwardSetting, SettingObject)
public:
    FIELD(bool, AwardEnabled) = true;
    FIELD(eng::AssetAddress, Icon);
    FIELD(bool, IsOneTime) = false; // ends with the last tier
    FIELD(std::vector<AwardTierInfo>, Tiers);
    FIELD(std::unique_ptr<GoalSettings>, Counts); // its own count is that of the tiers

    std::string GetDescription(int goal) const { return Counts->GetDescription(goal); }
};

using AwardSettingId = SettingsID<AwardSetting>;

class AchievementSettingCollection final : public SettingsCollection<AwardSetting> {
    DESCRIBED(AchievementSettingCollection, SettingsCollection<AwardSetting>)
};

} // namespace Corvane
