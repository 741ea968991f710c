/*
 * Checks which stage is offered for a raid, which shop product pays for it, and how raid prices
 * climb with each purchase and start over after a day. The fixture ties an energy cost of 5 to one
 * product and 9 to another. Tests about time fetch the raid service before they run frames, then
 * set the server clock by hand and run frames again so that the service can react. Purchases go
 * through the shop, so the raid service and the shop have to agree on one count.
 */
#include "CampaignFixture.h"

#include "castle/raid/RaidService.h"
#include "shop/IPurchaseService.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "userdata/time/ITimeService.h"
#include "userdata/time/TimeProviderData.h"

namespace Corvane {
namespace {

struct RaidServiceTest : CampaignFixture {
    RaidSetting& Settings = Game.Settings<RaidSetting>();
    ShopProductSettings &Cheap = Product("Cheap"), &Dear = Product("Dear");
    int Looted = 0;

    ShopProductSettings& Product(const char* name)
    {
        auto& product = Game.Add<ShopProductSettings>(name);
        // Two tiers let a product be bought twice: the first purchase moves its price to tier 1,
        // the second sells it out.
        for (int tier = 0; tier < 2; ++tier)
            product.m_PriceTiers.emplace_back().Data = {0, 0, 1, 0};
        return product;
    }
    RaidServiceTest()
    {
        // Only the first element names its type; the braces after it take theirs from that one.
        for (const auto& [cost, product] : {std::pair(5, &Cheap), {9, &Dear}}) {
            RaidCostShopProductPair& pair = Settings.m_CostShopProductPairs.emplace_back();
            pair.m_Cost = cost;
            pair.m_NormalBehavior = *product;
            // Longer than the raid's day, so a price that is back at tier 0 right after the raid's
            // reset didn't get there by this period.
            product->ResetTimeOffsetToTier1 = eng::TimeSpan::ofHours(48);
        }
        Game.Settings<GameScenerySettingCollection>().ItemReward = Game.Add<ScenerySetting>("Rewards");
    }
    RaidService& Raids() { return Game.Service<RaidService>(); }
    void OnRaid(const StageSettingId&) { ++Looted; }
    // Pays the price that holds at this moment, so two calls in a row pay tier 0 and then tier 1.
    // A failed assertion leaves only this helper, and the calling test runs on.
    void Buy(const ShopProductSettings& product)
    {
        auto& shop = Game.Service<IPurchaseService>();
        ASSERT_EQ(Game.Run(shop.ProcessPurchase(product, shop.GetPriceInfo(product))).Status,
            PurchaseStatus::Success);
    }
};

// Stage 3 has its stars too, but stage 2 ended at 0.6, so the offer stops at stage 1.
TEST_F(RaidServiceTest, OffersTheLastStageBeforeTheFirstMissingStar)
{
    EXPECT_EQ(Raids().GetRaidStage(), StageSettingId());
    Play(1, 1);
    Play(2, 0.6f);
    Play(3, 1);
    EXPECT_EQ(Raids().GetRaidStage(), Stage(1));
    Stages[0]->EnergyCost = 9;
    EXPECT_EQ(Raids().GetCurrentRaidShopProduct(Stage(1)), ShopProductSettingsId(Dear));
    // Neither pair costs 7, so the first one steps in and the mismatch is reported.
    Stages[0]->EnergyCost = 7;
    EXPECT_EQ(Raids().GetCurrentRaidShopProduct(Stage(1)), ShopProductSettingsId(Cheap)) << "the first";
    EXPECT_TRUE(Told.tell("No shop product configured for raid cost: 7"));
}

TEST_F(RaidServiceTest, TakesTheCountAlongToAnotherProduct)
{
    Play(1, 1);
    Raids();
    Game.Advance(5);
    Buy(Cheap);
    // Dear was never bought, yet it stands at tier 1 because the purchase of Cheap counts for
    // both.
    EXPECT_EQ(Game.Service<IPurchaseService>().GetPriceInfo(Dear), Dear.GetPriceTier(1));
}

TEST_F(RaidServiceTest, BeginsItsPricesAnewOnceADay)
{
    auto& shop = Game.Service<IPurchaseService>();
    auto& clock = Game.Service<ITimeService>();
    Raids();
    Game.Advance(5);
    const eng::DateTime reset = Raids().GetRaidResetTime();
    EXPECT_GT(reset, clock.UtcNow());
    shop.SetProductPriceTier(Cheap, 1, eng::DateTime::max());
    EXPECT_EQ(shop.GetNumberOfPriceTiers(Cheap).Bought, 1);
    // Counting on in whole days from the old reset would put the next one at 72 hours, only 22
    // from here. More than 23 shows that the new day starts when the service catches up.
    clock.SetServerTimeUtc(reset + eng::TimeSpan::ofHours(50));
    Game.Advance(5);
    EXPECT_EQ(shop.GetNumberOfPriceTiers(Cheap).Bought, 0);
    EXPECT_GT(Raids().GetRaidResetTime(), clock.UtcNow() + eng::TimeSpan::ofHours(23))
        << "missed days don't count";
    shop.SetProductPriceTier(Cheap, 1, eng::DateTime::max());
    // More than 23 hours were left, so 20 don't reach the next reset and the tier stays.
    clock.SetServerTimeUtc(clock.UtcNow() + eng::TimeSpan::ofHours(20));
    Game.Advance(5);
    EXPECT_EQ(shop.GetNumberOfPriceTiers(Cheap).Bought, 1) << "the next day isn't here yet";
}

TEST_F(RaidServiceTest, SellsOutUntilItsPricesBeginAnew)
{
    Game.UserData<TimeProviderData>().UpdateTimeZone(eng::TimeSpan::ofHours(-8)); // far from UTC
    Play(1, 1);
    Messages::Subscribe(RaidMessages::RAID_USED, {this, &RaidServiceTest::OnRaid});
    Stages[0]->EnergyCost = 5;
    auto& shop = Game.Service<IPurchaseService>();
    auto& clock = Game.Service<ITimeService>();
    Raids();
    Game.Advance(5);
    for (int raid = 0; raid < 2; ++raid) {
        EXPECT_TRUE(Raids().IsForSale());
        EXPECT_EQ(shop.GetPriceInfo(Cheap), Cheap.GetPriceTier(raid));
        Buy(Cheap);
        EXPECT_EQ(Looted, raid + 1) << "the loot comes with the payment";
    }
    EXPECT_TRUE(Raids().IsOffered());
    EXPECT_FALSE(Raids().IsForSale());
    const eng::DateTime reset = Raids().GetRaidResetTime();
    // The raid tells its reset in UTC, the shop in local time. With an offset of zero a mix-up of
    // the two would go unnoticed.
    EXPECT_EQ(shop.CanBuyProduct(Cheap).ResetTime, reset + clock.TimeZoneOffset());
    clock.SetServerTimeUtc(reset + eng::TimeSpan::ofSeconds(1));
    Game.Advance(5);
    EXPECT_EQ(shop.CanBuyProduct(Cheap).Tier, Cheap.GetPriceTier(0));
}

} // namespace
} // namespace Corvane
