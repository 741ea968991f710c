#pragma once

#include "engine/data/DateTime.h"
#include "offers/passes/BattlePassSetting.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// One season of the player. Times are local ones.
struct BattlePassVendorData {
    DESCRIBED(BattlePassVendorData)
    FIELD(BattlePassVendorSettingId, VendorId);
    FIELD(eng::DateTime, StartTime);
    FIELD(eng::DateTime, ResetTime); // its end
    FIELD(
        eng::DateTime, ManualResetTime); // when it begins anew after its last level; the smallest: it doesn't
    FIELD(eng::Int4, Data) { 0 }; // the level from 0 on, what counts for the next one, 1, seasons before it
};

struct BattlePassData {
    DESCRIBED(BattlePassData)
    FIELD(BattlePassSettingId, BattlePassDataId);
    FIELD(std::vector<int>, Claimed); // by level: 1 for those that were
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
    BattlePassData& GetPass(const BattlePassSettingId& pass) // made when it's missing
    {
        const auto found = std::ranges::find(m_BattlePass, pass, &BattlePassData::BattlePassDataId);
        if (found != m_BattlePass.end())
            return *found;
        m_BattlePass.emplace_back().BattlePassDataId = pass;
        return m_BattlePass.back();
    }
};

} // namespace Corvane
