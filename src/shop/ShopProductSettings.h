#pragma once

#include "device/DeviceIds.h"
#include "engine/data/DateTime.h"
#include "framework/Condition.h"
#include "inventory/InventorySource.h"
#include "settings/GuidReference.h"
#include "settings/SettingsCollection.h"
#include "shop/ShopProductPriceTier.h"
#include "ui/UiIds.h"

namespace Corvane {

/// Something that the game sells, for money, for items or for nothing.
class ShopProductSettings : public SettingObject {
    DESCRIBED(ShopProductSettings, SettingObject)
public:
    FIELD(bool, ProductEnabled) = true;
    FIELD(std::unique_ptr<Condition>, m_AvailabilityCondition); // none: it's always to be had
    FIELD(bool, m_IsStoreReward) = false; // the platform's store gives it; the game never sells it

    FIELD(LocalizedTermId, ProductName);
    FIELD(bool, HasDescription) = false; // whether its page shows the line below
    FIELD(LocalizedTermId, Description); // one line for its page
    FIELD(bool, UseFirstRewardIcon) = false; // instead of the next one
    FIELD(eng::AssetAddress, Icon);
    FIELD(eng::AssetAddress, m_ShopWidget); // its own tile, a ShopProductWidget; none: like its neighbours
    FIELD(eng::AssetAddress, m_ScreenWidget); // the same, large: asks whether the player is sure
    FIELD(bool, ShowPriceOffPercentage) = false;
    FIELD(float, PriceOffPercentage) = 0;
    FIELD(bool, ShowPriceDiscount) = false; // crossed out, beside the price
    FIELD(float, OriginalPrice) = 0;
    FIELD(bool, ShowSmartChoice) = false;
    FIELD(LocalizedTermId, m_SmartChoiceText); // on its tag: why the choice is smart
    FIELD(bool, ShowBestSeller) = false;
    FIELD(bool, ShowBestValue) = false;

    FIELD(bool, m_TCB) = false; // before the purchase, a command may offer something else
    FIELD(CommandEventId, m_CBE);
    FIELD(bool, m_ShowConfirmation) = true;
    FIELD(bool, m_ShowRewardScreen) = true;
    FIELD(bool, OverrideRewardScenery) = false;
    FIELD(ScenerySettingId, RewardSceneryOverride);

    FIELD(bool, m_HasPreferredPriceTier) = false; // that goes before the others while it can be paid
    FIELD(ShopProductPriceTier, m_PreferredPriceTier);
    FIELD(std::vector<ShopProductPriceTier>, m_PriceTiers); // the first purchase pays the first one
    /// The first purchase starts a cycle. When it ends the prices begin anew: after this time, counted from
    /// the purchase or from the next midnight. With neither, they never move on.
    FIELD(eng::TimeSpan, ResetTimeOffsetToTier1);
    FIELD(bool, UnlockNextDay) = false;
    FIELD(bool, HasNotification) = false; // on the device, when a cycle ends
    FIELD(Corvane::NotificationSettingId, NotificationSettingId);

    FIELD(bool, ItemRewards) = false; // it gives these items
    FIELD(ItemList, Rewards); // none of them without ItemRewards
    FIELD(bool, OverrideRewardCount) = false;
    FIELD(int, RewardCountOverride) = 0;
    FIELD(bool, NoAdsReward) = false; // and a time without ads
    FIELD(eng::TimeSpan, NoAdsTimeOut);
    FIELD(bool, ActivateVIPStatus) = false;
    FIELD(eng::TimeSpan, VipTime) { 180 * eng::TimeSpan::TicksPerDay };
    FIELD(Corvane::InventorySource, InventorySource);

    bool IsPreferred(const ShopProductPriceTier& tier) const { return &tier == &m_PreferredPriceTier; }
    bool IsFree() const; // its first purchase is
    int GetPriceTiersCount() const; // how many purchases the prices of a cycle cover
    /// What that purchase of a cycle costs, counted from 0. None when there are fewer.
    const ShopProductPriceTier* GetPriceTier(int priceTierIndex) const;
    /// That which the platform's store knows by this name, or none.
    const ShopProductPriceTier* GetPriceTier(std::string_view storeProductId) const;

    eng::AssetAddress GetPicture(const ItemList& rewards) const; // its own, or that of the first of these
    ItemList GetRewards() const { return ItemRewards ? Rewards : ItemList(); }
    eng::Int2 GetRewardCount() const; // to be shown: the fewest and the most that it may hold
};

/// A price as analytics writes it.
struct PriceReport {
    std::string Currency; // the item, or how it is paid
    double Value = 0; // items, or US dollars
};
PriceReport ReportPrice(const ShopProductPriceTier& tier);

class ShopSettingCollection final : public SettingsCollection<ShopProductSettings> {
    DESCRIBED(ShopSettingCollection, SettingsCollection<ShopProductSettings>)
};

} // namespace Corvane
