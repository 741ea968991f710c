#include "shop/store/PurchaseInfo.h"

#include "ads/IAdvertisementService.h"
#include "ads/IEconomyAnalytics.h"
#include "framework/RegisterService.h"
#include "framework/commands/ICommandService.h"
#include "shop/IPurchaseService.h"
#include "shop/ProductDelivery.h"
#include "shop/ShopCommonSetting.h"

namespace Corvane {

namespace {

const RegisterService<PurchaseInfo> Registered;

} // namespace

void PurchaseInfo::OnStart(IContext& context)
{
    m_ShopProducts.clear();
    for (const ShopSettingCollection* collection : context.Settings().GetAll<ShopSettingCollection>())
        for (const ShopProductSettingsId& product : collection->GetAllSettingIds())
            for (const ShopProductPriceTier& tier : product->m_PriceTiers)
                if (product->ProductEnabled && tier.PriceType() == PriceType::InAppPurchase
                    && !m_ShopProducts.emplace(tier.GetProductId(), product).second)
                    eng::logError("PS: two products share the store's " + tier.GetProductId());
}

const ShopProductSettings* PurchaseInfo::FindProduct(std::string_view storeProductId) const
{
    const auto found = m_ShopProducts.find(storeProductId);
    return found == m_ShopProducts.end() ? nullptr : found->second.GetSettings();
}

// --- buying

eng::Task<PurchaseInfo::Answer> PurchaseInfo::Buy(std::string storeProductId, ShopProductSettingsId product)
{
    if (m_Buyers.contains(storeProductId))
        co_return Answer{PurchaseStatus::Failed};
    UserData<ShopUserData>().AddTransaction(storeProductId, product);
    UserData<ShopUserData>().Save();
    const eng::Task<Answer> asked = m_Buyers[storeProductId].task(); // cancelled when the game ends
    Service<IStoreWrapper>().PurchaseProduct(storeProductId);
    const Answer answer = co_await asked;
    if (answer.Status != PurchaseStatus::Success) {
        UserData<ShopUserData>().RemoveTransaction(storeProductId, ProductTransStatus::Requested);
        UserData<ShopUserData>().Save();
    }
    co_return answer;
}

std::optional<RewardInfo> PurchaseInfo::Deliver(
    std::string_view storeProductId, const std::function<void()>& mark)
{
    const ShopProductSettings* product = FindProduct(storeProductId);
    if (!product || !UserData<ShopUserData>().IsOwed(storeProductId))
        return std::nullopt;
    return DeliverProduct(Context(), *product, {}, [&] {
        UserData<ShopUserData>().RemoveTransaction(storeProductId, ProductTransStatus::BuySuccess);
        if (mark)
            mark();
    });
}

void PurchaseInfo::TellBuyer(std::string_view storeProductId, Answer answer)
{
    if (const auto buyer = m_Buyers.find(storeProductId); buyer != m_Buyers.end())
        m_Buyers.extract(buyer).mapped().succeed(answer); // first out: it may buy again at once
    else if (answer.Status != PurchaseStatus::Deferred)
        DeliverSoon();
}

/// The command that does it listens to the scenery's show event.
void PurchaseInfo::DeliverSoon()
{
    Service<ICommandService>().ProcessShowEventAgain(
        Settings<ShopCommonSetting>().ProcessInAppPurchaseScenery);
}

// --- what the store says

bool PurchaseInfo::ContainsTransaction(PurchaseStore store, std::string_view transId) const
{
    return UserData<PurchasesRecordData>().ContainsTransaction(store, transId);
}

PurchaseKind PurchaseInfo::OnProductPurchased(ProductRecord record, bool isDuplicate)
{
    auto& shopUserData = UserData<ShopUserData>();
    const std::string storeProductId = record.m_ProductId;
    const ShopProductSettings* product = FindProduct(storeProductId);
    if (!product)
        throw eng::Error(eng::ErrorKind::InvalidData, "Missing settings for store product " + storeProductId);
    record.m_IsStoreReward = product->m_IsStoreReward;
    record.m_PurchasePriceUsd = product->GetPriceTier(storeProductId)->EditorPriceUSD;
    if (!shopUserData.SetFinishTransaction(storeProductId, ProductTransStatus::BuySuccess))
        shopUserData.AddOwed(storeProductId, ShopProductSettingsId(*product));
    if (record.m_IsStoreReward && !isDuplicate)
        Service<IEconomyAnalytics>().StoreRewardReceived(
            product->GetName(), storeProductId, eng::nameOf(record.m_Store));
    UserData<PurchasesRecordData>().AddRecord(std::move(record));
    shopUserData.Save();
    if (!product->m_IsStoreReward)
        Service<IAdvertisementService>().RefreshOfferWallUserTags();
    TellBuyer(storeProductId, {PurchaseStatus::Success, isDuplicate});
    return isDuplicate             ? PurchaseKind::Duplicate
        : product->m_IsStoreReward ? PurchaseKind::Present
                                   : PurchaseKind::Paid;
}

void PurchaseInfo::OnPurchaseEnded(std::string_view storeProductId, PurchaseStatus status)
{
    if (status == PurchaseStatus::Failed && !m_Buyers.contains(storeProductId)
        && UserData<ShopUserData>().SetFinishTransaction(storeProductId, ProductTransStatus::BuyFailed))
        UserData<ShopUserData>().Save(); // the player who asked for it hears it later
    TellBuyer(storeProductId, {status});
}

void PurchaseInfo::OnNonConsumablesFetched(PurchaseStore store, const std::vector<std::string>& storeIds)
{
    auto& shopUserData = UserData<ShopUserData>();
    for (const ProductRecord& record : UserData<PurchasesRecordData>().GetNonConsumables(store)) {
        const ShopProductSettings* product = FindProduct(record.m_ProductId);
        const bool isOwed = shopUserData.IsOwed(record.m_ProductId);
        if (std::ranges::count(storeIds, record.m_StoreId) > 0) {
            if (product && !isOwed)
                GiveMissingGoods(Context(), *product);
            continue;
        }
        UserData<PurchasesRecordData>().RemoveRecord(record.m_TransId); // the player has got the money back
        if (isOwed)
            shopUserData.RemoveTransaction(record.m_ProductId, ProductTransStatus::BuySuccess);
        else if (product)
            TakeBackGoods(Context(), *product, record.Time);
    }
    shopUserData.Save();
    Service<IPurchaseService>().ProductsChanged.tell();
}

} // namespace Corvane
