/*
 * Checks which product a daily vendor offers as days pass, goods are locked and rerolls are
 * bought. The fixture starts the rotation 20 days ago, so 20 / 7 = 2 makes the third of three
 * weeks current. Today() is the usual way in: it updates the vendor first and then reads its
 * product. Tests change the clock, the conditions or the saved end time between such calls.
 */
#include "TestGame.h"

#include "designer/GameData.h"
#include "engine/data/DescribedJson.h"
#include "shop/IPurchaseService.h"
#include "shop/ShopProductSettings.h"
#include "shop/deals/DailyDealService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// A vendor with one place. In every week, all days sell the same; the second week's goods may be locked.
struct DailyDealTest : testing::Test {
    TestGame game;
    DailyDealVendorSetting& vendor = game.Add<DailyDealVendorSetting>("vendor");
    std::vector<ShopProductSettingsId> weeks;
    DailyDealService& deals = game.Service<DailyDealService>();

    void SetUp() override
    {
        vendor.AutoResetCondition
            = eng::makeFromJson<Condition>(eng::Json::parse(R"({"$type": "ConditionTimeTodayStartOfDay"})"));
        vendor.m_FirstEventDate = Now().date() - eng::TimeSpan::ofDays(20); // two weeks and some days
        vendor.DailyDealTier.resize(1);
        vendor.DailyDealTier[0].Rotation.resize(3);
        // All seven days of a week get the same product, so the results do not depend on the
        // weekday on which the tests run.
        for (DailyDealRotation& week : vendor.DailyDealTier[0].Rotation) {
            auto& product = game.Add<ShopProductSettings>("product " + std::to_string(weeks.size()));
            product.m_PriceTiers.emplace_back().Data = {0, 0, 1, 0};
            product.UnlockNextDay = true;
            weeks.emplace_back(product);
            for (auto* day : {&week.Monday, &week.Tuesday, &week.Wednesday, &week.Thursday, &week.Friday,
                     &week.Saturday, &week.Sunday})
                day->emplace_back().ShopProduct = weeks.back();
        }
    }
    void Lock(DailyDealRotation& week)
    {
        // Needs the entries made by SetUp, as front() on an empty day is undefined. Every day owns
        // a condition of its own.
        for (auto* day : {&week.Monday, &week.Tuesday, &week.Wednesday, &week.Thursday, &week.Friday,
                 &week.Saturday, &week.Sunday})
            day->front().ActivationCondition = std::make_unique<FalseCondition>();
    }
    void Reroll()
    {
        // The product is made on the first call and used again by later ones.
        if (vendor.RerollShopProduct.IsEmpty()) {
            auto& other = game.Add<ShopProductSettings>("other goods");
            other.m_PriceTiers.emplace_back().Data = {0, 1, 1, 0};
            vendor.RerollShopProduct = ShopProductSettingsId(other);
        }
        EXPECT_EQ(game.Run(game.Service<IPurchaseService>().BuyShopProduct(vendor.RerollShopProduct)),
            PurchaseStatus::Success);
    }
    eng::DateTime Now() { return game.Service<ITimeService>().Now(); }
    ShopProductSettingsId Today()
    {
        deals.UpdateVendor(vendor);
        const auto& products = deals.GetCurrentShopProducts(vendor);
        // An empty id stands for a vendor with nothing to sell.
        return products.empty() ? ShopProductSettingsId() : products.front();
    }
};

TEST_F(DailyDealTest, WeeksFollowEachOtherAndARerollSkipsOne)
{
    EXPECT_EQ(Today(), weeks[2]);
    Reroll();
    EXPECT_EQ(Today(), weeks[0]) << "after the last week comes the first";
    auto& time = game.Service<ITimeService>();
    time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(1));
    // After 21 days the week is 21 / 7 = 3, and 3 % 3 = 0 is the first again. Had yesterday's
    // reroll still counted, it would be weeks[1].
    EXPECT_EQ(Today(), weeks[0]) << "a new day is the calendar's: the third week has begun";
}

TEST_F(DailyDealTest, AClockThatRanAheadDelaysNothing)
{
    // Called for its update alone, which gives the vendor an end time to start from.
    Today();
    const eng::DateTime midnight = deals.GetVendorEndTime(vendor);
    game.UserData<DailyDealsData>().ChangeVendor(vendor).m_EndTime = midnight + eng::TimeSpan::ofDays(2000);
    Today();
    // An end 2000 days ahead would block the vendor for years, so the update must put back the
    // coming midnight.
    EXPECT_EQ(deals.GetVendorEndTime(vendor), midnight);
}

TEST_F(DailyDealTest, AJourneyWestBringsNothingBack)
{
    Today();
    const eng::DateTime end = deals.GetVendorEndTime(vendor) + eng::TimeSpan::ofDays(1); // that of tomorrow
    game.UserData<DailyDealsData>().ChangeVendor(vendor).m_EndTime = end;
    Today();
    // One day ahead is kept, unlike the 2000 days above: resetting it would sell today's goods a
    // second time.
    EXPECT_EQ(deals.GetVendorEndTime(vendor), end);
}

TEST_F(DailyDealTest, WhatIsLockedGivesItsPlaceToALaterWeek)
{
    Lock(vendor.DailyDealTier[0].Rotation[2]);
    Change(weeks[0]).m_AvailabilityCondition = std::make_unique<FalseCondition>(); // of no use to the player
    // Week 2 is locked by its entries and week 0 by its product, so the search goes from 2 over 0
    // to 1.
    EXPECT_EQ(Today(), weeks[1]);
    for (DailyDealRotation& week : vendor.DailyDealTier[0].Rotation)
        Lock(week);
    Reroll();
    // With every week locked the search must end after one round, and the reroll is still bought
    // successfully.
    EXPECT_TRUE(Today().IsEmpty());
}

TEST_F(DailyDealTest, EachSellsOnceADay)
{
    auto& shop = game.Service<IPurchaseService>();
    EXPECT_EQ(game.Run(shop.BuyShopProduct(Today())), PurchaseStatus::Success);
    // A sold product keeps its place, so Today() returns it again and the shop refuses it until
    // the vendor's day ends.
    EXPECT_EQ(game.Run(shop.BuyShopProduct(Today())), PurchaseStatus::Failed);
    EXPECT_EQ(shop.CanBuyProduct(Today()).ResetTime, deals.GetVendorEndTime(vendor));
}

} // namespace
} // namespace Corvane
