#include "shop/PurchaseRequest.h"

#include "ads/IAdvertisementService.h"
#include "inbox/IDeviceNotificationService.h"
#include "inventory/Exchange.h"
#include "inventory/IInventoryController.h"
#include "shop/ShopCommonSetting.h"
#include "shop/ShopUserData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

bool IsAdsFreeItemAvailable(IContext& context, const ShopProductPriceTier& priceTier)
{
    if (!priceTier.AdsFreePriceItem.IsValid())
        return false;
    const bool areTickets = context.Settings().Require<ShopCommonSetting>()->m_UseAdsFreeAsTickets;
    return context.Services().Require<IInventoryController>()->HasEnoughItems(
        {{priceTier.AdsFreePriceItem, areTickets ? priceTier.AdsFreeItemCount : 0}});
}

PurchaseRequest::PurchaseRequest(
    IContext& context, const ShopProductSettings& product, const ShopProductPriceTier& priceTier)
    : m_Context(context)
    , m_Product(product)
    , m_PriceTier(priceTier)
    , m_CommonSetting(*context.Settings().Require<ShopCommonSetting>())
    , m_ShopUserData(*context.UserData().Require<ShopUserData>())
{
}

eng::Task<PurchaseStatus> PurchaseRequest::Process()
{
    if (!m_Context.Services().Require<IInventoryController>()->HasEnoughItems(GetPrice()))
        co_return PurchaseStatus::Failed; // before a video that would be watched for nothing
    auto& ads = *m_Context.Services().Require<IAdvertisementService>();
    const bool replacesVideo = m_PriceTier.NeedsVideo() && IsAdsFreeItemAvailable(m_Context, m_PriceTier);
    if (m_PriceTier.PriceType() == PriceType::InAppPurchase)
        co_return co_await ProcessInAppPurchase();
    if (m_PriceTier.PriceType() == PriceType::OfferWall
        && !co_await ads.ShowOfferWall(m_PriceTier.OfferWallAction))
        co_return PurchaseStatus::Failed;
    if (m_PriceTier.NeedsVideo() && !replacesVideo && !co_await ads.Show(m_PriceTier.AdsRewardedAction))
        co_return PurchaseStatus::Failed;
    if (!Deliver())
        co_return PurchaseStatus::Failed;
    if (replacesVideo) // it counts as seen
        Messages::Publish(AdvertisementMessages::ADS_SEEN_ACTION, m_PriceTier.AdsRewardedAction);
    co_return PurchaseStatus::Success;
}

eng::Task<PurchaseStatus> PurchaseRequest::ProcessInAppPurchase()
{
    const std::string& storeId = m_PriceTier.GetProductId();
    m_ShopUserData.AddTransaction(storeId, ShopProductSettingsId(m_Product));
    m_ShopUserData.Save();
    // When this fails the request stays: the player may have paid, and the store tells us later.
    const PurchaseStatus status
        = co_await m_Context.Services().Require<IStoreWrapper>()->PurchaseProduct(storeId);
    if (status == PurchaseStatus::Success && !Deliver()) {
        m_ShopUserData.SetFinishTransaction(storeId, ProductTransStatus::BuySuccess); // it's owed
        m_ShopUserData.Save();
        co_return PurchaseStatus::Deferred;
    }
    if (status != PurchaseStatus::Success) {
        m_ShopUserData.RemoveTransaction(storeId, ProductTransStatus::Requested);
        m_ShopUserData.Save();
    }
    co_return status;
}

ItemList PurchaseRequest::GetPrice() const
{
    ItemList price = m_PriceTier.NeedsItems() ? m_PriceTier.PriceItems : ItemList();
    if (m_PriceTier.NeedsVideo() && m_CommonSetting.m_UseAdsFreeAsTickets && m_PriceTier.AdsFreeItemCount > 0
        && IsAdsFreeItemAvailable(m_Context, m_PriceTier))
        price.emplace_back(m_PriceTier.AdsFreePriceItem, m_PriceTier.AdsFreeItemCount);
    return price;
}

bool PurchaseRequest::Deliver()
{
    const auto reward = Exchange(m_Context, GetPrice(), m_Product.GetRewards(), m_Product.InventorySource);
    if (!reward)
        return false;
    m_Reward = *reward;
    CountTier();
    if (m_PriceTier.PriceType() == PriceType::InAppPurchase)
        m_ShopUserData.RemoveTransaction(m_PriceTier.GetProductId(), ProductTransStatus::Requested);
    m_ShopUserData.Save();
    if (m_Product.NoAdsReward)
        m_Context.Services().Require<IAdvertisementService>()->SetNoAds(m_Product.NoAdsTimeOut);
    return true;
}

void PurchaseRequest::CountTier()
{
    if (m_Product.IsPreferred(m_PriceTier) || m_PriceTier.IsAlwaysReady())
        return;
    const eng::TimeSpan offset = m_Product.ResetTimeOffsetToTier1;
    if (!m_Product.UnlockNextDay && offset < eng::TimeSpan::ofSeconds(1))
        return; // its prices never move on
    const auto& time = *m_Context.Services().Require<ITimeService>();
    const eng::DateTime start
        = m_Product.UnlockNextDay ? time.Now().date() + eng::TimeSpan::ofDays(1) : time.Now();
    const int count = m_ShopUserData.AddProductTimeToUnlock(ShopProductSettingsId(m_Product), start + offset);
    if (count == 1 && m_Product.HasNotification)
        m_Context.Services().Require<IDeviceNotificationService>()->CreateNotification(
            m_Product.NotificationSettingId, start + offset - time.TimeZoneOffset());
}

} // namespace Corvane
