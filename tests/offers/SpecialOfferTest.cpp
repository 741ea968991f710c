#include "TestGame.h"

#include "engine/data/DescribedJson.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "offers/special/SpecialOfferService.h"
#include "shop/IPurchaseService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// An offer of two free products, for six hours.
struct SpecialOffers : testing::Test {
    TestGame game;
    SpecialOfferSettingCollection& all = game.Settings<SpecialOfferSettingCollection>();
    ShopSettingCollection& goods = game.Add<ShopSettingCollection>("goods");
    SpecialOfferSetting& setting = game.Add<SpecialOfferSetting>("offer", all);
    const SpecialOfferSettingID offer{setting};

    void SetUp() override
    {
        setting.TimeCondition = eng::makeFromJson<Condition>(
            eng::Json::parse(R"({"$type": "ConditionTimeNow", "m_Duration": 216000000000})"));
        for (const char* name : {"first", "second"}) {
            auto& product = game.Add<ShopProductSettings>(name, goods);
            product.m_PriceTiers.emplace_back().Data = {0, 0, 1, 0};
            setting.ShopProductIds.emplace_back(product);
        }
    }
    SpecialOfferService& Offers() { return game.Service<SpecialOfferService>(); }
    void Start(OfferProductsBuyFlow flow)
    {
        setting.BuyProductFlow = flow;
        Offers().StartNewOfferNow(offer);
    }
    void Buy(size_t product)
    {
        EXPECT_EQ(game.Run(game.Service<IPurchaseService>().BuyShopProduct(setting.ShopProductIds[product])),
            PurchaseStatus::Success);
    }
    std::string CanBuy()
    {
        const auto running = Offers().FindRunningOffer(offer);
        return !running                 ? "over"
            : running->CanBuyProduct(0) ? (running->CanBuyProduct(1) ? "both" : "first")
            : running->CanBuyProduct(1) ? "second"
                                        : "none";
    }
    void Wait(double hours)
    {
        auto& time = game.Service<ITimeService>();
        time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofHours(hours));
        game.Advance(2);
    }
};

TEST_F(SpecialOffers, SellTheirProductsAsTheyWant)
{
    struct Case {
        OfferProductsBuyFlow Flow;
        const char *AtFirst, *ThenLeft, *InTheEnd;
    };
    using enum OfferProductsBuyFlow;
    const Case cases[] = {{BuyJustOne, "both", "over", "over"}, {BuyAsChain, "first", "second", "over"},
        {BuyAllAny, "both", "second", "over"}, {BuyRepeatedly, "both", "both", "both"}};
    setting.AAB = OfferAvailabilityAfterBuy::Instant;
    for (const Case& c : cases) {
        SCOPED_TRACE(eng::nameOf(c.Flow));
        Start(c.Flow);
        EXPECT_EQ(CanBuy(), c.AtFirst);
        Buy(0);
        EXPECT_EQ(CanBuy(), c.ThenLeft);
        Buy(1);
        EXPECT_EQ(CanBuy(), c.InTheEnd);
        Offers().FinishSpecialOffer(offer);
    }
}

TEST_F(SpecialOffers, HaveOtherProductsForSomePlayers)
{
    auto& groups = setting.SegmentedProducts;
    groups.resize(2);
    for (size_t i = 0; i < groups.size(); ++i)
        groups[i].ShopProductIds = {setting.ShopProductIds[i]};
    groups[0].SegmentCondition = std::make_unique<FalseCondition>();
    groups[1].SegmentCondition = std::make_unique<TrueCondition>();
    Start(OfferProductsBuyFlow::BuyJustOne);
    const auto offered = [&] {
        game.Advance(2);
        return Offers().FindRunningOffer(offer)->GetProducts().front();
    };
    EXPECT_EQ(offered(), setting.ShopProductIds[1]);
    groups[0].SegmentCondition = std::make_unique<TrueCondition>();
    EXPECT_EQ(offered(), setting.ShopProductIds[1]) << "what was offered stays";
    groups.pop_back();
    EXPECT_EQ(offered(), setting.ShopProductIds[0]) << "new settings have dropped it";
}

TEST_F(SpecialOffers, WaitWhileTheyAreSwitchedOff)
{
    Start(OfferProductsBuyFlow::BuyAsChain);
    Buy(0);
    for (const bool isEnabled : {false, true}) {
        setting.OfferEnabled = isEnabled;
        Wait(1);
        EXPECT_EQ(CanBuy(), isEnabled ? "second" : "over");
    }
}

TEST_F(SpecialOffers, RestAfterAPurchase)
{
    struct Case {
        OfferAvailabilityAfterBuy Rest;
        bool AtOnce, After20Hours, After50;
    };
    using enum OfferAvailabilityAfterBuy;
    setting.AvailableAfterTime = eng::TimeSpan::ofHours(40);
    for (const Case& c : {Case{Instant, true, true, true}, Case{AfterTime, false, false, true}}) {
        SCOPED_TRACE(eng::nameOf(c.Rest));
        setting.AAB = c.Rest;
        Start(OfferProductsBuyFlow::BuyJustOne);
        Buy(0);
        EXPECT_EQ(Offers().CanAddOffer(offer), c.AtOnce);
        Wait(20);
        EXPECT_EQ(Offers().CanAddOffer(offer), c.After20Hours);
        Wait(30);
        EXPECT_EQ(Offers().CanAddOffer(offer), c.After50);
    }
    setting.AAB = Never;
    Start(OfferProductsBuyFlow::BuyJustOne);
    Buy(0);
    Wait(24 * 1000);
    EXPECT_FALSE(Offers().CanAddOffer(offer));
}

TEST_F(SpecialOffers, EndWithTheirTimeAndTheirCondition)
{
    Start(OfferProductsBuyFlow::BuyJustOne);
    Wait(5);
    EXPECT_EQ(CanBuy(), "both");
    Wait(2);
    EXPECT_EQ(CanBuy(), "over");
    EXPECT_TRUE(Offers().CanAddOffer(offer)) << "nobody has bought anything";
    Start(OfferProductsBuyFlow::BuyJustOne);
    setting.KeepRunningCondition = std::make_unique<FalseCondition>();
    Wait(0.1);
    EXPECT_EQ(CanBuy(), "over");
}

/// "Pay for this one, and the next is free."
TEST_F(SpecialOffers, KeepForTheirBuyersWhatTheyLeadTo)
{
    const ItemSettingsID coins(game.Add<CurrencySettings>("coins"));
    auto& gift = game.Add<ShopProductSettings>("gift", goods);
    gift.m_PriceTiers.emplace_back().Data = {0, 0, 1, 0};
    gift.ItemRewards = true;
    gift.Rewards = {{coins, 5}};
    auto& paid = game.Add<ShopProductSettings>("paid", goods);
    ShopProductPriceTier& price = paid.m_PriceTiers.emplace_back();
    price.Data = {static_cast<int>(PriceType::InventoryItem), 0, 1, 0};
    price.PriceItems = {{coins, 1}};
    setting.ShopProductIds = {ShopProductSettingsId(paid), ShopProductSettingsId(gift)};
    for (const bool hasPaid : {false, true}) {
        Start(OfferProductsBuyFlow::BuyAsChain);
        if (hasPaid)
            game.UserData<SpecialOfferUserData>().GetOffer(offer)->MarkProductBought(0);
        Wait(7);
        EXPECT_EQ(game.Service<IInventoryController>().GetItemsCountByID(coins), hasPaid ? 5 : 0);
    }
    Buy(0);
    EXPECT_EQ(game.Service<IInventoryController>().GetItemsCountByID(coins), 4) << "the chain is over";
    game.Service<IPurchaseService>().Delivered.tell(ShopProductSettingsId(paid));
    EXPECT_EQ(game.Service<IInventoryController>().GetItemsCountByID(coins), 9) << "the store was late";
}

TEST_F(SpecialOffers, AClockThatRanAheadDelaysNothing)
{
    setting.AAB = OfferAvailabilityAfterBuy::AfterTime;
    setting.AvailableAfterTime = eng::TimeSpan::ofHours(40);
    game.Start();
    auto& saved = game.UserData<SpecialOfferUserData>();
    const eng::DateTime then = game.Service<ITimeService>().Now() + eng::TimeSpan::ofDays(400);
    saved.AddSpecialOffer({then, then + eng::TimeSpan::ofHours(6), offer, -1});
    Wait(0);
    EXPECT_EQ(CanBuy(), "both");
    Wait(30);
    EXPECT_EQ(CanBuy(), "over") << "it lasts no longer than others";
    saved.SetOfferUnavailablePeriod(offer, then);
    EXPECT_TRUE(Offers().CanAddOffer(offer)) << "it doesn't rest for a year";
}

/// Designers pace offers by these, each with its 300 seconds.
TEST_F(SpecialOffers, KnowWhenTheyWereSeen)
{
    const SpecialOfferSettingID other(game.Add<SpecialOfferSetting>("other", all));
    const auto holds = [&](const std::string& type, const SpecialOfferSettingID& of) {
        const std::string text
            = R"({"$type": ")" + type + R"(", "m_OfferId": ")" + of.GetGuid().toShortText();
        return eng::makeFromJson<Condition>(eng::Json::parse(text + R"("})"))->Holds(game.Context);
    };
    const auto answers = [&] {
        std::string text;
        for (const char* type : {"ConditionOfferLastSeen", "ConditionOfferTimeSinceStartup"})
            text += holds(type, offer) ? '+' : '-';
        const auto two
            = eng::makeFromJson<Condition>(eng::Json::parse(R"({"$type": "ConditionOfferSeenByCount"})"));
        return text + (two->Holds(game.Context) ? '+' : '-');
    };
    Wait(1); // the clock knows the time then
    EXPECT_EQ(answers(), "+-+") << "never seen is long ago, and it doesn't run";
    Start(OfferProductsBuyFlow::BuyJustOne);
    Offers().SetSeen(offer);
    EXPECT_EQ(answers(), "--+") << "another one may come at once";
    Offers().SetSeen(other);
    EXPECT_EQ(answers(), "---");
    Wait(0.08);
    EXPECT_EQ(answers(), "---") << "288 seconds";
    Wait(0.01);
    EXPECT_EQ(answers(), "+++");
}

TEST_F(SpecialOffers, BringTheMerchantIfHeSellsThem)
{
    const auto merchant = eng::makeFromJson<Condition>(
        eng::Json::parse(R"({"$type": "ConditionAnySpecialOffer", "m_IsOnMainScreen": true})"));
    for (const bool sells : {false, true}) {
        setting.ShowMiniWidget = sells;
        Start(OfferProductsBuyFlow::BuyJustOne);
        EXPECT_EQ(merchant->Holds(game.Context), sells);
        Offers().FinishSpecialOffer(offer);
    }
}

/// Their marks keep them from being sold once more. After their end, too, gifts may be left of them.
TEST_F(SpecialOffers, OutliveAVersionThatDoesntKnowThem)
{
    auto& saved = game.UserData<SpecialOfferUserData>();
    const SpecialOfferSettingID newer(eng::Guid::random());
    game.Start();
    saved.m_TimedOffers.push_back(eng::fromJson<SpecialOfferData>(
        eng::Json::parse(R"({"m_SpecialOffer": ")" + newer.toText() + R"(", "m_BFPM": 1})")));
    saved.SetOfferUnavailablePeriod(newer, eng::DateTime::max());
    Start(OfferProductsBuyFlow::BuyJustOne);
    Buy(0);
    game.Advance(2);
    EXPECT_TRUE(Offers().GetRunningOffers().empty());
    ASSERT_TRUE(saved.GetOffer(newer));
    EXPECT_TRUE(saved.GetOffer(newer)->IsProductBought(0));
    EXPECT_TRUE(saved.IsOfferUnavailable(newer, game.Service<ITimeService>().UtcNow(), eng::DateTime::max()));
}

} // namespace
} // namespace Corvane
