#pragma once

#include "framework/UsesContext.h"
#include "shop/deals/DealShopUserData.h"

namespace Corvane {

/// Draws what travelling merchants bring. The shop sells it, each product once.
class DealShopSystem final : public UsesContext {
public:
    bool IsSystemActive(const DealShopSettingId& shop) const;
    bool UpdateSystem(const DealShopSettingId& shop); // true: there is something new
    std::vector<ShopProductSettingsId> GetCurrentProducts(const DealShopSettingId& shop) const;
    eng::DateTime GetEndTime(const DealShopSettingId& shop) const; // local time

private:
    bool IsBought(const ShopProductSettingsId& product) const;
    bool IsAllBought(const DealShopSystemData& system) const;
    bool CanSellMore(const DealShopSystemData& system) const;
    void SellUntilEnd(const DealShopSystemData& system) const;
    void Roll(DealShopSystemData& system, eng::DateTime now);
    ShopProductSettingsId Draw(const DealShopSetting& shop, DealShopSystemData& system) const;
};

} // namespace Corvane
