#pragma once

#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

ENUMERATION(
    PriceType, Free, InventoryItem, InAppPurchase, RewardedVideo, OfferWall, InventoryItemAndRewardedVideo)

/// One way to pay for a product.
struct ShopProductPriceTier {
    DESCRIBED(ShopProductPriceTier)
    FIELD(eng::Int4, Data) { 0 }; // the first is the PriceType
    FIELD(ItemList, PriceItems);
    FIELD(float, EditorPriceUSD) = 0;

    Corvane::PriceType PriceType() const { return static_cast<Corvane::PriceType>(Data.x); }
};

/// Something that the shop sells.
class ShopProductSetting : public SettingObject {
    DESCRIBED(ShopProductSetting, SettingObject)
public:
    FIELD(std::vector<ShopProductPriceTier>, m_PriceTiers); // the first purchase takes the first one
};

} // namespace Corvane
