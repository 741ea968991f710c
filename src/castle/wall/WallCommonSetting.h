#pragma once

#include "framework/Condition.h"
#include "inventory/InventoryItemCreateData.h"
#include "ui/UiIds.h"

namespace Corvane {

struct WallLevelCost {
    DESCRIBED(WallLevelCost)
    FIELD(ItemList, Cost);
};

/// What the levels of the wall cost, and when its skills and skins open.
class WallCommonSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(WallCommonSetting, SettingObject)
public:
    FIELD(std::vector<WallLevelCost>, m_WallLevelData); // from level 1 to 2, and so on
    FIELD(LocalizedTermId, m_LockedText); // of skins; {0}: the wall's level that they need
    FIELD(LocalizedTermId, m_LockedBeforeText); // {0}: the wall that must be bought first
    FIELD(std::unique_ptr<Condition>, m_SkinUnlockCondition);
    FIELD(std::unique_ptr<Condition>, m_SkillUnlockCondition); // for upgrades of the wall too
    FIELD(NewNotificationSettingID, m_SkinsUnlockedNotificationID);

    int GetMaxLevel() const { return static_cast<int>(m_WallLevelData.size()) + 1; }
    const WallLevelCost& GetLevelCost(int level) const; // to the next one
};

} // namespace Corvane
