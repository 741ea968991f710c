#include "TestGame.h"

#include "engine/data/DescribedJson.h"
#include "shop/IPurchaseService.h"
#include "shop/ShopProductSettings.h"
#include "shop/deals/DealShopSystem.h"
#include "userdata/time/ITimeService.h"

#include <set>

namespace Corvane {
namespace {

std::unique_ptr<Condition> Read(const char* type)
{
    return eng::makeFromJson<Condition>(eng::Json::parse(std::string(R"({"$type": ")") + type + R"("})"));
}

/// Two of five products, for a week.
struct DealShopTest : testing::Test {
    TestGame game;
    DealShopSetting& shop = game.Add<DealShopSetting>("merchant");
    DealShopSystem& system = game.Service<DealShopSystem>();
    IPurchaseService& purchases = game.Service<IPurchaseService>();
    ITimeService& time = game.Service<ITimeService>();
    std::vector<ShopProductSettings*> products;

    void SetUp() override
    {
        shop.m_RollCount = 2;
        shop.RotationCondition
            = eng::makeFromJson<Condition>(eng::Json::parse(R"({"$type": "ConditionTimeDayOfWeek",
                "m_Duration": 6048000000000})"));
        shop.CooldownCondition = Read("ConditionTimeTodayStartOfDay");
        for (int i = 0; i < 5; ++i) {
            auto& product = game.Add<ShopProductSettings>("product " + std::to_string(i));
            products.push_back(&product);
            product.m_PriceTiers.emplace_back().Data = {0, 0, 1, 0};
            product.UnlockNextDay = true;
            shop.Items.emplace_back().ShopProduct = product;
        }
    }
    std::vector<ShopProductSettingsId> Update()
    {
        system.UpdateSystem(shop);
        return system.GetCurrentProducts(shop);
    }
    void BuyAll()
    {
        for (const ShopProductSettingsId& product : Update())
            EXPECT_EQ(game.Run(purchases.BuyShopProduct(product)), PurchaseStatus::Success);
    }
    void Pass(double days) { time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(days)); }
};

TEST_F(DealShopTest, AllAreSeenBeforeOneReturns)
{
    std::set<std::string> seen;
    for (int week = 0; week < 2; ++week, Pass(7))
        for (const ShopProductSettingsId& product : Update())
            EXPECT_TRUE(seen.insert(product->GetName()).second) << "it was here last week";
    const auto third = Update();
    ASSERT_EQ(third.size(), 2);
    EXPECT_TRUE(seen.insert(third.front()->GetName()).second) << "the last of the deck comes first";
    EXPECT_NE(third.front(), third.back());
}

TEST_F(DealShopTest, AClockThatRanAheadKeepsNobodyLonger)
{
    Pass(4); // a Sunday
    Update();
    const eng::DateTime monday = system.GetEndTime(shop);
    const std::pair<int, int> cases[] = {{7, 7}, {700, 0}}; // days later; first for who flew west on a Monday
    for (const auto& [saved, left] : cases) {
        game.UserData<DealShopUserData>().ChangeSystem(shop).m_EndTime
            = monday + eng::TimeSpan::ofDays(saved);
        Update();
        EXPECT_EQ(system.GetEndTime(shop), monday + eng::TimeSpan::ofDays(left));
    }
}

TEST_F(DealShopTest, WhatOnlyAnotherVersionSellsIsLeftOut)
{
    Update();
    std::vector<ShopProductSettingsId>& saved
        = game.UserData<DealShopUserData>().ChangeSystem(shop).m_CurrentRotation;
    saved.front() = ShopProductSettingsId(eng::Guid::random());
    EXPECT_EQ(Update(), std::vector{saved.back()});
    EXPECT_EQ(saved.size(), 2u);
}

TEST_F(DealShopTest, WhatIsLockedStaysInTheDeck)
{
    for (DealProduct& item : shop.Items)
        item.ActivationCondition = std::make_unique<FalseCondition>();
    EXPECT_TRUE(Update().empty());
    EXPECT_FALSE(system.UpdateSystem(shop)) << "nothing is saved again and again";
    shop.Items[3].ActivationCondition = nullptr;
    EXPECT_EQ(Update(), std::vector{shop.Items[3].ShopProduct});
}

TEST_F(DealShopTest, WhatNobodyCanBuyMakesRoomForOthers)
{
    const auto first = Update();
    const auto lock = [&](const ShopProductSettingsId& locked) {
        for (ShopProductSettings* product : products)
            if (locked == ShopProductSettingsId(*product))
                product->m_AvailabilityCondition = std::make_unique<FalseCondition>();
    };
    lock(first[0]);
    EXPECT_EQ(Update(), first) << "there is still something";
    lock(first[1]);
    const auto second = Update();
    ASSERT_EQ(second.size(), 2);
    for (const ShopProductSettingsId& product : second)
        EXPECT_EQ(std::ranges::count(first, product), 0);
}

TEST_F(DealShopTest, AClosedStoreTakesNothingAway)
{
    const auto first = Update();
    for (ShopProductSettings* product : products)
        product->m_PriceTiers.front().Data.PriceType = static_cast<int>(PriceType::InAppPurchase);
    ASSERT_FALSE(purchases.IsOffered(first[0]));
    EXPECT_EQ(Update(), first);
}

TEST_F(DealShopTest, WhoBuysAllGetsOthersSoonerOrLater)
{
    struct Case {
        BuyAllBehaviour Behaviour;
        bool AtOnce, Tomorrow;
    };
    const Case cases[] = {{BuyAllBehaviour::SpawnNew, true, true}, {BuyAllBehaviour::Cooldown, false, true},
        {BuyAllBehaviour::Wait, false, false}};
    const eng::DateTime now = time.Now();
    Pass(7 - static_cast<int>(now.weekday()) + 1); // a Monday
    for (const Case& c : cases) {
        SCOPED_TRACE(eng::nameOf(c.Behaviour));
        shop.m_BuyAllBehaviour = c.Behaviour;
        BuyAll();
        EXPECT_EQ(system.UpdateSystem(shop), c.Behaviour != BuyAllBehaviour::Wait) << "the screen asks";
        const auto isNew = [&] {
            const auto products = Update();
            return purchases.CanBuyProduct(products.front()).Tier != nullptr;
        };
        EXPECT_EQ(isNew(), c.AtOnce);
        Pass(1);
        EXPECT_EQ(isNew(), c.Tomorrow);
    }
}

} // namespace
} // namespace Corvane
