#pragma once

#include "ads/AdIds.h"
#include "inventory/InventoryIds.h"
#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

/// What a price is paid with.
ENUMERATION(
    PriceType, Free, InventoryItem, InAppPurchase, RewardedVideo, OfferWall, InventoryItemAndRewardedVideo)

/// What the platform's store knows a product as.
ENUMERATION(StoreProductType, Consumable, NonConsumable, Subscription, Unknown)

/// One way to pay for a product, for some purchases; then the next one counts.
struct ShopProductPriceTier {
    DESCRIBED(ShopProductPriceTier)
    /// The PriceType; above 0: always ready, it doesn't count; how many purchases it covers (0: it never
    /// sells); the StoreProductType.
    FIELD(eng::Int4, Data) { 0 };
    FIELD(bool, m_SAN) = false; // offers of this price are announced
    FIELD(bool, m_AC) = true; // players may be asked whether they are sure
    FIELD(ItemList, PriceItems);
    FIELD(OfferWallActionSettingId, OfferWallAction);
    FIELD(AdvertisementActionSettingId, AdsRewardedAction);
    FIELD(ItemSettingsID, AdsFreePriceItem); // who has it needn't watch
    FIELD(int, AdsFreeItemCount) = 0; // that one purchase takes, where such items are tickets
    FIELD(bool, OverrideAdButtonText) = false;
    FIELD(bool, OverrideBackground) = false;
    FIELD(eng::AssetAddress, Background); // of the button, and while it's pressed
    FIELD(eng::AssetAddress, BackgroundPressed);
    FIELD(LocalizedTermId, AdButtonText);
    FIELD(std::string, m_AndroidProductId); // the product's name in the platform's store
    FIELD(std::string, m_iOSProductId);
    FIELD(float, EditorPriceUSD) = 0; // about what it costs, for analytics

    Corvane::PriceType PriceType() const { return static_cast<Corvane::PriceType>(Data.x); }
    bool IsAlwaysReady() const { return Data.y > 0; }
    int GetBuyCount() const { return Data.z; }
    StoreProductType ProductType() const { return static_cast<StoreProductType>(Data.w); }
    const std::string& GetProductId() const { return m_AndroidProductId; }
    bool NeedsItems() const
    {
        return PriceType() == PriceType::InventoryItem
            || PriceType() == PriceType::InventoryItemAndRewardedVideo;
    }
    bool NeedsVideo() const
    {
        return PriceType() == PriceType::RewardedVideo
            || PriceType() == PriceType::InventoryItemAndRewardedVideo;
    }
};

} // namespace Corvane
