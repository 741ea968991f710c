#pragma once

#include "inventory/RewardInfo.h"
#include "shop/ShopProductSettings.h"

#include <optional>

namespace Corvane {

class IContext;

struct Sale {
    const ShopProductSettings& Product;
    const ShopProductPriceTier& Tier; // of the product
    ItemList Price{}; // that is still to be taken
    bool IsDuplicate = false; // of a purchase that the store had told before
};

/// Takes the price and gives the product, with all that belongs to it, in one save. `mark` is the buyer's
/// part of that save; who sells the product adds theirs when IPurchaseService::Delivered tells it. None: too
/// little to pay with, or the goods are broken, and nothing has changed.
std::optional<RewardInfo> DeliverProduct(
    IContext& context, const Sale& sale, const std::function<void()>& mark);

/// Whether the player has bought it for money, and for good.
bool OwnsForGood(IContext& context, const ShopProductSettings& product);
/// What the player owns for good and lacks, on a new device. Not what comes in heaps: that may be spent.
void GiveMissingGoods(IContext& context, const ShopProductSettings& product);
/// The store has given the money back.
void TakeBackGoods(IContext& context, const ShopProductSettings& product, eng::DateTime purchaseTime);

} // namespace Corvane
