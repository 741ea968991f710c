#include "Reports.h"
#include "TestGame.h"

#include "ads/AdvertisementUserData.h"
#include "ads/privacy/ConsentForm.h"
#include "cloud/account/CloudCopy.h"
#include "cloud/backend/BackendSetting.h"
#include "cloud/connectivity/IConnectivity.h"
#include "desktop/SimulatedStore.h"
#include "engine/data/Files.h"
#include "inventory/InventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "platform/IPrivacyService.h"
#include "shop/IPurchaseService.h"
#include "shop/store/PurchaseInfo.h"
#include "shop/store/SellForMoney.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// A pile of 10 gems and a crown that one owns for good, both for money, in a store that the test sets its
/// mood.
struct StoreOrders : testing::Test {
    TestGame game;
    Reports reports;
    const ItemSettingsID gems{game.Add<CurrencySettings>("gems")},
        crowns{game.Add<CurrencySettings>("crowns")}, gone{eng::Guid::random()};
    ShopSettingCollection& goods = game.Add<ShopSettingCollection>("goods");
    ShopProductSettings& pile = SellForMoney(game, goods, "pile", {gems, 10}, StoreProductType::Consumable);
    ShopProductSettings& crown
        = SellForMoney(game, goods, "crown", {crowns, 1}, StoreProductType::NonConsumable);
    SimulatedStore& store = dynamic_cast<SimulatedStore&>(game.Service<IBillingService>());
    IPurchaseService& shop = game.Service<IPurchaseService>();
    IInventoryController& inventory = game.Service<InventoryController>();
    PurchaseInfo& purchases = game.Service<PurchaseInfo>();
    ShopUserData& saved = game.UserData<ShopUserData>();

    void SetUp() override { game.Advance(8); } // until the store is open
    int Count(const ItemSettingsID& item) { return inventory.GetItemsCountByID(item); }
    PurchaseStatus Buy(const ShopProductSettings& product)
    {
        return game.Run(shop.BuyShopProduct(ShopProductSettingsId(product)));
    }
    int DeliverOwed() // as the castle does for who comes back
    {
        int delivered = 0;
        for (const ProductTransaction& transaction : saved.GetFinishedTransactions())
            delivered += purchases.Deliver(transaction.StoreProductId).has_value();
        return delivered;
    }
};

TEST_F(StoreOrders, APaymentBringsItsGoodsOnceWhateverTheStoreDoes)
{
    struct Case {
        const char* Why;
        StoreMood Mood;
        PurchaseStatus Status;
        int Gems;
        int GemsLater; // when the store has been asked again
    };
    const Case cases[] = {
        {"an honest store", {}, PurchaseStatus::Success, 10, 10},
        {"it refuses", {.Refuses = 1}, PurchaseStatus::Failed, 0, 0},
        {"it tells everything twice", {.Repeats = 1}, PurchaseStatus::Success, 10, 10},
        {"the parents must agree", {.Defers = 1}, PurchaseStatus::Deferred, 0, 10},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        inventory.Consume(ItemList{{gems, Count(gems)}});
        store.Mood = c.Mood;
        EXPECT_EQ(Buy(pile), c.Status);
        game.Advance(2);
        EXPECT_EQ(Count(gems), c.Gems);
        for (int i = 0; i < 2; ++i) {
            game.Service<IStoreWrapper>().RefreshPurchases();
            game.Advance(4);
            DeliverOwed();
        }
        EXPECT_EQ(Count(gems), c.GemsLater);
        EXPECT_TRUE(game.Run(store.FetchPurchases()).empty()) << "the store has nothing left to tell";
    }
}

TEST_F(StoreOrders, ASilentStoreLetsTheBuyerGoAndDeliversOnceItSpeaks)
{
    for (const float speed : {1.f, 0.f}) { // 0: cards are chosen in a battle
        SCOPED_TRACE(speed);
        eng::Time::current().setScale(speed);
        const int before = Count(gems);
        store.Mood = {.IsSilent = true, .Thinks = 40};
        eng::Task<PurchaseStatus> purchase = shop.BuyShopProduct(ShopProductSettingsId(pile));
        game.Advance(40);
        EXPECT_TRUE(purchase.pending()) << "the player still reads the store's own page";
        game.Advance(18);
        ASSERT_FALSE(purchase.pending());
        EXPECT_EQ(game.Run(purchase), PurchaseStatus::TimedOut);
        EXPECT_EQ(Buy(pile), PurchaseStatus::Failed) << "the order goes on";
        EXPECT_TRUE(shop.IsOffered(ShopProductSettingsId(pile)));
        game.Advance(200);
        EXPECT_EQ(Count(gems), before);
        store.Mood = {};
        game.Advance(10);
        EXPECT_EQ(Count(gems), before + 10);
        EXPECT_EQ(purchases.TakeUnseen().size(), 1u) << "the castle shows it";
        EXPECT_EQ(DeliverOwed(), 0);
        EXPECT_EQ(Buy(pile), PurchaseStatus::Success);
    }
}

TEST_F(StoreOrders, TheStoreHearsOfADeliveryOnceItIsOnTheDisk)
{
    constexpr const char* SaveFile = "UserDataV2.json";
    eng::dataFiles().remove(SaveFile);
    eng::dataFiles().makeFolder(SaveFile); // nothing can be saved
    EXPECT_EQ(Buy(pile), PurchaseStatus::Success);
    game.Advance(10);
    EXPECT_EQ(store.GetOrders().size(), 1u) << "a crash now would lose the goods";
    eng::dataFiles().remove(SaveFile);
    saved.Save();
    game.Service<IStoreWrapper>().RefreshPurchases();
    game.Advance(10);
    EXPECT_TRUE(store.GetOrders().empty());
    EXPECT_EQ(Count(gems), 10);
}

TEST_F(StoreOrders, NobodyPaysWhileNothingIsKept)
{
    auto& cloud = game.Service<CloudCopy>();
    const auto& records = game.UserData<PurchasesRecordData>();
    cloud.SetCanSave(false); // as for who has signed in as somebody else
    EXPECT_FALSE(shop.IsOffered(ShopProductSettingsId(pile)));
    store.Purchase("pile"); // on another device
    game.Advance(4);
    EXPECT_TRUE(records.GetRecords().empty()) << "nobody is told that it was used";
    cloud.SetCanSave(true);
    game.Service<IStoreWrapper>().RefreshPurchases();
    game.Advance(4);
    DeliverOwed();
    EXPECT_EQ(Count(gems), 10);
    EXPECT_TRUE(store.GetOrders().empty());
}

TEST_F(StoreOrders, WhatOnlyAnotherSaveKnowsOfIsMissingUnlessTheStoreTellsOfIt)
{
    using enum PurchaseStore;
    constexpr StoreProductType Consumable = StoreProductType::Consumable,
                               ForGood = StoreProductType::NonConsumable;
    struct Case {
        const char *Id, *Product;
        PurchaseStore Store;
        StoreProductType Type;
    };
    const Case cases[] = {
        {"known", "pile", Mock, Consumable}, {"gems", "pile", Mock, Consumable},
        {"money given back", "crown", Mock, ForGood}, // or the store tells of it
        {"on another phone", "crown", AppleAppStore, ForGood},
        {"no longer sold", "hat", Mock, ForGood}, // the store isn't asked about it
    };
    PurchasesRecordData theirs;
    for (const Case& c : cases) {
        ProductRecord record;
        record.m_TransId = c.Id;
        record.m_ProductId = c.Product;
        record.m_Store = c.Store;
        record.m_Type = c.Type;
        theirs.AddRecord(record);
    }
    game.UserData<PurchasesRecordData>().AddRecord(theirs.GetRecords().front());
    std::string missing;
    for (const ProductRecord& record : purchases.GetMissing(theirs))
        missing += record.m_TransId + ", ";
    EXPECT_EQ(missing, "gems, on another phone, no longer sold, ");
}

TEST_F(StoreOrders, AConfirmationWithoutAnAnswerHoldsUpNoOther)
{
    store.Mood = {.IgnoresThanks = true};
    EXPECT_EQ(Buy(pile), PurchaseStatus::Success);
    game.Advance(1); // it is thanked when the save is written
    store.Mood = {};
    EXPECT_EQ(Buy(crown), PurchaseStatus::Success);
    game.Advance(80); // it is thanked again
    EXPECT_EQ(store.GetOrders().size(), 1u) << "the pile's was confirmed, too; the crown stays";
    EXPECT_EQ(Count(gems), 10);
}

TEST_F(StoreOrders, WhatIsNotSoldAnyMoreStaysWithItsOwner)
{
    EXPECT_EQ(Buy(crown), PurchaseStatus::Success);
    for (const bool isSold : {false, true}) {
        crown.ProductEnabled = isSold;
        purchases.OnNonConsumablesFetched(PurchaseStore::Mock, {});
        EXPECT_EQ(Count(crowns), isSold ? 0 : 1) << "the store only tells of what it sells";
    }
}

TEST_F(StoreOrders, OneThatWaitsForConsentEndsNoNewPurchase)
{
    store.Mood = {.Defers = 1};
    EXPECT_EQ(Buy(pile), PurchaseStatus::Deferred);
    store.Mood = {.Delay = 10}; // the player thinks about the second one
    eng::Task<PurchaseStatus> second = shop.BuyShopProduct(ShopProductSettingsId(pile));
    game.Advance(1);
    store.Mood = {};
    game.Service<IStoreWrapper>().RefreshPurchases();
    game.Advance(2);
    EXPECT_TRUE(second.pending());
    EXPECT_EQ(game.Run(std::move(second)), PurchaseStatus::Success);
    game.Service<IStoreWrapper>().RefreshPurchases();
    game.Advance(4);
    DeliverOwed();
    EXPECT_EQ(Count(gems), 20);
}

/// The store isn't open yet when the test begins.
struct ClosedStore : StoreOrders {
    void SetUp() override { }
};

TEST_F(ClosedStore, SellsOnlyOnceItKnowsWhatWaitsThere)
{
    store.Mood = {.Defers = 1, .Forgets = 1};
    store.Purchase("pile"); // by the player's other device
    for (int i = 0; i < 100 && !game.Service<IStoreWrapper>().CanBuyProduct("pile"); ++i)
        game.Advance(0.1);
    store.Mood = {};
    EXPECT_EQ(Buy(pile), PurchaseStatus::Success);
}

TEST_F(ClosedStore, IsAskedLessAndLessOften)
{
    store.Mood.IsClosed = true;
    game.Advance(60);
    const auto complaints = std::ranges::count(reports.text(), '\n');
    EXPECT_GT(complaints, 3);
    EXPECT_LT(complaints, 10) << reports.text();
    store.Mood.IsClosed = false;
    game.Advance(70);
    EXPECT_EQ(Buy(pile), PurchaseStatus::Success);
}

TEST_F(ClosedStore, IsAskedAsSoonAsThereIsANet)
{
    store.Mood.IsClosed = true;
    game.Advance(70); // then it would rest for a minute
    store.Mood.IsClosed = false;
    Messages::Publish(ONLINE_STATUS_CHANGED, OnlineStatus::Online);
    game.Advance(5);
    EXPECT_EQ(Buy(pile), PurchaseStatus::Success);
}

TEST_F(StoreOrders, OneThatTheStoreCancelsBeforeItIsVerifiedCanBeBoughtAgain)
{
    auto& backend = game.Settings<BackendSetting>();
    backend.m_Hostname = "127.0.0.1";
    backend.m_Port = "1"; // nobody answers there
    backend.m_ApiKey = "secret";
    EXPECT_EQ(Buy(pile), PurchaseStatus::TimedOut);
    for (int i = 0; i < 500 && reports.text().find("delivering") == std::string::npos; ++i)
        game.Advance(0.2);
    EXPECT_TRUE(purchases.IsUnderWay("pile"));
    backend.m_Hostname = "";
    store.Refund(store.GetOrders().front().TransactionId);
    game.Service<IStoreWrapper>().RefreshPurchases();
    game.Advance(4);
    EXPECT_EQ(Count(gems), 0);
    EXPECT_EQ(Buy(pile), PurchaseStatus::Success);
}

TEST_F(StoreOrders, WhatIsOwnedForGoodKeepsAdsAwayForGood)
{
    crown.NoAdsReward = true;
    crown.NoAdsTimeOut = eng::TimeSpan::ofDays(1);
    Buy(crown);
    auto& time = game.Service<ITimeService>();
    time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(2));
    const auto daysLeft = [&] {
        return (game.UserData<AdvertisementUserData>().GetEndTimeNoAdsUTC() - time.UtcNow()).totalDays();
    };
    EXPECT_LT(daysLeft(), 0);
    for (int start = 0; start < 2; ++start) {
        game.Service<IStoreWrapper>().RefreshPurchases();
        game.Advance(4);
        EXPECT_NEAR(daysLeft(), 1, 0.01);
    }
}

TEST_F(StoreOrders, EachPaymentIsReportedOnce)
{
    struct Counter {
        std::vector<PurchaseReport> Reports;
        void OnReport(const PurchaseReport& report) { Reports.push_back(report); }
    } counter;
    const eng::Subscription listens
        = game.Service<IStoreWrapper>().PurchaseReported.subscribe({&counter, &Counter::OnReport});
    store.Mood = {.Repeats = 1};
    Buy(pile);
    Buy(crown);
    game.Service<IStoreWrapper>().RefreshPurchases(); // tells of the crown again
    game.Advance(4);
    ASSERT_EQ(counter.Reports.size(), 2u);
    EXPECT_EQ(counter.Reports[0].ProductId, "pile");
    EXPECT_NEAR(counter.Reports[0].Price, 4.99, 0.001);
    EXPECT_TRUE(counter.Reports[0].IsSandbox) << "the simulated store takes no money";
}

TEST_F(StoreOrders, NobodyWaitsForOneLongerThanTheGame)
{
    store.Mood = {.Delay = 10};
    const eng::Task<PurchaseStatus> purchase = shop.BuyShopProduct(ShopProductSettingsId(pile));
    game.Advance(1);
    EXPECT_TRUE(purchase.pending());
    purchases.OnFinish(game.Context);
    EXPECT_FALSE(purchase.pending());
}

TEST_F(StoreOrders, WhatCantBeGivenNowStaysOwed)
{
    pile.Rewards = {{gone}};
    EXPECT_EQ(Buy(pile), PurchaseStatus::Deferred);
    EXPECT_EQ(DeliverOwed(), 0);
    pile.Rewards = {{gems, 10}};
    EXPECT_EQ(DeliverOwed(), 1);
    EXPECT_EQ(DeliverOwed(), 0);
    EXPECT_EQ(Count(gems), 10);
    EXPECT_TRUE(game.UserData<PurchasesRecordData>().IsPayer());
}

TEST_F(StoreOrders, WhatOnlyAnotherVersionSellsWaitsForIt)
{
    ProductRecord record;
    record.m_ProductId = "heap";
    record.m_TransId = "from a save that was replaced";
    record.m_Store = PurchaseStore::Mock;
    purchases.OnProductPurchased(record, true);
    EXPECT_EQ(DeliverOwed(), 0);
    SellForMoney(game, goods, "heap", {gems, 30}, StoreProductType::Consumable);
    purchases.OnStart(game.Context);
    EXPECT_EQ(DeliverOwed(), 1);
    EXPECT_EQ(DeliverOwed(), 0);
    EXPECT_EQ(Count(gems), 30);
}

TEST_F(StoreOrders, WhatIsNoLongerSoldStillReachesWhoHasPaid)
{
    pile.Rewards = {{gone}}; // it can't be given yet
    EXPECT_EQ(Buy(pile), PurchaseStatus::Deferred);
    pile.Rewards = {{gems, 10}};
    pile.ProductEnabled = false;
    purchases.OnStart(game.Context);
    EXPECT_EQ(DeliverOwed(), 1);
    EXPECT_EQ(Count(gems), 10);
}

TEST_F(StoreOrders, SellersMarkADeliveryInItsSave)
{
    struct Seller {
        StoreOrders& Test;
        int Sold = 0;
        void OnDelivered(const ShopProductSettingsId& product)
        {
            Sold += product == ShopProductSettingsId(Test.pile);
            EXPECT_EQ(Test.Count(Test.gems), 10);
        }
    } seller{*this};
    shop.Delivered.add({&seller, &Seller::OnDelivered});
    Buy(pile);
    EXPECT_EQ(seller.Sold, 1);
    shop.Delivered.remove({&seller, &Seller::OnDelivered});
}

TEST_F(StoreOrders, AnalyticsHearOfEachSaleWhenItIsDelivered)
{
    ConsentForm::Keep({.AllowsAnalytics = true, .AllowsPersonalAds = true});
    game.Run(game.Service<IPrivacyService>().ResolveStartupAsync(game.Context));
    int sales = 0;
    const auto before = eng::setLogListener([&](eng::LogLevel, const std::string& text) {
        sales += text.starts_with("analytics: purchase_shop item_name=pile");
    });
    Buy(pile);
    EXPECT_EQ(sales, 1);
    store.Mood = {.Defers = 1};
    Buy(pile);
    EXPECT_EQ(sales, 1) << "the parents must agree first";
    for (int i = 0; i < 2; ++i) { // they do in between
        game.Service<IStoreWrapper>().RefreshPurchases();
        game.Advance(4);
    }
    purchases.DeliverUnseen("pile");
    EXPECT_EQ(sales, 2);
    eng::setLogListener(before);
}

TEST_F(StoreOrders, WhatIsOwnedForGoodComesBackAndGoesWithTheMoney)
{
    struct Counter {
        int Sales = 0;
        void OnSold(const ShopProductSettingsId&, const ShopProductPriceTier&) { ++Sales; }
    } counter;
    const eng::Subscription counting = shop.Sold.subscribe({&counter, &Counter::OnSold});
    EXPECT_EQ(Buy(crown), PurchaseStatus::Success);
    game.Advance(2);
    const auto ask = [&] {
        game.Service<IStoreWrapper>().RefreshPurchases();
        game.Advance(4);
    };
    inventory.Consume(ItemList{{crowns, 1}}); // as on a new device
    ask();
    EXPECT_EQ(Count(crowns), 1);
    ask();
    EXPECT_EQ(Count(crowns), 1);
    EXPECT_EQ(counter.Sales, 1) << "it was paid once";
    store.Refund(game.UserData<PurchasesRecordData>().GetPaidRecords().front().m_TransId);
    ask();
    EXPECT_EQ(Count(crowns), 0);
    EXPECT_FALSE(game.UserData<PurchasesRecordData>().IsPayer());
}

/// Each report of the store gives it anew, but never more of it.
TEST_F(StoreOrders, ATimeWithoutAdsLastsWhileItsProductIsOwned)
{
    crown.NoAdsReward = true;
    crown.NoAdsTimeOut = eng::TimeSpan::ofDays(30);
    auto& ads = game.UserData<AdvertisementUserData>();
    const auto daysLeft = [&] {
        return std::max((ads.GetEndTimeNoAdsUTC() - game.Service<ITimeService>().UtcNow()).totalDays(), 0.0);
    };
    const auto ask = [&] {
        game.Service<IStoreWrapper>().RefreshPurchases();
        game.Advance(4);
    };
    EXPECT_EQ(Buy(crown), PurchaseStatus::Success);
    ask();
    EXPECT_NEAR(daysLeft(), 30, 0.01);
    ads.SetTimeToNoAds(game.Service<ITimeService>().UtcNow() - eng::TimeSpan::ofDays(1)); // a month later
    ask();
    EXPECT_NEAR(daysLeft(), 30, 0.01);
    store.Refund(game.UserData<PurchasesRecordData>().GetPaidRecords().front().m_TransId);
    ask();
    EXPECT_EQ(daysLeft(), 0);
}

TEST_F(StoreOrders, WhatWasGivenBackAndBoughtAgainIsThereOnce)
{
    EXPECT_EQ(Buy(crown), PurchaseStatus::Success);
    store.Refund(game.UserData<PurchasesRecordData>().GetPaidRecords().front().m_TransId);
    EXPECT_EQ(Buy(crown), PurchaseStatus::Success); // before the game has heard of it
    game.Service<IStoreWrapper>().RefreshPurchases();
    game.Advance(4);
    EXPECT_EQ(Count(crowns), 1);
    EXPECT_EQ(game.UserData<PurchasesRecordData>().GetPaidRecords().size(), 1u);
}

} // namespace
} // namespace Corvane
