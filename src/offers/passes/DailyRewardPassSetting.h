#pragma once

#include "framework/Condition.h"
#include "inventory/InventoryItemCreateData.h"
#include "inventory/InventorySource.h"
#include "shop/ShopIds.h"
#include "userdata/DataModule.h"

#include <array>

namespace Corvane {

/// Who has the item gets the rewards of one column, too.
struct PaidReward {
    DESCRIBED(PaidReward)
    FIELD(ItemSettingsID, PaidItemId); // empty: the column is free
    FIELD(ShopProductSettingsId, Product); // that sells it
};

/// One day.
struct DailyRewardPassTier {
    DESCRIBED(DailyRewardPassTier)
    FIELD(ItemList, RewardSlots); // by column
    FIELD(InventoryItemCreateData, UnlockPrice); // for who wasn't there that day
};

/// A calendar of rewards: one more each day, for a number of days. Then it begins anew.
class DailyRewardPassSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(DailyRewardPassSetting, SettingObject)
public:
    FIELD(bool, IsEnabled) = true;
    FIELD(std::unique_ptr<Condition>, ActivateCondition);
    FIELD(std::vector<PaidReward>, m_PaidRewards); // the columns: 4 at most
    FIELD(std::vector<DailyRewardPassTier>, m_Tiers); // 32 at most
    FIELD(bool, m_FromStartOfTheDay) = true;
    FIELD(eng::TimeSpan, m_TimeBetweenTiers) { eng::TimeSpan::TicksPerDay };
    FIELD(InventorySource, m_InventorySource);
};

/// Bit i of each number is day i.
class DailyRewardPassUserData final : public DataModule {
    DESCRIBED(DailyRewardPassUserData, DataModule)
public:
    FIELD(eng::Int4, m_TiersUnlockStates) { 0 }; // its time has come, the player was there, it is unlocked
    FIELD(eng::Int4, m_TiersClaimedStates) { 0 }; // by column
    FIELD(eng::DateTime, m_NextTierDate); // when the present day began. Local times
    FIELD(eng::DateTime, m_StartDate);
    FIELD(eng::DateTime, m_EndDate);

    SavedSlot Slot() const override { return {"DRP", 1}; }
};

} // namespace Corvane
