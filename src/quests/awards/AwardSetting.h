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
    FIELD(LocalizedTermId, AwardName);
    FIELD(bool, IsSecret) = false; // players learn what it is for with the first tier
    FIELD(int, SortOrder) = 0; // in the list
    FIELD(int, SingleTierRarity) = 0; // the frame of an award with one tier; others rise with their tiers
    FIELD(bool, IsOneTime) = false; // ends with the last tier
    FIELD(RewardSteps, Tiers); // what it brings, and for how much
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

/// All families of awards.
class AwardSettingCollection final : public SettingsContainer {
    DESCRIBED(AwardSettingCollection, SettingsContainer)
public:
    FIELD(bool, m_AwardsEnabled) = true; // otherwise nobody works on any, and what was reached stays saved
};

class AchievementSettingCollection final : public SettingsCollection<AwardSetting> {
    DESCRIBED(AchievementSettingCollection, SettingsCollection<AwardSetting>)
};

class MedalSettingCollection final : public SettingsCollection<AwardSetting> {
    DESCRIBED(MedalSettingCollection, SettingsCollection<AwardSetting>)
};

} // namespace Corvane
