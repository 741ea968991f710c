#pragma once

#include "shop/deals/DailyDealVendorSetting.h"
#include "userdata/DataModule.h"

namespace Corvane {

struct DailyDealVendorData {
    DESCRIBED(DailyDealVendorData)
    FIELD(DailyDealVendorSettingId, m_VendorSettingId);
    FIELD(eng::DateTime, m_EndTime); // local time: when other products come
    FIELD(std::vector<ShopProductSettingsId>, m_CurrentProducts);
    FIELD(eng::Int4, m_Data) { 0 }; // how often the player has paid for others since the last end
};

/// What the vendors of daily deals have on their counters.
class DailyDealsData final : public DataModule {
    DESCRIBED(DailyDealsData, DataModule)
    FIELD(std::vector<DailyDealVendorData>, m_VendorData);

public:
    SavedSlot Slot() const override { return {"DailyDeals", 1}; }

    DailyDealVendorData& GetVendor(const DailyDealVendorSettingId& vendor) // a new one has nothing yet
    {
        const auto known = std::ranges::find(m_VendorData, vendor, &DailyDealVendorData::m_VendorSettingId);
        if (known != m_VendorData.end())
            return *known;
        m_VendorData.emplace_back().m_VendorSettingId = vendor;
        return m_VendorData.back();
    }
};

} // namespace Corvane
