#include "TestGame.h"

#include "designer/GameData.h"
#include "desktop/SimulatedStore.h"
#include "engine/data/DescribedJson.h"
#include "inbox/IDeviceNotificationService.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "offers/OfferEntry.h"
#include "offers/spending/SpendingRewardsService.h"
#include "play/Player.h"
#include "shop/IPurchaseService.h"
#include "shop/ShopProductSettings.h"
#include "userdata/time/ITimeService.h"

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
    void TravelWest() { now = now - eng::TimeSpan::ofHours(12); } // to yesterday's evening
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
    const eng::DateTime end = kind->GetEndTime(*data);
    TravelWest();
    kind->Update(*data, {game.Context, now});
    EXPECT_EQ(kind->GetEndTime(*data), end) << "the merchant waits as long";
    Buy(gems);
    EXPECT_EQ(Steps(), "RLL") << "one step a day";
    Sleep();
    Sleep();
    EXPECT_EQ(Steps(), "RLL") << "a day without one breaks nothing";
    Buy(gems);
    EXPECT_EQ(Steps(), "RRL");
    now = now + eng::TimeSpan::ofDays(1);
    Buy(gems);
    EXPECT_EQ(Steps(), "RRR") << "in a battle over midnight";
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
    for (size_t step = 0; step < 3; ++step) {
        EXPECT_FALSE(kind->IsAllClaimed(*data));
        data->m_Claimed.Add(step);
    }
    EXPECT_TRUE(kind->IsAllClaimed(*data)) << "it promises nothing any more";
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
    TravelWest();
    EXPECT_EQ(Steps(), "CL");
    now = now + eng::TimeSpan::ofDays(30);
    EXPECT_FALSE(IsOver()) << "what is paid for stays";
    EXPECT_EQ(Steps(), "CR");
    Buy(second);
    EXPECT_TRUE(IsOver());
}

TEST(SpendingRewards, HandOverWhatWasEarnedAndNotTaken)
{
    Player player;
    player.HasWon(12);
    auto& time = player.Service<ITimeService>();
    const auto goTo = [&](eng::DateTime local) {
        time.SetServerTimeUtc(local - time.TimeZoneOffset());
        player.Wait(4);
    };
    const auto race = Named<UniqueOffersTypeSettingId>("SpendingRewards/Gem Race");
    const auto& rewards = player.Service<SpendingRewardsService>();
    eng::DateTime day = time.Now().date() + eng::TimeSpan::ofHours(12);
    for (int i = 0; i < 40 && !rewards.GetOfferData(race); ++i)
        goTo(day = day + eng::TimeSpan::ofDays(1));
    ASSERT_TRUE(rewards.GetOfferData(race));

    dynamic_cast<SimulatedStore&>(player.Service<IBillingService>()).Mood = {.AsksPlayer = false, .Delay = 0};
    auto& shop = player.Service<IPurchaseService>();
    const auto product = Named<ShopProductSettingsId>("Shop/Goods/Heap of Gems");
    ASSERT_EQ(player.WaitFor(shop.ProcessPurchase(product, shop.GetPriceInfo(product))).Status,
        PurchaseStatus::Success);
    EXPECT_TRUE(rewards.HasNotification(race));
    const auto& reminders = player.Service<IDeviceNotificationService>();
    const auto reminder = Named<NotificationSettingId>("Notifications/DeviceNotifications/Race Ends");
    EXPECT_TRUE(reminders.IsNotificationPlanned(reminder));

    auto& saved = *player.Context().UserData().Require<UniqueOfferUserData>();
    for (UniqueOfferData* offer : saved.GetSavedOffers())
        if (offer->UniqueOffersTypeSettingId == race) // of an earlier round, in a newer version
            offer->m_UnclaimedRewards = {{ItemSettingsID(eng::Guid::random()), 7}};

    const auto chest = Named<ItemSettingsID>("Items/Chests/Silver Chest");
    const auto& items = player.Service<IInventoryController>();
    const int chests = items.GetItemsCountByID(chest);
    goTo(day + eng::TimeSpan::ofDays(6));
    EXPECT_FALSE(rewards.GetOfferData(race));
    EXPECT_EQ(items.GetItemsCountByID(chest), chests + 1);
    ASSERT_EQ(saved.m_OwedRewards.size(), 1u) << "that version can still pay it";
    EXPECT_EQ(saved.m_OwedRewards[0].Count, 7);
    EXPECT_FALSE(reminders.IsNotificationPlanned(reminder));
    EXPECT_EQ(player.Errors, "");
}

TEST(SpendingRewards, TellWhenTheyPayOutAnEarlierRound)
{
    Player player;
    player.HasWon(13);
    player.Wait(4);
    const auto favour = Named<UniqueOffersTypeSettingId>("SpendingRewards/Merchant's Favour");
    auto& rewards = player.Service<SpendingRewardsService>();
    ASSERT_TRUE(rewards.GetOfferData(favour));
    dynamic_cast<SimulatedStore&>(player.Service<IBillingService>()).Mood = {.AsksPlayer = false, .Delay = 0};
    auto& shop = player.Service<IPurchaseService>();
    const auto product = Named<ShopProductSettingsId>("Shop/Goods/Heap of Gems");
    player.WaitFor(shop.ProcessPurchase(product, shop.GetPriceInfo(product)));
    auto& time = player.Service<ITimeService>();
    time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(20));
    player.Wait(4);
    EXPECT_TRUE(rewards.HasNotification(favour));

    struct Badge {
        bool IsOn = true;
        const SpendingRewardsService& Rewards;
        UniqueOffersTypeSettingId Offer;
        void Refresh() { IsOn = Rewards.HasNotification(Offer); }
    } badge{true, rewards, favour};
    Messages::Subscribe(SpendingRewardMessages::SPENDING_REWARD_CHANGED, {&badge, &Badge::Refresh});
    EXPECT_FALSE(rewards.ClaimUnclaimedRewards(favour).Rewards.empty());
    EXPECT_FALSE(badge.IsOn);
    Messages::Unsubscribe(SpendingRewardMessages::SPENDING_REWARD_CHANGED, {&badge, &Badge::Refresh});
}

/// Phones keep games open for weeks.
TEST(SpendingRewards, AreOnNoListOnceTheirTimeIsUp)
{
    Player player;
    player.HasWon(8);
    player.Wait(4);
    const auto pig = Named<UniqueOffersTypeSettingId>("SpendingRewards/Piggy Bank");
    const auto isListed = [&] {
        const std::vector<OfferEntry> entries = GetOfferEntries(player.Context());
        return std::ranges::count(entries, pig, &OfferEntry::Spending) > 0;
    };
    EXPECT_TRUE(isListed());
    auto& time = player.Service<ITimeService>();
    time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(29));
    player.Wait(4);
    EXPECT_TRUE(player.Service<SpendingRewardsService>().GetOfferData(pig)) << "until the next start";
    EXPECT_FALSE(isListed());
}

TEST(SpendingRewards, KeepWhatOnlyANewerVersionKnows)
{
    TestGame game;
    auto& saved = game.UserData<UniqueOfferUserData>();
    const UniqueOffersTypeSettingId newer(eng::Guid::random());
    UniqueOfferData& offer = saved.m_SavedRushData.emplace_back();
    offer.UniqueOffersTypeSettingId = newer;
    offer.m_UnclaimedRewards = {{ItemSettingsID(eng::Guid::random()), 7}};
    const ItemSettingsID coins(game.Add<CurrencySettings>("coins"));
    saved.m_OwedRewards = {{coins, 3}, {ItemSettingsID(eng::Guid::random()), 9}};
    EXPECT_TRUE(game.Service<SpendingRewardsService>().GetRunningOffers().empty());
    game.Advance(3);
    ASSERT_EQ(saved.m_SavedRushData.size(), 1u);
    EXPECT_EQ(saved.m_SavedRushData[0].m_UnclaimedRewards.at(0).Count, 7);
    EXPECT_EQ(game.Service<IInventoryController>().GetItemsCountByID(coins), 3) << "known meanwhile";
    ASSERT_EQ(saved.m_OwedRewards.size(), 1u);
    EXPECT_EQ(saved.m_OwedRewards[0].Count, 9);
}

} // namespace
} // namespace Corvane
