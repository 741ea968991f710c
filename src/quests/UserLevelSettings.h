#pragma once

#include "inventory/InventoryItemCreateData.h"
#include "settings/GuidReference.h"

namespace Corvane {

struct UserLevelReward {
    DESCRIBED(UserLevelReward)
    FIELD(int, Level) = 0;
    FIELD(ItemList, Rewards);
};

/// How experience makes the player rise, and what each level brings.
class UserLevelSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(UserLevelSettings, SettingObject)
public:
    FIELD(bool, m_UseLevelEvent) = true;
    FIELD(CommandEventId, m_LevelUpEventId); // raised when the player rises
    FIELD(std::vector<UserLevelReward>, m_Rewards);
    FIELD(ItemList, m_DefaultRewards); // of all other levels
    FIELD(int, m_InitLevel) = 1;
    FIELD(ItemSettingsID, m_XpItem);
    /// All experience that each level needs, that of level 1 first. The last entry only ends the bar of the
    /// highest level.
    FIELD(std::vector<int>, m_XpToLevelCumulative);

    int CalculateLevel(int experience) const; // -1 without a table
    int GetAbsoluteXpForLevel(int level) const; // beyond the table its last entry
    int GetMaxLevel() const { return static_cast<int>(m_XpToLevelCumulative.size()) - 1; }
    const ItemList& GetRewardsByLevel(int level) const;
};

} // namespace Corvane
