/*
 * Swaps a price for a product's goods, and later restores those goods or takes them back.
 * DeliverProduct runs the exchange first, lets the buyer and the listeners add their part, and
 * then saves. The functions that repair or undo a sale go by what the inventory holds now, since
 * the player may have spent something in between.
 */
#include "shop/ProductDelivery.h"

#include "ads/IAdvertisementService.h"
#include "ads/IEconomyAnalytics.h"
#include "inventory/Exchange.h"
#include "inventory/IInventoryController.h"
#include "shop/IPurchaseService.h"
#include "shop/ShopUserData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

std::optional<RewardInfo> DeliverProduct(
    IContext& context, const Sale& sale, const std::function<void()>& mark)
{
    const ShopProductSettings& product = sale.Product;
    std::optional<RewardInfo> reward
        = Exchange(context, sale.Price, product.GetRewards(), product.InventorySource);
    if (!reward)
        return reward;
    // What `mark` and the listeners of Delivered and Sold change has to be in place before Save()
    // below.
    mark();
    auto& shop = context.Service<IPurchaseService>();
    shop.Delivered.tell(ShopProductSettingsId(product));
    if (!product.m_IsStoreReward) {
        const PriceReport price = ReportPrice(sale.Tier);
        context.Service<IEconomyAnalytics>().PurchaseShop(
            product.GetName(), price.Currency, price.Value, sale.IsDuplicate);
        // A duplicate of a consumable is still told as sold; only a duplicate of a NonConsumable
        // is kept from the listeners.
        if (!sale.IsDuplicate
            || sale.Tier.ProductType() != StoreProductType::NonConsumable) // else it is back
            shop.Sold.tell(ShopProductSettingsId(product), sale.Tier);
    }
    context.UserData().Require<ShopUserData>()->Save();
    if (product.NoAdsReward)
        context.Service<IAdvertisementService>().SetNoAds(product.NoAdsTimeOut);
    return reward;
}

bool OwnsForGood(IContext& context, const ShopProductSettings& product)
{
    return std::ranges::any_of(context.UserData().Require<PurchasesRecordData>()->GetPaidRecords(),
        [&](const ProductRecord& record) {
            return record.m_Type == StoreProductType::NonConsumable
                && product.GetPriceTier(record.m_ProductId);
        });
}

void GiveMissingGoods(IContext& context, const ShopProductSettings& product)
{
    auto& inventory = context.Service<IInventoryController>();
    ItemList missing = product.GetRewards();
    // Of 500 coins and one sword, the coins are dropped because their count is above 1, and the
    // sword stays on the list only if the inventory has none.
    std::erase_if(missing, [&](const InventoryItemCreateData& item) {
        return item.Count > 1 || inventory.GetItemsCountByID(item.Sid) > 0;
    });
    if (!missing.empty())
        inventory.ClaimReward(missing, product.InventorySource);
    if (product.NoAdsReward)
        context.Service<IAdvertisementService>().KeepNoAds(product.NoAdsTimeOut);
}

void TakeBackGoods(IContext& context, const ShopProductSettings& product, eng::DateTime purchaseTime)
{
    auto& inventory = context.Service<IInventoryController>();
    context.UserData().Require<ShopUserData>()->RemoveProductTierResetTime(ShopProductSettingsId(product));
    // A copy, as its count is cut down: of 100 given with 30 left, 30 are consumed.
    for (InventoryItemCreateData item : product.GetRewards()) {
        item.Count = std::min(item.Count, inventory.GetItemsCountByID(item.Sid)); // the rest is spent
        inventory.Consume(ItemList{item}, product.InventorySource);
    }
    // With a NoAdsTimeOut of 7 days and a purchase 2 days ago, 5 days are taken off. Once 7 days
    // have passed, there is nothing left to take.
    const eng::TimeSpan passed = context.Service<ITimeService>().Now() - purchaseTime;
    if (product.NoAdsReward && passed < product.NoAdsTimeOut)
        context.Service<IAdvertisementService>().ReduceNoAds(product.NoAdsTimeOut - passed);
}

} // namespace Corvane
