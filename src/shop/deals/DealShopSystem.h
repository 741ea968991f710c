#pragma once

#include "core/Lifecycle.h"
#include "shop/deals/DealShopUserData.h"

namespace Corvane {

class IPurchaseService;
class ITimeService;

/// Draws what travelling merchants bring. The shop sells it, each product once.
class DealShopSystem final : public IStarteableWithContext {
public:
    void OnStart(IContext& context) override;

    bool IsSystemActive(const DealShopSettingId& shop) const;
    bool UpdateSystem(const DealShopSettingId& shop); // true: there is something new
    const std::vector<ShopProductSettingsId>& GetCurrentProducts(const DealShopSettingId& shop) const;
    eng::DateTime GetEndTime(const DealShopSettingId& shop) const; // local time

private:
    bool IsAllBought(const DealShopSystemData& system) const;
    void SellUntilEnd(const DealShopSystemData& system) const;
    void Roll(DealShopSystemData& system, eng::DateTime now);
    ShopProductSettingsId Draw(const DealShopSetting& shop, DealShopSystemData& system) const;

    IContext* m_Context = nullptr;
    IPurchaseService* m_PurchaseService = nullptr;
    const ITimeService* m_TimeService = nullptr;
    DealShopUserData* m_Data = nullptr;
};

} // namespace Corvane
