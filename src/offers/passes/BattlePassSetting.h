#pragma once

#include "device/DeviceIds.h"
#include "framework/Condition.h"
#include "inventory/InventoryItemCreateData.h"
#include "inventory/InventorySource.h"
#include "quests/goals/GoalSettings.h"
#include "settings/SettingsCollection.h"
#include "shop/ShopIds.h"

namespace Corvane {

using BattlePassSettingId = SettingsID<class BattlePassSetting>;
using BattlePassVendorSettingId = SettingsID<class BattlePassVendorSetting>;

/// One reward for each level of a season.
class BattlePassSetting final : public SettingObject {
    DESCRIBED(BattlePassSetting, SettingObject)
public:
    FIELD(ItemList, m_Rewards); // by level; one without an item is a gap
    FIELD(ItemSettingsID, m_UnlockItem); // its holder gets them; without one everybody does
    FIELD(bool, m_ConsumeItemOnReset) = true; // it holds for one season
    FIELD(ShopProductSettingsId, m_ShopProduct); // that sells it
};

class BattlePassSettingCollection final : public SettingsCollection<BattlePassSetting> {
    DESCRIBED(BattlePassSettingCollection, SettingsCollection<BattlePassSetting>)
};

/// Seasons, one after the other: the player rises through their levels, and each pass rewards every level.
class BattlePassVendorSetting final : public SettingObject {
    DESCRIBED(BattlePassVendorSetting, SettingObject)
public:
    FIELD(std::vector<LocalizedTermId>, m_SeasonNames); // they take turns
    FIELD(eng::AssetAddress, m_Icon); // of what raises the level
    FIELD(std::unique_ptr<Condition>, ActivationCondition); // once it has held, the seasons go on
    FIELD(std::unique_ptr<Condition>, TimeCondition); // a window in local time; without one there is no end
    FIELD(std::unique_ptr<GoalSettings>, m_Counts); // what raises the level
    FIELD(int, m_CountsFrom) = 0; // where that is measured: what the first level stands for
    FIELD(std::vector<int>, m_LevelDatas); // how much of it leads from each level to the next
    FIELD(std::vector<BattlePassSettingId>, m_BattlePasses);
    FIELD(bool, ManualReset) = false; // who has reached the last level may begin anew
    FIELD(LocalizedTermId, m_ResetMessage); // asks before that
    FIELD(eng::TimeSpan, ManualResetDuration); // after which it begins anew by itself; 0: it doesn't
    FIELD(NotificationSettingId, m_NotificationSettingId); // tells of the next season
    FIELD(Corvane::InventorySource, m_InventorySource);

    int GetMaxLevel() const { return static_cast<int>(m_LevelDatas.size()); }
};

class BattlePassVendorSettingCollection final : public SettingsCollection<BattlePassVendorSetting> {
    DESCRIBED(BattlePassVendorSettingCollection, SettingsCollection<BattlePassVendorSetting>)
};

} // namespace Corvane
