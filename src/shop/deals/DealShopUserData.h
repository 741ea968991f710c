#pragma once

#include "shop/deals/DealShopSetting.h"
#include "userdata/DataModule.h"

namespace Corvane {

struct DealShopSystemData {
    DESCRIBED(DealShopSystemData)
    FIELD(DealShopSettingId, m_SystemSettingId);
    FIELD(eng::DateTime, m_EndTime); // local time: when other products come
    FIELD(std::vector<ShopProductSettingsId>, m_Pool); // the rest of the deck
    FIELD(std::vector<ShopProductSettingsId>, m_CurrentRotation);
};

/// What the merchants have brought, and what is left of their decks.
class DealShopUserData final : public DataModule {
    DESCRIBED(DealShopUserData, DataModule)
    FIELD(std::vector<DealShopSystemData>, m_SystemData);

public:
    SavedSlot Slot() const override { return {"DealShop", 1}; }

    DealShopSystemData& GetSystem(const DealShopSettingId& shop) // a new one has nothing yet
    {
        const auto known = std::ranges::find(m_SystemData, shop, &DealShopSystemData::m_SystemSettingId);
        if (known != m_SystemData.end())
            return *known;
        m_SystemData.emplace_back().m_SystemSettingId = shop;
        return m_SystemData.back();
    }
};

} // namespace Corvane
