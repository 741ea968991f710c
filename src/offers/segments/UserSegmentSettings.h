#pragma once

#include "framework/Condition.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

/// One step of a segment. The last one is never left upwards.
class UserSegmentTierSetting final : public SettingObject {
    DESCRIBED(UserSegmentTierSetting, SettingObject)
public:
    FIELD(float, GoalForTierUp) = 0; // what must be reached for the next tier
    FIELD(std::unique_ptr<Condition>, TierUpCondition); // while it's false, players stay in this tier
};

/// Sorts players by one thing that is measured. Its children are the tiers, the lowest first.
class UserSegmentSettings : public SettingsCollection<UserSegmentTierSetting> {
    DESCRIBED(UserSegmentSettings, SettingsCollection<UserSegmentTierSetting>)
public:
    FIELD(bool, IsEnabled) = true;
    FIELD(std::string, AnalyticsName);

    virtual float Measure(IContext& context) const = 0;
    /// The tier of a player who was in `tier`; one reading decides.
    int GetTier(int tier, float progress, IContext& context) const;
};

class UserSegmentCollection final : public SettingsCollection<UserSegmentSettings> {
    DESCRIBED(UserSegmentCollection, SettingsCollection<UserSegmentSettings>)
public:
    FIELD(bool, IsEnabled) = true;
};

/// A group of players that several segments describe: "payers who are new".
class SuperUserSegmentSettings final : public SettingObject {
    DESCRIBED(SuperUserSegmentSettings, SettingObject)
public:
    FIELD(std::unique_ptr<Condition>, m_Condition, eng::storedAs("Condition")); // none: everybody
    FIELD(std::string, AnalyticsName);

    bool IsConditionMet(IContext& context) const;
};

class SuperUserSegmentCollection final : public SettingsCollection<SuperUserSegmentSettings> {
    DESCRIBED(SuperUserSegmentCollection, SettingsCollection<SuperUserSegmentSettings>)
public:
    FIELD(bool, IsEnabled) = true;
};

using UserSegmentTierSettingId = SettingsID<UserSegmentTierSetting>;
using SuperUserSegmentSettingId = SettingsID<SuperUserSegmentSettings>;

} // namespace Corvane
