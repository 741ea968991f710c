/*
 * Shows the player what surrounds a purchase: an offer before a video, the question whether they
 * are sure, a cover while something outside the game is awaited, and the outcome. Confirm may
 * leave its screen open, held by m_Confirmation, and WaitForStore hands its cover to the caller;
 * ShowOutcome ends both once its own screen stands in front. An empty scenery in the settings
 * leaves out the question, the reward or the failure message.
 */
#include "shop/PurchaseScreens.h"

#include "engine/tasks/Wait.h"
#include "framework/commands/ICommandService.h"
#include "shop/PurchaseRequest.h"
#include "shop/ShopCommonSetting.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/SceneryCover.h"

#include <algorithm>

namespace Corvane {

PurchaseScreens::PurchaseScreens(
    IContext& context, const ShopProductSettings& product, const ShopProductPriceTier& priceTier)
    : m_Context(context)
    , m_Product(product)
    , m_PriceTier(priceTier)
    , m_CommonSetting(*context.Settings().Require<ShopCommonSetting>())
    , m_SceneryService(context.Service<ISceneryService>())
{
}

eng::Task<> PurchaseScreens::OfferBeforePurchase()
{
    if (!m_PriceTier.NeedsVideo()
        || std::ranges::count(m_CommonSetting.m_DeniedItemsForOffer, m_PriceTier.AdsFreePriceItem) > 0)
        co_return;
    // The common offer goes first. The product's own is taken only if there is no common one and
    // m_TCB is set.
    CommandEventId offer = m_CommonSetting.m_GlobalOfferForRewardedVideo;
    if (!offer.IsValid() && m_Product.m_TCB)
        offer = m_Product.m_CBE;
    if (offer.IsValid())
        co_await m_Context.Service<ICommandService>().TryExecuteFirstCommand(offer);
}

// --- being sure

bool PurchaseScreens::IsConfirmationWanted(Question question) const
{
    // The tier, the product and the common settings can each rule the question out, even for
    // Question::Always, which only passes over the player's own switch. A price without items is
    // handed on as an empty list.
    return m_PriceTier.m_AllowsConfirmation && m_Product.m_ShowConfirmation
        && m_CommonSetting.m_ShowConfirmation
        && std::ranges::count(m_CommonSetting.m_DisableShowConfirmationByPriceType, m_PriceTier.PriceType())
        == 0
        && (question == Question::Always
            || m_Context.Service<IPurchaseService>().IsConfirmationWanted(
                m_PriceTier.NeedsItems() ? m_PriceTier.PriceItems : ItemList()))
        && !m_CommonSetting.BuyProductConfirmationScreen.IsEmpty();
}

eng::Task<bool> PurchaseScreens::Confirm(ProductUse use)
{
    if (!IsConfirmationWanted(use.Asks))
        co_return true;
    const auto question = std::make_shared<PurchaseQuestion>();
    question->Product = m_Product;
    question->Use = std::move(use);
    question->Price = m_Context.Service<IPurchaseService>().GetPriceLabels(m_Product);
    SceneryData data;
    data.Add(question);
    const ScenerySettingId scenery = m_CommonSetting.BuyProductConfirmationScreen;
    const eng::Task<ScreenView*> hidden = m_SceneryService.Show(scenery, data).WaitForHide();
    // There are two ways out: an answer, which may come while the screen is still up, or a screen
    // that has closed. The question is shared with the screen, so that its answer can be read
    // here.
    co_await eng::until([question, hidden] { return question->Buys || !hidden.pending(); });
    if (!hidden.pending())
        co_await hidden; // fails if nobody could be asked
    // The screen isn't closed here: it stays until this subscription ends, and is closed then
    // unless it has gone by itself. The lambda holds the service rather than `this`, so it doesn't
    // depend on this object.
    m_Confirmation = eng::Subscription([&sceneries = m_SceneryService, scenery, hidden] {
        if (hidden.pending())
            eng::detach(sceneries.Close(scenery));
    });
    // A screen that was closed without an answer counts as no.
    co_return question->Buys.value_or(false);
}

// --- paying

eng::Task<eng::Subscription> PurchaseScreens::WaitForStore()
{
    // An item that replaces the video makes this a payment within the game, so the waiting scenery
    // isn't used. Money, offer walls and videos that must be watched do get it.
    const bool isPaidHere = m_PriceTier.PriceType() == PriceType::Free
        || m_PriceTier.PriceType() == PriceType::InventoryItem
        || (m_PriceTier.NeedsVideo() && IsAdsFreeItemAvailable(m_Context, m_PriceTier));
    return ShowCover(m_SceneryService, isPaidHere ? ScenerySettingId() : m_CommonSetting.WaitForStoreScenery);
}

// --- what came of it

std::optional<ShowSceneryOperation> PurchaseScreens::ShowReward(const RewardInfo& reward)
{
    const bool isForMoney = m_PriceTier.PriceType() == PriceType::InAppPurchase;
    // The product's override wins even when it is empty: then no reward is shown, whatever the
    // common settings hold.
    const ScenerySettingId& scenery = m_Product.OverrideRewardScenery ? m_Product.RewardSceneryOverride
        : isForMoney                                                  ? m_CommonSetting.TreasureScenery
                                                                      : m_CommonSetting.RewardScenery;
    if (!m_Product.m_ShowRewardScreen || scenery.IsEmpty())
        return std::nullopt;
    return m_SceneryService.Show(scenery, {reward, BoughtProduct(m_Product)});
}

std::optional<ShowSceneryOperation> PurchaseScreens::ShowFailure(PurchaseStatus status)
{
    const bool hasChangedTheirMind = status == PurchaseStatus::None;
    if (hasChangedTheirMind || m_CommonSetting.OkDialog.IsEmpty())
        return std::nullopt;
    // These two have texts of their own because the product may still come by itself, which
    // "failed" would deny.
    const LocalizedTermId& text = status == PurchaseStatus::TimedOut ? m_CommonSetting.PurchaseTimedOutText
        : status == PurchaseStatus::Deferred                         ? m_CommonSetting.PurchaseDeferredText
                                                                     : m_CommonSetting.PurchaseFailedText;
    return m_SceneryService.Show(m_CommonSetting.OkDialog, {InfoScreenData(text)});
}

eng::Task<> PurchaseScreens::ShowOutcome(PurchaseStatus status, RewardInfo reward, eng::Subscription wait)
{
    const bool success = status == PurchaseStatus::Success;
    if (const auto shown = success ? ShowReward(reward) : ShowFailure(status)) {
        // The cover and the question go only when the new screen is up; ended earlier, they would
        // bare what lies beneath them for a moment.
        co_await shown->WaitForShow();
        wait.end(); // beneath it
        m_Confirmation.end();
        co_await shown->WaitForHide();
    }
    // Needed where no screen was shown. After a shown one both are ended a second time, so end()
    // has to bear that.
    wait.end();
    m_Confirmation.end();
    if (success)
        co_await PostProcess({reward});
}

eng::Task<> PurchaseScreens::PostProcess(std::vector<RewardInfo> rewards)
{
    // Each step is awaited before the next one starts: first those that get the product, then the
    // two chains that get the rewards, m_PRPP before m_RPP.
    for (const auto& next : m_CommonSetting.m_PBPP)
        co_await next->ProcessReward(m_Context, ShopProductSettingsId(m_Product));
    for (const auto* chain : {&m_CommonSetting.m_PRPP, &m_CommonSetting.m_RPP})
        for (const auto& next : *chain)
            co_await next->ProcessReward(m_Context, rewards);
}

} // namespace Corvane
