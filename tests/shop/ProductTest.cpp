#include "TestGame.h"

#include "abilities/loot/ChestSetting.h"
#include "inventory/SkinPrice.h"
#include "inventory/items/CurrencySettings.h"
#include "settings/CheckedClass.h"
#include "shop/ShopProductSettings.h"

namespace Corvane {
namespace {

struct ProductTest : testing::Test {
    TestGame game;
    const ItemSettingsID coins{game.Add<CurrencySettings>("coins")};

    ShopProductPriceTier Tier(PriceType type, int buyCount) const
    {
        ShopProductPriceTier tier;
        tier.Data = {static_cast<int>(type), 0, buyCount, 0};
        tier.m_AndroidProductId = tier.m_iOSProductId = "gems.small";
        tier.PriceItems = {{coins, 5}};
        tier.EditorPriceUSD = 1.99f;
        return tier;
    }
};

TEST_F(ProductTest, PricesFollowEachOther)
{
    ShopProductSettings product;
    EXPECT_EQ(product.GetPriceTier(0), nullptr);
    product.m_PriceTiers = {Tier(PriceType::InventoryItem, 2), Tier(PriceType::InventoryItem, 0),
        Tier(PriceType::InAppPurchase, 1)};
    const auto& tiers = product.m_PriceTiers;
    const ShopProductPriceTier* const expected[] = {&tiers[0], &tiers[0], &tiers[2], nullptr};
    for (int i = 0; i < std::ssize(expected); ++i)
        EXPECT_EQ(product.GetPriceTier(i), expected[i]) << i;
    EXPECT_EQ(product.GetPriceTiersCount(), 3);
    EXPECT_EQ(product.GetPriceTier("gems.small"), &tiers[2]) << "only prices in money have names in a store";
}

TEST(SkinPrice, TellsHowALookIsPaid)
{
    struct Case {
        PriceType Type;
        const char* Currency;
        double Value;
    };
    const Case cases[] = {{PriceType::InAppPurchase, "InAppPurchase", 4.99}, {PriceType::Free, "Free", 0},
        {PriceType::RewardedVideo, "", 0}};
    for (const Case& c : cases) {
        ShopProductPriceTier tier;
        tier.Data = {static_cast<int>(c.Type), 0, 1, 0};
        tier.EditorPriceUSD = 4.99f;
        const PriceReport price = ReportSkinPrice(&tier);
        EXPECT_EQ(price.Currency, c.Currency);
        EXPECT_EQ(price.Value, c.Value) << c.Currency;
    }
    EXPECT_EQ(ReportSkinPrice(nullptr).Currency, "") << "nobody sells it";
}

TEST_F(ProductTest, CountsWhatItMayHold)
{
    auto& table = game.Add<RollTableSetting>("table");
    RollGroup& group = table.m_Groups.emplace_back(); // two of one thing, and one to three others
    group.m_GuaranteedItems.emplace_back().Amount = {2, 2};
    group.m_GenericItems.RollCount = {{1, 1}, {3, 1}};
    group.m_GenericItems.Items.emplace_back();
    auto& chest = game.Add<ChestSetting>("chest");
    chest.m_RollTableId = table;
    chest.m_ShowRolltableItemCount = true;
    ShopProductSettings product;
    product.Rewards = {{coins, 100}, {ItemSettingsID(chest), 2}};
    EXPECT_EQ(product.GetRewardCount(), eng::Int2(0)) << "it gives nothing yet";
    product.ItemRewards = true;
    EXPECT_EQ(product.GetRewardCount(), eng::Int2(106, 110));
    product.OverrideRewardCount = true;
    product.RewardCountOverride = 7;
    EXPECT_EQ(product.GetRewardCount(), eng::Int2(7));
}

TEST_F(ProductTest, TellsWhatDesignersForget)
{
    const auto mistakesOf = [](ShopProductPriceTier tier, bool isStoreReward = false) {
        ShopProductSettings product;
        product.m_IsStoreReward = isStoreReward;
        product.m_PriceTiers = {std::move(tier)};
        const ShopProductPriceTier& price = product.m_PriceTiers.front();
        size_t count = MistakesOf(product).size() + MistakesOf(price).size();
        for (const InventoryItemCreateData& item : price.PriceItems)
            count += MistakesOf(item).size();
        return count;
    };
    EXPECT_EQ(mistakesOf(Tier(PriceType::Free, 1)), 0u);
    EXPECT_EQ(mistakesOf(Tier(PriceType::InventoryItem, 1)), 0u);
    EXPECT_EQ(mistakesOf(Tier(PriceType::InAppPurchase, 1)), 0u);
    EXPECT_EQ(mistakesOf(Tier(PriceType::Free, 0)), 1u) << "it never sells";
    EXPECT_EQ(mistakesOf(Tier(PriceType::Free, 1), true), 1u) << "no store gives that";
    EXPECT_EQ(mistakesOf(Tier(PriceType::RewardedVideo, 1)), 1u) << "which video?";
    ShopProductPriceTier broken = Tier(PriceType::InventoryItem, 1);
    broken.PriceItems = {{coins, 0}, {ItemSettingsID(), 1}};
    EXPECT_EQ(mistakesOf(broken), 2u);
    broken = Tier(PriceType::InAppPurchase, 1);
    broken.m_AndroidProductId = "gems small";
    broken.m_iOSProductId.clear();
    EXPECT_EQ(mistakesOf(broken), 2u);
    broken = Tier(PriceType::InAppPurchase, 1);
    broken.EditorPriceUSD = 0;
    EXPECT_EQ(mistakesOf(broken), 1u);
    EXPECT_EQ(MistakesOf(ShopProductSettings()).size(), 1u) << "nobody can buy it";
    auto& sold = game.Add<ShopProductSettings>("sold", game.Add<ShopSettingCollection>("goods"));
    sold.m_PriceTiers = {Tier(PriceType::InAppPurchase, 1)};
    EXPECT_EQ(MistakesOf(sold).size(), 0u);
    EXPECT_EQ(mistakesOf(Tier(PriceType::InAppPurchase, 1)), 1u) << "the store can't tell them apart";
    ShopProductSettings tagged;
    tagged.m_PriceTiers = {Tier(PriceType::Free, 1)};
    tagged.ShowSmartChoice = true;
    EXPECT_EQ(MistakesOf(tagged).size(), 1u) << "an empty tag";
}

} // namespace
} // namespace Corvane
