#pragma once

#include "core/Lifecycle.h"
#include "framework/UsesContext.h"
#include "shop/deals/DailyDealsData.h"

namespace Corvane {

/// Chooses what the vendors of daily deals sell today. The shop sells it.
class DailyDealService final : public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override;

    void UpdateVendor(const DailyDealVendorSettingId& vendor); // once its time has come
    eng::DateTime GetVendorEndTime(const DailyDealVendorSettingId& vendor) const; // local time
    std::vector<ShopProductSettingsId> GetCurrentShopProducts(const DailyDealVendorSettingId& vendor) const;

private:
    void OnDelivered(const ShopProductSettingsId& product);
    void RefreshShopProducts(DailyDealVendorData& vendor);
    ShopProductSettingsId GetValidShopProduct(const DailyDealTier& tier, int weekIndex) const;
    ShopProductSettingsId Pick(const std::vector<DealProduct>& products) const;

    DailyDealsData* m_Data = nullptr;
};

} // namespace Corvane
