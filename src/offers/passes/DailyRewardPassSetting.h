#pragma once

#include "framework/Condition.h"
#include "inventory/ClaimedSteps.h"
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

/// What one column brings on a day.
struct DailyRewardPassSlotRewards {
    DESCRIBED(DailyRewardPassSlotRewards)
    FIELD(ItemList, Rewards); // the first is shown
};

/// One day.
struct DailyRewardPassTier {
    DESCRIBED(DailyRewardPassTier)
    FIELD(std::vector<DailyRewardPassSlotRewards>, RewardSlots); // by column
    FIELD(InventoryItemCreateData, UnlockPrice); // for who wasn't there that day
};

/// A calendar of rewards: one more each day, for a number of days. Then it begins anew.
class DailyRewardPassSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(DailyRewardPassSetting, SettingObject)
public:
    FIELD(bool, IsEnabled) = true;
    FIELD(std::unique_ptr<Condition>, ActivateCondition);
    FIELD(std::vector<PaidReward>, m_PaidRewards); // the columns
    FIELD(std::vector<DailyRewardPassTier>, m_Tiers);
    FIELD(bool, m_FromStartOfTheDay) = true;
    FIELD(eng::TimeSpan, m_TimeBetweenTiers) { eng::TimeSpan::TicksPerDay };
    FIELD(InventorySource, m_InventorySource);
};

// Saved games hold these as vectors.

struct PassDays {
    DESCRIBED(PassDays)
    FIELD(StepBits, Come, eng::storedAs("x"));
    FIELD(StepBits, Visited, eng::storedAs("y")); // the player was there
    FIELD(StepBits, Unlocked, eng::storedAs("z"));
};

struct ClaimedDays {
    DESCRIBED(ClaimedDays)
    FIELD(ClaimedSteps<StepBits>, First, eng::storedAs("x")); // column
    FIELD(ClaimedSteps<StepBits>, Second, eng::storedAs("y"));
    FIELD(ClaimedSteps<StepBits>, Third, eng::storedAs("z"));
    FIELD(ClaimedSteps<StepBits>, Fourth, eng::storedAs("w"));

    ClaimedSteps<StepBits>& operator[](size_t column)
    {
        return *std::array{&First, &Second, &Third, &Fourth}.at(column);
    }
};

class DailyRewardPassUserData final : public DataModule {
    DESCRIBED(DailyRewardPassUserData, DataModule)
public:
    FIELD(PassDays, m_Days, eng::storedAs("m_TiersUnlockStates"));
    FIELD(ClaimedDays, m_Claimed, eng::storedAs("m_TiersClaimedStates"));
    FIELD(eng::DateTime, m_NextTierDate); // when the present day began. Local times
    FIELD(eng::DateTime, m_StartDate);
    FIELD(eng::DateTime, m_EndDate);
    FIELD(bool, m_IsBoughtForNextDays) = false; // a column: the present ones were over
    FIELD(bool, m_MayBeForNextDays) = false; // the same, by a clock that may have been late

    SavedSlot Slot() const override { return {"DRP", 1}; }
};

} // namespace Corvane
