#pragma once

#include "ads/AdIds.h"
#include "engine/render/Palette.h"
#include "inventory/InventoryIds.h"
#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

/// What a price is paid with.
ENUMERATION(
    PriceType, Free, InventoryItem, InAppPurchase, RewardedVideo, OfferWall, InventoryItemAndRewardedVideo)

/// What the platform's store knows a product as.
ENUMERATION(StoreProductType, Consumable, NonConsumable, Subscription, Unknown)

/// The numbers of a price, as designers write them.
struct PriceNumbers {
    DESCRIBED(PriceNumbers)
    FIELD(int, PriceType, eng::storedAs("x")) = 0;
    FIELD(int, AlwaysReady, eng::storedAs("y")) = 0; // above 0: it doesn't count
    FIELD(int, BuyCount, eng::storedAs("z")) = 0; // how many purchases it covers; 0: it never sells
    FIELD(int, ProductType, eng::storedAs("w")) = 0; // a StoreProductType
};

/// One way to pay for a product, for some purchases; then the next one counts.
struct ShopProductPriceTier {
    DESCRIBED(ShopProductPriceTier)
    FIELD(PriceNumbers, Data); // x: how it's paid; z: for how many purchases it holds
    FIELD(bool, m_IsAnnounced, eng::storedAs("m_SAN")) = false; // with a badge
    FIELD(bool, m_AllowsConfirmation, eng::storedAs("m_AC")) = true; // "Are you sure?"
    FIELD(ItemList, PriceItems); // what is paid when x is 1
    FIELD(OfferWallActionSettingId, OfferWallAction);
    FIELD(AdvertisementActionSettingId, AdsRewardedAction);
    FIELD(ItemSettingsID, AdsFreePriceItem); // who has it needn't watch
    FIELD(int, AdsFreeItemCount) = 0; // that one purchase takes, where such items are tickets
    FIELD(bool, OverrideAdButtonText) = false;
    FIELD(eng::Hue, Background); // the hue of its button; empty: as always
    FIELD(LocalizedTermId, AdButtonText);
    /// The product's name in the platform's store, for good: a new name needs a new product, or what was paid
    /// under the old one is never given.
    FIELD(std::string, m_AndroidProductId);
    FIELD(std::string, m_iOSProductId);
    FIELD(float, EditorPriceUSD) = 0; // about what it costs, for analytics

    Corvane::PriceType PriceType() const { return static_cast<Corvane::PriceType>(Data.PriceType); }
    bool IsAlwaysReady() const { return Data.AlwaysReady > 0; }
    int GetBuyCount() const { return Data.BuyCount; }
    StoreProductType ProductType() const { return static_cast<StoreProductType>(Data.ProductType); }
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
