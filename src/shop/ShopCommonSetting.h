#pragma once

#include "engine/tasks/Task.h"
#include "framework/IContext.h"
#include "inventory/RewardInfo.h"
#include "shop/ShopIds.h"
#include "shop/ShopProductSettings.h"
#include "ui/UiIds.h"

namespace Corvane {

/// What else happens when the player has got something: the features that it belongs to bring these.
class IRewardPostProcess {
    DESCRIBED(IRewardPostProcess)
public:
    virtual ~IRewardPostProcess() = default;
    virtual eng::Task<> ProcessReward(IContext& context, std::vector<RewardInfo> rewards) const = 0;
};

/// The same for what was bought.
class IProductBuyPostProcess {
    DESCRIBED(IProductBuyPostProcess)
public:
    virtual ~IProductBuyPostProcess() = default;
    virtual eng::Task<> ProcessReward(IContext& context, ShopProductSettingsId product) const = 0;
};

struct ItemToProductSetup {
    DESCRIBED(ItemToProductSetup)
    FIELD(ItemSettingsID, ItemId);
    FIELD(ShopProductSettingsId, ProductId);
};

struct ItemToShopScenery {
    DESCRIBED(ItemToShopScenery)
    FIELD(ItemSettingsID, ItemId);
    FIELD(ScenerySettingId, SceneryId);
};

/// What everything that sells has in common.
class ShopCommonSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(ShopCommonSetting, SettingObject)
public:
    FIELD(bool, m_PurchasingEnabled) = true; // for money
    FIELD(std::unique_ptr<Condition>, ShopUnlockedCondition);
    FIELD(std::vector<ItemToProductSetup>, m_ItemsToProduct); // what to suggest who lacks an item
    FIELD(std::vector<ItemToShopScenery>, m_ItemToShopSceneries);

    FIELD(bool, m_ShowConfirmation) = true; // players may be asked whether they are sure
    FIELD(std::vector<PriceType>, m_DisableShowConfirmationByPriceType);
    FIELD(std::vector<ItemSettingsID>, m_AlwaysConfirmed); // also if the player doesn't want it elsewhere
    FIELD(bool, m_UseAdsFreeAsTickets) = false; // the items that replace a video are used up
    FIELD(CommandEventId, m_GlobalOfferForRewardedVideo); // what may be offered instead of a video
    FIELD(std::vector<ItemSettingsID>, m_DeniedItemsForOffer); // not for prices that these items replace

    FIELD(std::vector<std::unique_ptr<IProductBuyPostProcess>>, m_PBPP); // after a purchase, in this order
    FIELD(std::vector<std::unique_ptr<IRewardPostProcess>>, m_PRPP);
    FIELD(std::vector<std::unique_ptr<IRewardPostProcess>>, m_RPP);

    FIELD(ScenerySettingId, ShopScenery);
    FIELD(ScenerySettingId, BuyProductConfirmationScreen);
    FIELD(ScenerySettingId, WaitForStoreScenery);
    FIELD(ScenerySettingId, ProcessInAppPurchaseScenery); // where late purchases are handed over
    FIELD(eng::AssetAddress, SimulatedStoreWindow); // asks in place of a real store, with the next text
    FIELD(LocalizedTermId, SimulatedStoreText); // {0}: the price
    FIELD(ScenerySettingId, OkDialog);
    FIELD(ScenerySettingId, RewardScenery);
    FIELD(ScenerySettingId, TreasureScenery); // the same for what was paid with money
    FIELD(LocalizedTermId, PurchaseFailedText);
    FIELD(LocalizedTermId, PurchaseTimedOutText);
    FIELD(LocalizedTermId, PurchaseDeferredText);
    FIELD(LocalizedTermId, UnderWayText); // in place of a price, while its last order isn't over
    FIELD(LocalizedTermId, AwaitedPriceText); // in place of a price that the store hasn't told yet
    FIELD(LocalizedTermId, SpendText); // asks before a price is paid; {0}: what it takes
    FIELD(LocalizedTermId, SpendForText); // the same; {0}: what is paid for, {1}: what it takes
    FIELD(LocalizedTermId, FreeText);
    FIELD(LocalizedTermId, SessionTimeText); // in place of the time left, for offers that end with the game
    FIELD(LocalizedTermId, RewardedVideoText);
    FIELD(eng::AssetAddress, RewardedVideoIcon);
    FIELD(eng::AssetAddress, SoldOutIcon); // beside the time until a product is back

    // Empty for items without one.
    ShopProductSettingsId GetSuggestedProduct(const ItemSettingsID& item) const
    {
        for (const ItemToProductSetup& row : m_ItemsToProduct)
            if (row.ItemId == item)
                return row.ProductId;
        return {};
    }
    ScenerySettingId GetSuggestedScenery(const ItemSettingsID& item) const
    {
        for (const ItemToShopScenery& row : m_ItemToShopSceneries)
            if (row.ItemId == item)
                return row.SceneryId;
        return {};
    }
};

} // namespace Corvane
