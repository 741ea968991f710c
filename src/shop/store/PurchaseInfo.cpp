#include "shop/store/PurchaseInfo.h"

#include "ads/IAdvertisementService.h"
#include "ads/IEconomyAnalytics.h"
#include "framework/RegisterService.h"
#include "framework/commands/ICommandService.h"
#include "shop/IPurchaseService.h"
#include "shop/ProductDelivery.h"
#include "shop/PurchaseRequest.h"
#include "shop/ShopCommonSetting.h"
#include "shop/store/IBillingService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<PurchaseInfo> Registered;

} // namespace

void PurchaseInfo::OnStart(IContext& context)
{
    m_ShopProducts.clear();
    for (const bool isSold : {true, false}) // what isn't sold any more may have been paid for
        for (const ShopSettingCollection* collection : context.Settings().GetAll<ShopSettingCollection>())
            for (const ShopProductSettingsId& product : collection->GetAllSettingIds())
                for (const ShopProductPriceTier& tier : product->m_PriceTiers)
                    if (product->ProductEnabled == isSold && tier.PriceType() == PriceType::InAppPurchase
                        && !m_ShopProducts.emplace(tier.GetProductId(), product).second && isSold)
                        eng::logError("PS: two products share the store's " + tier.GetProductId());
}

void PurchaseInfo::OnFinish(IContext&)
{
    m_Buyer.reset();
    m_UnderWay.clear();
    m_Unseen.clear();
}

const ShopProductSettings* PurchaseInfo::FindProduct(std::string_view storeProductId) const
{
    const auto found = m_ShopProducts.find(storeProductId);
    return found == m_ShopProducts.end() ? nullptr : found->second.GetSettings();
}

const ShopProductSettings* PurchaseInfo::FindOnSale(std::string_view storeProductId) const
{
    const ShopProductSettings* product = FindProduct(storeProductId);
    return product && product->ProductEnabled ? product : nullptr;
}

// --- buying

eng::Task<PurchaseStatus> PurchaseInfo::Buy(std::string storeProductId, ShopProductSettingsId product)
{
    if (m_Buyer || IsUnderWay(storeProductId))
        co_return PurchaseStatus::Failed;
    UserData<ShopUserData>().AddTransaction(storeProductId, product);
    UserData<ShopUserData>().Save();
    const eng::Task<PurchaseStatus> asked
        = m_Buyer.emplace(storeProductId).Told.task(); // cancelled with the game
    Service<IStoreWrapper>().PurchaseProduct(storeProductId);
    co_return co_await asked;
}

void PurchaseInfo::OnSlowUpdate(float time)
{
    constexpr float Patience = 15; // seconds
    if (!m_Buyer || Service<IBillingService>().IsPageOpen())
        return;
    m_Buyer->Waited += time;
    if (m_Buyer->Waited >= Patience)
        OnPurchaseEnded(std::string(m_Buyer->StoreProductId), PurchaseStatus::TimedOut);
}

std::optional<RewardInfo> PurchaseInfo::Deliver(
    std::string_view storeProductId, const std::function<void()>& mark)
{
    const ShopProductSettings* product = FindProduct(storeProductId);
    const ProductTransaction* owed = UserData<ShopUserData>().FindOwed(storeProductId);
    if (!product || !owed)
        return std::nullopt;
    const Sale sale{*product, *product->GetPriceTier(storeProductId), {}, owed->IsDuplicate};
    return DeliverProduct(Context(), sale, [&] {
        UserData<ShopUserData>().RemoveTransaction(storeProductId, ProductTransStatus::BuySuccess);
        if (mark)
            mark();
    });
}

bool PurchaseInfo::IsAwaited(std::string_view storeProductId) const
{
    return m_Buyer && m_Buyer->StoreProductId == storeProductId;
}

void PurchaseInfo::TellBuyer(PurchaseStatus answer)
{
    std::exchange(m_Buyer, std::nullopt)->Told.succeed(answer); // first out: it may buy again at once
}

void PurchaseInfo::DeliverUnseen(const std::string& storeProductId)
{
    const std::optional<RewardInfo> reward = Deliver(storeProductId, [&] {
        const ShopProductSettings& product = *FindProduct(storeProductId);
        PurchaseRequest(Context(), product, *product.GetPriceTier(storeProductId)).CountTier();
    });
    if (!reward)
        return; // it stays owed
    m_Unseen.push_back({storeProductId, *reward});
    Messages::Publish(
        PurchaseMessages::PENDING_IAP_PROCESSED, ShopProductSettingsId(*FindProduct(storeProductId)));
    Service<IPurchaseService>().TellChange();
}

/// The command that hands over what came late listens to the scenery's show event; somebody who is there
/// already won't cause one.
void PurchaseInfo::GreetSoon()
{
    Service<ICommandService>().ProcessShowEventAgain(
        Settings<ShopCommonSetting>().ProcessInAppPurchaseScenery);
}

// --- what the store says

bool PurchaseInfo::ContainsTransaction(PurchaseStore store, std::string_view transId) const
{
    return UserData<PurchasesRecordData>().ContainsTransaction(store, transId);
}

std::vector<ProductRecord> PurchaseInfo::GetMissing(const PurchasesRecordData& other) const
{
    const PurchaseStore here = Service<IBillingService>().Store();
    std::vector<ProductRecord> missing = other.GetRecords();
    std::erase_if(missing, [&](const ProductRecord& record) {
        const bool isToldByStore = record.m_Type == StoreProductType::NonConsumable && record.m_Store == here
            && FindOnSale(record.m_ProductId);
        return isToldByStore || ContainsTransaction(record.m_Store, record.m_TransId);
    });
    return missing;
}

PurchaseKind PurchaseInfo::OnProductPurchased(ProductRecord record, bool isDuplicate)
{
    auto& shopUserData = UserData<ShopUserData>();
    const std::string storeProductId = record.m_ProductId;
    const ShopProductSettings* product = FindProduct(storeProductId);
    if (product) {
        record.m_IsStoreReward = product->m_IsStoreReward;
        record.m_PurchasePriceUsd = product->GetPriceTier(storeProductId)->EditorPriceUSD;
    } else if (!isDuplicate) { // the store keeps it, and can still give the money back
        throw eng::Error(eng::ErrorKind::InvalidData, "Missing settings for store product " + storeProductId);
    }
    const bool isPresent = record.m_IsStoreReward;
    if (record.m_Type == StoreProductType::NonConsumable) // nobody buys it twice without having given it back
        for (const ProductRecord& older : UserData<PurchasesRecordData>().GetNonConsumables(record.m_Store))
            if (older.m_StoreId == record.m_StoreId)
                OnMoneyGivenBack(older);
    const bool isOlder = Service<IStoreWrapper>().OwesAnswer(storeProductId); // than what is being bought
    if (!isOlder)
        shopUserData.RemoveTransaction(storeProductId, ProductTransStatus::Requested);
    shopUserData.AddOwed(
        storeProductId, product ? ShopProductSettingsId(*product) : ShopProductSettingsId(), isDuplicate);
    if (isPresent && !isDuplicate)
        Service<IEconomyAnalytics>().StoreRewardReceived(
            product->GetName(), storeProductId, eng::nameOf(record.m_Store));
    UserData<PurchasesRecordData>().AddRecord(std::move(record));
    shopUserData.Save();
    if (!isPresent)
        Service<IAdvertisementService>().RefreshOfferWallUserTags();
    const bool wasLeft = !isOlder && m_UnderWay.erase(storeProductId) > 0;
    if (!isOlder && IsAwaited(storeProductId)) {
        TellBuyer(PurchaseStatus::Success);
    } else {
        if (wasLeft)
            DeliverUnseen(storeProductId);
        GreetSoon();
    }
    Service<IPurchaseService>().TellChange();
    return isDuplicate ? PurchaseKind::Duplicate : isPresent ? PurchaseKind::Present : PurchaseKind::Paid;
}

void PurchaseInfo::OnPurchaseEnded(std::string_view storeProductId, PurchaseStatus status)
{
    auto& shopUserData = UserData<ShopUserData>();
    const bool isAwaited = IsAwaited(storeProductId);
    if (status == PurchaseStatus::TimedOut) {
        m_UnderWay.emplace(storeProductId);
    } else {
        if (const auto left = m_UnderWay.find(storeProductId); left != m_UnderWay.end())
            m_UnderWay.erase(left);
        if (status == PurchaseStatus::Failed && !isAwaited) // the player who asked for it hears it later
            shopUserData.SetFailed(storeProductId);
        else
            shopUserData.RemoveTransaction(storeProductId, ProductTransStatus::Requested);
        shopUserData.Save();
    }
    if (isAwaited)
        TellBuyer(status);
    else if (status == PurchaseStatus::Failed)
        GreetSoon();
    Service<IPurchaseService>().TellChange();
}

void PurchaseInfo::OnOrdersFetched(const std::set<std::string, std::less<>>& openProductIds)
{
    const auto underWay = m_UnderWay; // they leave it one by one
    for (const std::string& productId : underWay)
        if (!openProductIds.contains(productId))
            OnPurchaseEnded(productId, PurchaseStatus::None);
}

void PurchaseInfo::OnMoneyGivenBack(const ProductRecord& record)
{
    UserData<PurchasesRecordData>().RemoveRecord(record.m_TransId);
    if (UserData<ShopUserData>().FindOwed(record.m_ProductId))
        UserData<ShopUserData>().RemoveTransaction(record.m_ProductId, ProductTransStatus::BuySuccess);
    else if (const ShopProductSettings* product = FindProduct(record.m_ProductId)) {
        const bool isForGood = record.m_Type == StoreProductType::NonConsumable; // given anew each time
        TakeBackGoods(Context(), *product, isForGood ? Service<ITimeService>().Now() : record.Time);
    }
}

void PurchaseInfo::OnNonConsumablesFetched(PurchaseStore store, const std::vector<std::string>& storeIds)
{
    auto& shopUserData = UserData<ShopUserData>();
    for (const ProductRecord& record : UserData<PurchasesRecordData>().GetNonConsumables(store)) {
        const ShopProductSettings* product = FindOnSale(record.m_ProductId);
        if (!product)
            continue;
        if (std::ranges::count(storeIds, record.m_StoreId) == 0)
            OnMoneyGivenBack(record);
        else if (!shopUserData.FindOwed(record.m_ProductId))
            GiveMissingGoods(Context(), *product);
    }
    shopUserData.Save();
    Service<IPurchaseService>().TellChange();
}

} // namespace Corvane
