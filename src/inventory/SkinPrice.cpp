/*
 * Gives a price tier's report by price type: item prices pass unchanged, purchases and free ones
 * get fixed names, and the rest, like no tier, stays empty.
 */
#include "inventory/SkinPrice.h"

namespace Corvane {

PriceReport ReportSkinPrice(const ShopProductPriceTier* tier)
{
    if (!tier)
        return {};
    const PriceReport price = ReportPrice(*tier);
    switch (tier->PriceType()) {
    case PriceType::InventoryItem:
        return price;
    case PriceType::InAppPurchase:
        return {"InAppPurchase", price.Value};
    case PriceType::Free:
        return {"Free", 0};
    default:
        return {};
    }
}

} // namespace Corvane
