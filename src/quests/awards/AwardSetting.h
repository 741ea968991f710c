#pragma once

#include "inventory/RewardLadder.h"
#include "quests/goals/GoalSettings.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

/// What players work on all their life. After the last tier it begins again with each further goal.
class AwardSetting final : public SettingObject {
    DESCRIBED(AwardSetting, SettingObject)
public:
    FIELD(bool, AwardEnabled) = true;
    FIELD(std::string, StoreId); // among the platform's achievements; empty: it isn't one of them
    FIELD(eng::AssetAddress, Icon);
    FIELD(bool, IsOneTime) = false; // ends with the last tier
    FIELD(RewardSteps, Tiers);
    FIELD(std::unique_ptr<GoalSettings>, Counts); // its own count is that of the tiers

    /// Deeds count anew for each tier; what is measured has to reach the goal itself.
    RewardLadder Ladder() const
    {
        return {Tiers, Counts->IsMeasured() ? RewardLadder::Goals::InAll : RewardLadder::Goals::SinceReward,
            IsOneTime ? RewardLadder::Last::Ends : RewardLadder::Last::Repeats};
    }
    std::string GetDescription(int goal) const { return Counts->GetDescription(goal); }
};

using AwardSettingId = SettingsID<AwardSetting>;

class AchievementSettingCollection final : public SettingsCollection<AwardSetting> {
    DESCRIBED(AchievementSettingCollection, SettingsCollection<AwardSetting>)
};

class MedalSettingCollection final : public SettingsCollection<AwardSetting> {
    DESCRIBED(MedalSettingCollection, SettingsCollection<AwardSetting>)
};

} // namespace Corvane
