#pragma once

#include "core/Deadline.h"
#include "inventory/ClaimedSteps.h"
#include "offers/passes/BattlePassSetting.h"
#include "userdata/DataModule.h"
#include "userdata/KnownRecords.h"

namespace Corvane {

/// A vector in saved games.
struct SeasonProgress {
    DESCRIBED(SeasonProgress)
    FIELD(int, Level, eng::storedAs("x")) = 0;
    FIELD(int, Count, eng::storedAs("y")) = 0; // towards the next level
    FIELD(int, HasBegun, eng::storedAs("z")) = 0;
    FIELD(int, SeasonsBefore, eng::storedAs("w")) = 0;
};

/// One season of the player. Times are local ones.
struct BattlePassVendorData {
    DESCRIBED(BattlePassVendorData)
    FIELD(BattlePassVendorSettingId, VendorId);
    FIELD(eng::DateTime, StartTime);
    FIELD(Deadline, ResetTime); // its end
    FIELD(
        eng::DateTime, ManualResetTime); // when it begins anew after its last level; the smallest: it doesn't
    FIELD(SeasonProgress, Progress, eng::storedAs("Data"));

    /// For its page. The player may have climbed levels that only live settings or another version have.
    int GetKnownLevel() const
    {
        return std::min<int>(Progress.Level, std::max(VendorId->GetMaxLevel() - 1, 0));
    }
};

struct BattlePassData {
    DESCRIBED(BattlePassData)
    FIELD(BattlePassSettingId, BattlePassDataId);
    FIELD(ClaimedSteps<StepMarks>, Claimed); // by level
};

class BattlePassUserData final : public DataModule {
    DESCRIBED(BattlePassUserData, DataModule)
public:
    FIELD(std::vector<BattlePassVendorData>, m_Vendors); // those that have begun
    FIELD(std::vector<BattlePassData>, m_BattlePass);
    FIELD(ItemList, m_UnclaimedRewards); // of seasons that are over

    SavedSlot Slot() const override { return {"BattlePass", 1}; }

    BattlePassVendorData* GetVendor(const BattlePassVendorSettingId& vendor)
    {
        const auto found = std::ranges::find(m_Vendors, vendor, &BattlePassVendorData::VendorId);
        return found == m_Vendors.end() ? nullptr : &*found;
    }
    const ClaimedSteps<StepMarks>& GetClaimed(const BattlePassSettingId& pass) const
    {
        return RecordOf(m_BattlePass, &BattlePassData::BattlePassDataId, pass).Claimed;
    }
    ClaimedSteps<StepMarks>& ChangeClaimed(const BattlePassSettingId& pass)
    {
        return ChangeRecordOf(m_BattlePass, &BattlePassData::BattlePassDataId, pass).Claimed;
    }
};

} // namespace Corvane
