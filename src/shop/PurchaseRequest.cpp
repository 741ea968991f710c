/*
 * Takes a purchase from its price to the delivered goods. Process checks that the player can pay
 * and then goes one of two ways: a payment with money waits for the store through PurchaseInfo,
 * while any other price passes its offer wall or video and is exchanged in Deliver. Both ways lead
 * to Mark, which runs within the delivery, counts the purchase and calls the buyer's callback.
 */
#include "shop/PurchaseRequest.h"

#include "ads/IAdvertisementService.h"
#include "inbox/IDeviceNotificationService.h"
#include "inventory/IInventoryController.h"
#include "shop/ProductDelivery.h"
#include "shop/ShopCommonSetting.h"
#include "shop/ShopUserData.h"
#include "shop/store/PurchaseInfo.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

bool IsAdsFreeItemAvailable(IContext& context, const ShopProductPriceTier& priceTier)
{
    if (!priceTier.AdsFreePriceItem.IsValid())
        return false;
    // As tickets, an AdsFreeItemCount of 3 asks for 3 items, and a count of 0 still asks for 1.
    // Otherwise owning a single one is enough, and GetPrice doesn't take it.
    const bool areTickets = context.Settings().Require<ShopCommonSetting>()->m_UseAdsFreeAsTickets;
    const int needed = areTickets ? std::max(priceTier.AdsFreeItemCount, 1) : 1;
    return context.Service<IInventoryController>().HasEnoughItems({{priceTier.AdsFreePriceItem, needed}});
}

PurchaseRequest::PurchaseRequest(IContext& context, const ShopProductSettings& product,
    const ShopProductPriceTier& priceTier, const eng::Callback<>& give)
    : m_Context(context)
    , m_Product(product)
    , m_PriceTier(priceTier)
    , m_CommonSetting(*context.Settings().Require<ShopCommonSetting>())
    , m_ShopUserData(*context.UserData().Require<ShopUserData>())
    , m_Give(give)
{
}

eng::Task<PurchaseStatus> PurchaseRequest::Process()
{
    if (m_Give.isGone() || !m_Context.Service<IInventoryController>().HasEnoughItems(GetPrice()))
        co_return PurchaseStatus::Failed; // before a video that would be watched for nothing
    auto& ads = m_Context.Service<IAdvertisementService>();
    // Decided before Deliver, which may use up the tickets: asked afterwards, the answer could be
    // no, and the video wouldn't be told as seen.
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
    auto& purchases = m_Context.Service<PurchaseInfo>();
    const PurchaseStatus answer = co_await purchases.Buy(storeId, ShopProductSettingsId(m_Product));
    if (answer != PurchaseStatus::Success)
        co_return answer;
    // This doesn't go through Deliver() of this class, which refuses once the owner of m_Give is
    // gone: here the money has been paid already.
    const auto reward = purchases.Deliver(storeId, [this] { Mark(); });
    if (!reward)
        co_return PurchaseStatus::Deferred; // it stays owed
    m_Reward = *reward;
    co_return PurchaseStatus::Success;
}

ItemList PurchaseRequest::GetPrice() const
{
    ItemList price = m_PriceTier.NeedsItems() ? m_PriceTier.PriceItems : ItemList();
    // Tickets come on top of the tier's own items. With a count of 0 none are added, though the
    // player must still own one to skip the video.
    if (m_PriceTier.NeedsVideo() && m_CommonSetting.m_UseAdsFreeAsTickets && m_PriceTier.AdsFreeItemCount > 0
        && IsAdsFreeItemAvailable(m_Context, m_PriceTier))
        price.emplace_back(m_PriceTier.AdsFreePriceItem, m_PriceTier.AdsFreeItemCount);
    return price;
}

bool PurchaseRequest::Deliver()
{
    // Asked again, because the owner may have gone while an offer wall or a video was shown.
    if (m_Give.isGone())
        return false;
    const auto reward = DeliverProduct(m_Context, {m_Product, m_PriceTier, GetPrice()}, [this] { Mark(); });
    if (!reward)
        return false;
    m_Reward = *reward;
    return true;
}

void PurchaseRequest::Mark()
{
    CountTier();
    // After a payment with money the owner may be gone by now. The purchase is counted all the
    // same, and only the call is left out.
    if (m_Give && !m_Give.isGone())
        m_Give();
}

void PurchaseRequest::CountTier()
{
    if (m_Product.IsPreferred(m_PriceTier) || m_PriceTier.IsAlwaysReady())
        return;
    const eng::TimeSpan offset = m_Product.ResetTimeOffsetToTier1;
    if (!m_Product.UnlockNextDay && offset < eng::TimeSpan::ofSeconds(1))
        return; // its prices never move on
    const auto& time = m_Context.Service<ITimeService>();
    // Bought at 15:00 with an offset of 2 hours, the time that is stored is 02:00 tomorrow with
    // UnlockNextDay, and 17:00 today without it.
    const eng::DateTime start
        = m_Product.UnlockNextDay ? time.Now().date() + eng::TimeSpan::ofDays(1) : time.Now();
    const int count
        = m_ShopUserData.AddProductTimeToUnlock(ShopProductSettingsId(m_Product), start + offset, time.Now());
    // Only a purchase that brings the count to 1 sets the reminder; later ones leave it alone.
    if (count != 1 || !m_Product.HasNotification)
        return;
    auto& reminders = m_Context.Service<IDeviceNotificationService>();
    reminders.CancelNotifications(m_Product.NotificationSettingId); // of what the player has just taken
    // The time is local until here, so the zone's offset is taken away: 02:00 in a zone two hours
    // ahead becomes 00:00 UTC.
    reminders.CreateNotification(m_Product.NotificationSettingId, start + offset - time.TimeZoneOffset());
}

} // namespace Corvane
