#pragma once

#include "core/Lifecycle.h"
#include "framework/UsesContext.h"
#include "shop/IPurchaseService.h"

#include <unordered_set>

namespace Corvane {

class PurchaseService final : public IPurchaseService, public ISlowUpdate, public UsesContext {
public:
    bool IsOffered(const ShopProductSettingsId& product) const override;
    ProductOffer CanBuyProduct(const ShopProductSettingsId& product, Videos videos) const override;
    const ShopProductPriceTier* GetPriceInfo(const ShopProductSettingsId& product) const override;
    PriceTierProgress GetNumberOfPriceTiers(const ShopProductSettingsId& product) const override;
    bool IsUnderWay(const ShopProductSettingsId& product) const override;
    bool IsConfirmationWanted(const ItemList& price) const override;
    eng::Task<bool> Confirm(ItemList price, std::string what, Question question) const override;
    eng::Task<PurchaseStatus> BuyShopProduct(ShopProductSettingsId product, ProductUse use) override;
    bool IsBeingBought(const ShopProductSettingsId& product) const override
    {
        return m_PurchaseRequests.contains(product.GetGuid());
    }
    eng::Task<Purchase> ProcessPurchase(
        ShopProductSettingsId product, const ShopProductPriceTier* priceTier) override;
    void SetProductPriceTier(const ShopProductSettingsId& product, int tier, eng::DateTime endTime) override;
    void RemoveProductTierResetTime(const ShopProductSettingsId& product) override;
    PriceLabel GetPriceLabel(const ShopProductSettingsId& product) const override;
    std::vector<PriceLabel> GetPriceLabels(const ShopProductSettingsId& product) const override;
    int CountChanges() const override { return m_Changes; }
    void TellChange() override;

private:
    void OnSlowUpdate(float time) override;
    const ShopProductSettings* FindOnSale(const ShopProductSettingsId& product) const;
    bool IsInStore(const ShopProductPriceTier& tier) const;
    bool CanBuyPriceTier(const ShopProductPriceTier& tier, Videos videos) const;
    int GetBought(const ShopProductSettingsId& product) const;
    eng::Task<Purchase> Pay(
        ShopProductSettingsId product, const ShopProductPriceTier* tier, eng::Callback<> give);
    void TellOutcome(
        const ShopProductSettingsId& product, const ShopProductPriceTier& tier, PurchaseStatus status);

    eng::Task<> TellChangeSoon();

    std::unordered_set<eng::Guid> m_PurchaseRequests; // the products that are being bought
    int m_Changes = 0;
    bool m_IsChangeDue = false;
};

} // namespace Corvane
