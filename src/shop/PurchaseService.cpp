#include "shop/PurchaseService.h"

#include "ads/IAdvertisementService.h"
#include "ads/offerwall/OfferWallSettings.h"
#include "core/ICrashService.h"
#include "engine/tasks/Wait.h"
#include "engine/text/PlayerFormat.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "shop/PurchaseRequest.h"
#include "shop/PurchaseScreens.h"
#include "shop/ShopCommonSetting.h"
#include "shop/ShopUserData.h"
#include "shop/store/PurchaseInfo.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/TimeService.h"

namespace Corvane {

namespace {

const RegisterService<PurchaseService> Registered;

} // namespace

// --- prices

void PurchaseService::OnSlowUpdate(float)
{
    if (UserData<ShopUserData>().EndCycles(Service<ITimeService>().Now()))
        TellChange();
}

const ShopProductSettings* PurchaseService::FindOnSale(const ShopProductSettingsId& product) const
{
    const ShopProductSettings* settings = product.IsEmpty() ? nullptr : product.GetSettings();
    if (!settings)
        eng::logError("PS: there is no product " + product.ToString());
    return settings && settings->ProductEnabled && !settings->m_IsStoreReward ? settings : nullptr;
}

int PurchaseService::GetBought(const ShopProductSettingsId& product) const
{
    return UserData<ShopUserData>().GetNumberOfBoughtPriceTiers(product, Service<ITimeService>().Now());
}

bool PurchaseService::IsOffered(const ShopProductSettingsId& product) const
{
    const ShopProductPriceTier* tier = GetPriceInfo(product);
    return tier && IsTrue(product->m_AvailabilityCondition.get(), Context())
        && (tier->PriceType() != PriceType::InAppPurchase || IsInStore(*tier));
}

ProductOffer PurchaseService::CanBuyProduct(const ShopProductSettingsId& product, Videos videos) const
{
    const ShopProductSettings* settings = FindOnSale(product);
    if (!settings || !IsTrue(settings->m_AvailabilityCondition.get(), Context()))
        return {};
    if (settings->m_HasPreferredPriceTier && CanBuyPriceTier(settings->m_PreferredPriceTier, videos))
        return {&settings->m_PreferredPriceTier, {}};
    const int bought = GetBought(product);
    const ShopProductPriceTier* tier = settings->GetPriceTier(bought);
    if (!tier)
        return {nullptr, UserData<ShopUserData>().GetResetTime(product)};
    return {CanBuyPriceTier(*tier, videos) ? tier : nullptr, {}};
}

const ShopProductPriceTier* PurchaseService::GetPriceInfo(const ShopProductSettingsId& product) const
{
    const ShopProductSettings* settings = FindOnSale(product);
    if (!settings)
        return nullptr;
    if (settings->m_HasPreferredPriceTier && CanBuyPriceTier(settings->m_PreferredPriceTier, Videos::Ready))
        return &settings->m_PreferredPriceTier;
    const int last = settings->GetPriceTiersCount() - 1;
    return last < 0 ? nullptr : settings->GetPriceTier(std::min(GetBought(product), last));
}

PriceTierProgress PurchaseService::GetNumberOfPriceTiers(const ShopProductSettingsId& product) const
{
    const ShopProductPriceTier* tier = GetPriceInfo(product);
    if (!tier || tier->IsAlwaysReady() || product->IsPreferred(*tier))
        return {};
    return {GetBought(product), product->GetPriceTiersCount()};
}

bool PurchaseService::IsUnderWay(const ShopProductSettingsId& product) const
{
    const ShopProductPriceTier* tier = GetPriceInfo(product);
    return tier && tier->PriceType() == PriceType::InAppPurchase
        && Service<PurchaseInfo>().IsUnderWay(tier->GetProductId());
}

bool PurchaseService::IsInStore(const ShopProductPriceTier& tier) const
{
    return Settings<ShopCommonSetting>().m_PurchasingEnabled
        && Service<IStoreWrapper>().CanBuyProduct(tier.GetProductId());
}

bool PurchaseService::CanBuyPriceTier(const ShopProductPriceTier& tier, Videos videos) const
{
    if (tier.NeedsItems() && !Service<IInventoryController>().HasEnoughItems(tier.PriceItems))
        return false;
    auto& ads = Service<IAdvertisementService>();
    switch (tier.PriceType()) {
    case PriceType::Free:
    case PriceType::InventoryItem:
        return true;
    case PriceType::InAppPurchase:
        return IsInStore(tier) && !Service<PurchaseInfo>().IsUnderWay(tier.GetProductId());
    case PriceType::RewardedVideo:
    case PriceType::InventoryItemAndRewardedVideo:
        return IsAdsFreeItemAvailable(Context(), tier) || videos == Videos::Assumed
            || ads.IsVideoAvailable(tier.AdsRewardedAction);
    case PriceType::OfferWall:
        return ads.IsOfferWallAvailable(tier.OfferWallAction);
    }
    return false;
}

void PurchaseService::SetProductPriceTier(
    const ShopProductSettingsId& product, int tier, eng::DateTime endTime)
{
    if (!product.IsValid())
        return;
    UserData<ShopUserData>().SetProductPriceTier(product, tier, endTime, Service<ITimeService>().Now());
    TellChange();
}

void PurchaseService::RemoveProductTierResetTime(const ShopProductSettingsId& product)
{
    if (!product.IsValid())
        return;
    UserData<ShopUserData>().RemoveProductTierResetTime(product);
    TellChange();
}

IPurchaseService::PriceLabel PurchaseService::GetPriceLabel(const ShopProductSettingsId& product) const
{
    const auto& commonSetting = Settings<ShopCommonSetting>();
    const eng::DateTime back = CanBuyProduct(product, Videos::Assumed).ResetTime;
    if (back != eng::DateTime::min())
        return {commonSetting.SoldOutIcon,
            Service<ITimeService>().GetLocalizedTime(back - Service<ITimeService>().Now())};
    const ShopProductPriceTier* tier = GetPriceInfo(product);
    if (!tier)
        return {};
    if (tier->NeedsVideo()) {
        const bool isSpared = IsAdsFreeItemAvailable(Context(), *tier);
        const LocalizedTermId& text = tier->OverrideAdButtonText ? tier->AdButtonText
            : isSpared                                           ? commonSetting.FreeText
                                                                 : commonSetting.RewardedVideoText;
        return {isSpared ? tier->AdsFreePriceItem->ItemIcon() : commonSetting.RewardedVideoIcon,
            text.GetTranslation()};
    }
    if (tier->NeedsItems() && !tier->PriceItems.empty())
        return PriceLabel(tier->PriceItems.front());
    if (IsUnderWay(product))
        return {commonSetting.SoldOutIcon, commonSetting.UnderWayText.GetTranslation()};
    if (tier->PriceType() == PriceType::InAppPurchase) {
        const std::string price = Service<IStoreWrapper>().GetStorePrice(tier->GetProductId());
        return {{}, price.empty() ? commonSetting.AwaitedPriceText.GetTranslation() : price};
    }
    if (tier->PriceType() == PriceType::OfferWall)
        return {{}, tier->OfferWallAction->BuyButtonText.GetTranslation()};
    return {{}, commonSetting.FreeText.GetTranslation()};
}

std::vector<IPurchaseService::PriceLabel> PurchaseService::GetPriceLabels(
    const ShopProductSettingsId& product) const
{
    const ShopProductPriceTier* tier = GetPriceInfo(product);
    const bool isSoldOut = CanBuyProduct(product, Videos::Assumed).ResetTime != eng::DateTime::min();
    std::vector<PriceLabel> labels;
    if (tier && tier->NeedsItems() && !isSoldOut)
        for (const InventoryItemCreateData& item : tier->PriceItems)
            labels.emplace_back(item);
    if (labels.empty() || tier->NeedsVideo())
        labels.push_back(GetPriceLabel(product));
    return labels;
}

void PurchaseService::TellChange()
{
    ++m_Changes;
    if (!std::exchange(m_IsChangeDue, true))
        eng::detach(TellChangeSoon());
}

eng::Task<> PurchaseService::TellChangeSoon()
{
    co_await eng::next(eng::FramePoint::Late, eng::life(lifeMark()));
    m_IsChangeDue = false;
    ProductsChanged.tell();
}

// --- buying

eng::Task<IPurchaseService::Purchase> PurchaseService::Pay(
    ShopProductSettingsId product, const ShopProductPriceTier* tier, eng::Callback<> give)
{
    if (tier->PriceType() == PriceType::InAppPurchase) // what is bought for some days shall last so long
        co_await Service<TimeService>().AskUnlessKnown();
    if (!IsTrue(product->m_AvailabilityCondition.get(), Context())) // it ended while the player was asked
        co_return Purchase{PurchaseStatus::Failed, {}};
    PurchaseRequest request(Context(), *product, *tier, give);
    PurchaseStatus status = PurchaseStatus::Failed;
    try {
        status = co_await request.Process();
    } catch (...) {
        if (eng::isCancelled(std::current_exception()))
            throw; // the game ends; what was paid is delivered with the next start
        Service<ICrashService>().LogException(std::current_exception(), "paying for " + product.ToString());
    }
    co_return Purchase{status, request.Reward()};
}

eng::Task<IPurchaseService::Purchase> PurchaseService::ProcessPurchase(
    ShopProductSettingsId product, const ShopProductPriceTier* priceTier)
{
    const ShopProductSettings* settings = FindOnSale(product);
    if (!settings || !CanBuyPriceTier(*priceTier, Videos::Assumed))
        co_return Purchase{PurchaseStatus::Failed, {}};
    if (!m_PurchaseRequests.insert(product.GetGuid()).second)
        co_return Purchase();
    const eng::Subscription running([this, product] { m_PurchaseRequests.erase(product.GetGuid()); });
    const Purchase purchase = co_await Pay(product, priceTier, {});
    TellOutcome(product, *priceTier, purchase.Status);
    co_return purchase;
}

bool PurchaseService::IsConfirmationWanted(const ItemList& price) const
{
    const auto& always = Settings<ShopCommonSetting>().m_AlwaysConfirmed;
    return Settings<ShopCommonSetting>().m_ShowConfirmation
        && (UserData<ShopUserData>().IsShowConfirmationEnabled()
            || std::ranges::any_of(price, [&](const InventoryItemCreateData& part) {
                   return std::ranges::find(always, part.Sid) != always.end();
               }));
}

eng::Task<bool> PurchaseService::Confirm(ItemList price, std::string what, Question question) const
{
    if (price.empty() || (question == Question::AsChosen && !IsConfirmationWanted(price)))
        co_return true;
    const auto& common = Settings<ShopCommonSetting>();
    std::string items;
    for (const InventoryItemCreateData& part : price) {
        const bool hasPlural = part.Sid == Settings<ItemSettingsCollection>().CoinID
            || std::ranges::find(common.m_AlwaysConfirmed, part.Sid) != common.m_AlwaysConfirmed.end();
        items += (items.empty() ? "" : ", ") + eng::countForPlayer(part.Count) + (hasPlural ? " " : " × ")
            + part.Sid->GetItemName();
    }
    co_return co_await AskPlayer(Service<ISceneryService>(),
        Settings<GameScenerySettingCollection>().ConfirmDefaultButtonsScenery,
        what.empty() ? Settings<ShopCommonSetting>().SpendText.GetTranslationFormatted(items)
                     : Settings<ShopCommonSetting>().SpendForText.GetTranslationFormatted(what, items));
}

eng::Task<PurchaseStatus> PurchaseService::BuyShopProduct(ShopProductSettingsId product, ProductUse use)
{
    const ShopProductPriceTier* tier = CanBuyProduct(product, Videos::Ready).Tier;
    if (!tier)
        co_return PurchaseStatus::Failed;
    if (!m_PurchaseRequests.insert(product.GetGuid()).second)
        co_return PurchaseStatus::None;
    const eng::Subscription running([this, product] { m_PurchaseRequests.erase(product.GetGuid()); });

    Purchase purchase;
    PurchaseScreens screens(Context(), *product, *tier);
    try {
        co_await screens.OfferBeforePurchase();
        if (co_await screens.Confirm(use)) {
            eng::Subscription blocked = Service<IInputBlockingService>().Block();
            eng::Subscription wait = co_await screens.WaitForStore();
            purchase = co_await Pay(product, tier, use.Give);
            blocked.end();
            co_await screens.ShowOutcome(purchase.Status, purchase.Reward, std::move(wait));
        }
    } catch (...) { // a screen's failure doesn't undo what was bought
        if (purchase.Status == PurchaseStatus::None && eng::isCancelled(std::current_exception()))
            throw; // the game ends
        Service<ICrashService>().LogException(std::current_exception(), "buying " + product.ToString());
        if (purchase.Status == PurchaseStatus::None) { // the player couldn't be asked
            purchase.Status = PurchaseStatus::Failed;
            screens.ShowFailure(purchase.Status);
        }
    }
    TellOutcome(product, *tier, purchase.Status);
    co_return purchase.Status;
}

void PurchaseService::TellOutcome(
    const ShopProductSettingsId& product, const ShopProductPriceTier& tier, PurchaseStatus status)
{
    Messages::Publish(PurchaseMessages::PURCHASES_UPDATED, tier, status);
    Messages::Publish(PurchaseMessages::PURCHASES_UPDATED_PRODUCT, product, tier, status);
    TellChange();
}

} // namespace Corvane
