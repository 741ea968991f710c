#pragma once

#include "core/Deadline.h"
#include "shop/deals/DailyDealVendorSetting.h"
#include "userdata/DataModule.h"
#include "userdata/KnownRecords.h"

namespace Corvane {

/// Saved games hold it as a vector.
struct DailyDealChanges {
    DESCRIBED(DailyDealChanges)
    FIELD(int, Paid, eng::storedAs("x")) = 0; // since the last end
};

struct DailyDealVendorData {
    DESCRIBED(DailyDealVendorData)
    FIELD(DailyDealVendorSettingId, m_VendorSettingId);
    FIELD(Deadline, m_EndTime); // local time: when other products come
    FIELD(std::vector<ShopProductSettingsId>, m_CurrentProducts);
    FIELD(DailyDealChanges, m_Changes, eng::storedAs("m_Data")); // of the products
};

/// What the vendors of daily deals have on their counters.
class DailyDealsData final : public DataModule {
    DESCRIBED(DailyDealsData, DataModule)
public:
    FIELD(std::vector<DailyDealVendorData>, m_VendorData);

    SavedSlot Slot() const override { return {"DailyDeals", 1}; }

    const DailyDealVendorData& GetVendor(const DailyDealVendorSettingId& vendor) const
    {
        return RecordOf(m_VendorData, &DailyDealVendorData::m_VendorSettingId, vendor);
    }
    DailyDealVendorData& ChangeVendor(const DailyDealVendorSettingId& vendor)
    {
        return ChangeRecordOf(m_VendorData, &DailyDealVendorData::m_VendorSettingId, vendor);
    }
};

} // namespace Corvane
