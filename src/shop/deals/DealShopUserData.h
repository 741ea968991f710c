#pragma once

#include "core/Deadline.h"
#include "shop/deals/DealShopSetting.h"
#include "userdata/DataModule.h"
#include "userdata/KnownRecords.h"

namespace Corvane {

struct DealShopSystemData {
    DESCRIBED(DealShopSystemData)
    FIELD(DealShopSettingId, m_SystemSettingId);
    FIELD(Deadline, m_EndTime); // local time: when other products come
    FIELD(std::vector<ShopProductSettingsId>, m_Pool); // the rest of the deck
    FIELD(std::vector<ShopProductSettingsId>, m_CurrentRotation);
};

/// What the merchants have brought, and what is left of their decks.
class DealShopUserData final : public DataModule {
    DESCRIBED(DealShopUserData, DataModule)
    FIELD(std::vector<DealShopSystemData>, m_SystemData);

public:
    SavedSlot Slot() const override { return {"DealShop", 1}; }

    const DealShopSystemData& GetSystem(const DealShopSettingId& shop) const
    {
        return RecordOf(m_SystemData, &DealShopSystemData::m_SystemSettingId, shop);
    }
    DealShopSystemData& ChangeSystem(const DealShopSettingId& shop)
    {
        return ChangeRecordOf(m_SystemData, &DealShopSystemData::m_SystemSettingId, shop);
    }
};

} // namespace Corvane
