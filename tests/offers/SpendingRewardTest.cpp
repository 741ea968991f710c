#include "TestGame.h"

#include "engine/data/DescribedJson.h"
#include "offers/spending/UniqueOffersTypeSetting.h"
#include "shop/ShopProductSettings.h"

namespace Corvane {
namespace {

/// One reward with three steps, and what a player of one week sees of it: L locked, R to be claimed,
/// C claimed.
struct SpendingReward : testing::Test {
    TestGame game;
    std::unique_ptr<UniqueOffersTypeSetting> kind;
    UniqueOfferUserData saved;
    UniqueOfferData* data = nullptr;
    eng::DateTime now{2024, 5, 6, 10};

    ShopProductSettingsId Sell(const char* name, int count)
    {
        auto& product = game.Add<ShopProductSettings>(name);
        product.ItemRewards = true;
        product.Rewards = {{ItemSettingsID(), count}};
        return ShopProductSettingsId(product);
    }
    void Make(const std::string& type, const std::string& more = "")
    {
        kind = eng::makeFromJson<UniqueOffersTypeSetting>(eng::Json::parse(R"({"$type": ")" + type
            + R"(", "m_CycleingGroups": [{"m_SegmentationRewards": [{"m_Steps": [{"Goal": 10}, {"Goal": 20},
                {"Goal": 50}]}]}])"
            + more + "}"));
        data = &kind->CreateUserData(saved);
        data->m_EndTime = now + eng::TimeSpan::ofDays(3);
        kind->Restart(*data);
    }
    void Buy(const ShopProductSettingsId& product)
    {
        kind->PurchaseMade(*data, product, {game.Context, now});
    }
    void Sleep()
    {
        now = now + eng::TimeSpan::ofDays(1);
        kind->Update(*data, {game.Context, now});
    }
    std::string Steps() const
    {
        std::string text;
        for (size_t step = 0; step < kind->GetStepCount(*data); ++step)
            text += eng::nameOf(kind->GetStepState(*data, step, now)).front();
        return text;
    }
    bool IsOver() const { return kind->CheckEnd(*data, now); }
};

TEST_F(SpendingReward, CountsDaysWithAPurchase)
{
    const auto gems = Sell("gems", 10);
    Make("DailyIAPRewardSetting");
    EXPECT_EQ(Steps(), "LLL");
    Buy(gems);
    Buy(gems);
    EXPECT_EQ(Steps(), "RLL") << "one step a day";
    Sleep();
    Sleep();
    EXPECT_EQ(Steps(), "RLL") << "a day without one breaks nothing";
    Buy(gems);
    EXPECT_EQ(Steps(), "RRL");
    Sleep();
    Buy(gems);
    EXPECT_EQ(Steps(), "RRR");
    Sleep();
    EXPECT_TRUE(IsOver());
}

TEST_F(SpendingReward, CountsWhatIsInCertainProducts)
{
    const auto gems = Sell("gems", 15), coins = Sell("coins", 100);
    Make("RushOfferSetting", R"(, "m_TrackedShopProducts": [")" + gems->GetId() + "\"]");
    Buy(coins);
    EXPECT_EQ(Steps(), "LLL");
    Buy(gems);
    EXPECT_EQ(Steps(), "RLL");
    Buy(gems);
    EXPECT_EQ(Steps(), "RRL");
    EXPECT_FALSE(IsOver());
    now = now + eng::TimeSpan::ofDays(4);
    EXPECT_TRUE(IsOver());
}

TEST_F(SpendingReward, ComesWithTheNextPurchaseWheneverThatIs)
{
    Make("PurchaseRewardSetting",
        R"(, "DurationCondition": {"$type": "ConditionTimeNow", "m_Duration": 864000000000})");
    now = now + eng::TimeSpan::ofDays(300);
    EXPECT_FALSE(IsOver());
    Buy(Sell("gems", 1));
    EXPECT_EQ(Steps(), "RRR");
    Sleep();
    Sleep();
    EXPECT_FALSE(IsOver()) << "there is something to claim";
    for (size_t step = 0; step < 3; ++step)
        data->CollectReward(step);
    EXPECT_TRUE(IsOver());
}

TEST_F(SpendingReward, GoesOnAfterAProductDayByDay)
{
    const auto pig = Sell("pig", 1), first = Sell("first", 1), second = Sell("second", 1);
    Make("RetentionOfferSetting",
        R"(, "m_MainProduct": ")" + pig->GetId() + R"(", "m_Steps": [{"ShopProduct": ")" + first->GetId()
            + R"("}, {"ShopProduct": ")" + second->GetId() + R"(", "UnlockNextDay": true}])");
    EXPECT_EQ(Steps(), "LL");
    Buy(first);
    EXPECT_EQ(Steps(), "LL") << "the product itself comes first";
    Buy(pig);
    EXPECT_EQ(Steps(), "RL");
    Buy(first);
    EXPECT_EQ(Steps(), "CL");
    now = now + eng::TimeSpan::ofDays(30);
    EXPECT_FALSE(IsOver()) << "what is paid for stays";
    EXPECT_EQ(Steps(), "CR");
    Buy(second);
    EXPECT_TRUE(IsOver());
}

} // namespace
} // namespace Corvane
