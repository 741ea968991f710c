#include "shop/ShopProductSettings.h"

#include "settings/CheckedClass.h"
#include "settings/SettingsManager.h"

#include <algorithm>

namespace Corvane {

bool ShopProductSettings::IsFree() const
{
    const ShopProductPriceTier* price = GetPriceTier(0);
    return price && price->PriceType() == PriceType::Free;
}

int ShopProductSettings::GetPriceTiersCount() const
{
    int count = 0;
    for (const ShopProductPriceTier& tier : m_PriceTiers)
        count += tier.GetBuyCount();
    return count;
}

const ShopProductPriceTier* ShopProductSettings::GetPriceTier(int priceTierIndex) const
{
    for (const ShopProductPriceTier& tier : m_PriceTiers) {
        if (priceTierIndex < tier.GetBuyCount())
            return &tier;
        priceTierIndex -= tier.GetBuyCount();
    }
    return nullptr;
}

const ShopProductPriceTier* ShopProductSettings::GetPriceTier(std::string_view storeProductId) const
{
    for (const ShopProductPriceTier& tier : m_PriceTiers)
        if (tier.PriceType() == PriceType::InAppPurchase && tier.GetProductId() == storeProductId)
            return &tier;
    return nullptr;
}

eng::AssetAddress ShopProductSettings::GetPicture(const ItemList& rewards) const
{
    const bool showsReward = (UseFirstRewardIcon || Icon.isEmpty()) && !rewards.empty();
    return showsReward ? rewards.front().Sid->ItemIcon() : Icon;
}

eng::Int2 ShopProductSettings::GetRewardCount() const
{
    if (OverrideRewardCount)
        return eng::Int2(RewardCountOverride);
    eng::Int2 sum(0);
    for (const InventoryItemCreateData& reward : GetRewards()) {
        const auto* several = dynamic_cast<const IMultiItemSettings*>(reward.Sid.GetSettings());
        sum += reward.Count * (several ? several->GetItemCount() : eng::Int2(1));
    }
    return sum;
}

PriceReport ReportPrice(const ShopProductPriceTier& tier)
{
    if (tier.PriceType() == PriceType::InventoryItem && !tier.PriceItems.empty())
        return {tier.PriceItems.front().Sid.ToString(), static_cast<double>(tier.PriceItems.front().Count)};
    std::string currency; // "in_app_purchase"
    for (const char letter : eng::nameOf(tier.PriceType())) {
        if (std::isupper(letter) && !currency.empty())
            currency += '_';
        currency += static_cast<char>(std::tolower(letter));
    }
    return {currency, std::round(static_cast<double>(tier.EditorPriceUSD) * 100) / 100};
}

// --- what designers forget

namespace {

const CheckedClass<ShopProductPriceTier> Checked([](const ShopProductPriceTier& tier) {
    Mistakes mistakes;
    if (tier.PriceType() > PriceType::InventoryItemAndRewardedVideo)
        mistakes.push_back(
            "can't be paid: there is no way of paying with the number " + eng::nameOf(tier.PriceType()));
    if (tier.NeedsItems() && tier.PriceItems.empty())
        mistakes.emplace_back("is a price in items, but has no PriceItems");
    for (const InventoryItemCreateData& item : tier.PriceItems)
        if (tier.NeedsItems() && item.Sid.IsEmpty())
            mistakes.emplace_back("is a price in items, but names none");
    if (tier.PriceType() == PriceType::InAppPurchase && tier.EditorPriceUSD <= 0)
        mistakes.emplace_back("is a price in money, but has no EditorPriceUSD");
    if (tier.NeedsVideo() && tier.AdsRewardedAction.IsEmpty())
        mistakes.emplace_back("is paid by watching a video, but names none");
    else if (tier.NeedsVideo() && tier.AdsFreePriceItem.IsEmpty())
        mistakes.emplace_back("is paid by watching a video, but has no AdsFreePriceItem: no pass spares it");
    return mistakes;
});

void CheckStoreIds(const ShopProductPriceTier& tier, bool isStoreReward, Mistakes& mistakes)
{
    const std::string& android = tier.m_AndroidProductId;
    const std::string& ios = tier.m_iOSProductId;
    if (isStoreReward ? android.empty() && ios.empty() : android.empty() || ios.empty())
        mistakes.emplace_back("is sold for money, but a store has no name for it");
    if ((android + ios).find_first_of(" \t") != std::string::npos)
        mistakes.push_back("has a name with a space for a store: \"" + android + "\", \"" + ios + "\"");
}

/// What else is on sale under that name of a store; may be none.
const ShopProductSettings* FindNamesake(const ShopProductSettings& product, const std::string& storeName)
{
    if (!product.ProductEnabled || storeName.empty())
        return nullptr;
    for (const ShopSettingCollection* shop : SettingsManager::Locator().GetAll<ShopSettingCollection>())
        for (const auto& other : shop->GetAllSettingIds())
            if (other.GetSettings() != &product && other->ProductEnabled && other->GetPriceTier(storeName))
                return other.GetSettings();
    return nullptr;
}

const CheckedClass<ShopProductSettings> CheckedProduct([](const ShopProductSettings& product) {
    Mistakes mistakes;
    const auto check = [&](const ShopProductPriceTier& tier) {
        if (product.m_IsStoreReward && tier.PriceType() != PriceType::InAppPurchase)
            mistakes.emplace_back("is given by stores, but has a price that no store knows");
        if (tier.PriceType() != PriceType::InAppPurchase)
            return;
        CheckStoreIds(tier, product.m_IsStoreReward, mistakes);
        if (const ShopProductSettings* namesake = FindNamesake(product, tier.GetProductId()))
            mistakes.push_back("has the m_AndroidProductId of " + namesake->GetPath()
                + ": who pays for one of them may get the other");
    };
    if (product.m_HasPreferredPriceTier)
        check(product.m_PreferredPriceTier);
    if (product.m_PriceTiers.empty())
        mistakes.emplace_back("has no price: its m_PriceTiers");
    if (product.ItemRewards && product.Rewards.empty())
        mistakes.emplace_back("has ItemRewards, but no Rewards");
    if (std::ranges::count(product.GetRewards(), ItemSettingsID(), &InventoryItemCreateData::Sid) > 0)
        mistakes.emplace_back("has a reward that names no item: nobody can get it");
    if (product.ShowSmartChoice && !product.m_SmartChoiceText.HasValidTermId())
        mistakes.emplace_back("has a tag without a text: m_SmartChoiceText");
    for (const ShopProductPriceTier& tier : product.m_PriceTiers) {
        check(tier);
        for (const InventoryItemCreateData& price : tier.PriceItems)
            for (const InventoryItemCreateData& reward : product.Rewards)
                if (tier.NeedsItems() && reward.Sid == price.Sid && reward.Count >= price.Count)
                    mistakes.push_back("gives " + std::to_string(reward.Count) + " " + reward.Sid.ToString()
                        + " for " + std::to_string(price.Count));
        if (tier.GetBuyCount() < 1)
            mistakes.emplace_back("has a price that covers no purchase: the \"z\" of its Data is 0");
    }
    return mistakes;
});

} // namespace

} // namespace Corvane
