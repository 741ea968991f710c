#pragma once

#include "inventory/RewardInfo.h"
#include "shop/IStoreWrapper.h"
#include "shop/ShopProductSettings.h"

namespace Corvane {

class ShopCommonSetting;
class ShopUserData;

/// Takes one price for one product, and gives the product. Both reach the disk in one write: whatever fails
/// in between, nobody pays for nothing, and nobody gets it twice.
class PurchaseRequest {
public:
    /// The tier belongs to the product's settings. `give`: see ProductUse.
    PurchaseRequest(IContext& context, const ShopProductSettings& product,
        const ShopProductPriceTier& priceTier, const eng::Callback<>& give = {});

    eng::Task<PurchaseStatus> Process(); // keep the request until it ends
    void CountTier(); // one purchase more on the way through the product's prices
    const RewardInfo& Reward() const { return m_Reward; }

private:
    eng::Task<PurchaseStatus> ProcessInAppPurchase();
    ItemList GetPrice() const;
    bool Deliver();
    void Mark();

    IContext& m_Context;
    const ShopProductSettings& m_Product;
    const ShopProductPriceTier& m_PriceTier;
    const ShopCommonSetting& m_CommonSetting;
    ShopUserData& m_ShopUserData;
    const eng::Callback<> m_Give;
    RewardInfo m_Reward;
};

/// Whether the player has an item that stands for watching the video.
bool IsAdsFreeItemAvailable(IContext& context, const ShopProductPriceTier& priceTier);

} // namespace Corvane
