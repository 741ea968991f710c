#include "Reports.h"
#include "TestGame.h"

#include "desktop/SimulatedStore.h"
#include "inventory/InventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "shop/IPurchaseService.h"
#include "shop/ShopCommonSetting.h"
#include "shop/ShopUserData.h"
#include "userdata/IUser.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// A sword for 10 coins, twice, then for 30; an hour... ten seconds later everything begins anew.
struct PurchaseTest : testing::Test {
    TestGame game;
    Reports reports;
    const ItemSettingsID coins{game.Add<CurrencySettings>("coins")},
        swords{game.Add<CurrencySettings>("swords")}, gone{eng::Guid::random()};
    ShopProductSettings& sword
        = game.Add<ShopProductSettings>("sword", game.Add<ShopSettingCollection>("goods"));
    const ShopProductSettingsId id{sword};
    IPurchaseService& shop = game.Service<IPurchaseService>();
    IInventoryController& inventory = game.Service<InventoryController>();

    void SetUp() override
    {
        sword.ItemRewards = true;
        sword.Rewards = {{swords}};
        sword.m_PriceTiers.resize(2);
        SetPrice(sword.m_PriceTiers[0], PriceType::InventoryItem, 2, 10);
        SetPrice(sword.m_PriceTiers[1], PriceType::InventoryItem, 1, 30);
        sword.ResetTimeOffsetToTier1 = eng::TimeSpan::ofSeconds(10);
    }
    void SetPrice(ShopProductPriceTier& tier, PriceType type, int buyCount, int price)
    {
        tier.Data = {static_cast<int>(type), 0, buyCount, 0};
        tier.PriceItems = {{coins, price}};
        tier.m_AndroidProductId = "sword";
    }
    PurchaseStatus Buy() { return game.Run(shop.BuyShopProduct(id)); }
    void Give(int count) { inventory.ClaimReward({{coins, count}}); }
    int Count(const ItemSettingsID& item) { return inventory.GetItemsCountByID(item); }
    eng::DateTime Now() { return game.Service<ITimeService>().Now(); }
};

TEST_F(PurchaseTest, PricesMoveOnEndAndBeginAnew)
{
    Give(100);
    const eng::DateTime end = Now() + sword.ResetTimeOffsetToTier1;
    const int coinsLeft[] = {90, 80, 50};
    for (const int left : coinsLeft) {
        EXPECT_EQ(Buy(), PurchaseStatus::Success);
        EXPECT_EQ(Count(coins), left);
        game.Advance(1); // only the first purchase decides when the prices begin anew
    }
    EXPECT_EQ(Count(swords), 3);
    EXPECT_EQ(shop.CanBuyProduct(id).Tier, nullptr);
    EXPECT_LT((shop.CanBuyProduct(id).ResetTime - end).magnitude(), eng::TimeSpan::ofSeconds(0.1));
    EXPECT_EQ(shop.GetPriceInfo(id), &sword.m_PriceTiers[1]) << "the last price stays on show";
    EXPECT_EQ(shop.GetPriceLabel(id).Text, game.Service<ITimeService>().GetLocalizedTime(end - Now()));
    EXPECT_EQ(Buy(), PurchaseStatus::Failed);
    EXPECT_EQ(Count(coins), 50);
    game.Advance(7.1);
    EXPECT_EQ(shop.CanBuyProduct(id).Tier, &sword.m_PriceTiers[0]);
    EXPECT_EQ(shop.GetNumberOfPriceTiers(id).Bought, 0);

    shop.SetProductPriceTier(id, 2, end + eng::TimeSpan::ofDays(9));
    EXPECT_EQ(shop.CanBuyProduct(id).Tier, &sword.m_PriceTiers[1]);
    shop.RemoveProductTierResetTime(id);
    EXPECT_EQ(shop.CanBuyProduct(id).Tier, &sword.m_PriceTiers[0]);
}

TEST_F(PurchaseTest, AsksBeforeSomeCurrenciesGoAndBeforeAllIfThePlayerWants)
{
    game.Settings<ShopCommonSetting>().m_AlwaysConfirmed = {swords};
    EXPECT_FALSE(shop.IsConfirmationWanted({{coins, 5}}));
    EXPECT_TRUE(shop.IsConfirmationWanted({{coins, 5}, {swords, 1}}));
    game.UserData<ShopUserData>().SetConfirmation(true);
    EXPECT_TRUE(shop.IsConfirmationWanted({{coins, 5}}));
}

TEST_F(PurchaseTest, HidesWhatCantBeHadHere)
{
    EXPECT_TRUE(shop.IsOffered(id)) << "to look at, without a coin";
    SetPrice(sword.m_PriceTiers[0], PriceType::InAppPurchase, 1, 0);
    game.Settings<ShopCommonSetting>().AwaitedPriceText = LocalizedTermId("SHOP_PRICE_AWAITED");
    EXPECT_FALSE(shop.IsOffered(id)) << "the store hasn't answered yet";
    EXPECT_EQ(shop.GetPriceLabel(id).Text, "Waiting…") << "offers show it all the same";
    game.Advance(8);
    EXPECT_TRUE(shop.IsOffered(id));
    EXPECT_EQ(shop.GetPriceLabel(id).Text, "US$ 0.00");
    dynamic_cast<SimulatedStore&>(game.Service<IBillingService>()).Disconnect();
    EXPECT_FALSE(shop.IsOffered(id));
    game.Advance(8);
    EXPECT_TRUE(shop.IsOffered(id));
    sword.m_AvailabilityCondition = std::make_unique<FalseCondition>();
    EXPECT_FALSE(shop.IsOffered(id));
}

TEST_F(PurchaseTest, NamesAllPartsOfAPrice)
{
    ShopProductPriceTier& tier = sword.m_PriceTiers[0];
    game.Settings<ShopCommonSetting>().RewardedVideoIcon = eng::AssetAddress("icons/ad");
    const auto texts = [&] {
        std::string all;
        for (const IPurchaseService::PriceLabel& part : shop.GetPriceLabels(id))
            all += part.Text + (part.Icon.isEmpty() ? "; " : " and its icon; ");
        return all;
    };
    EXPECT_EQ(texts(), "10; ");
    tier.PriceItems.push_back({swords, 3});
    EXPECT_EQ(texts(), "10; 3; ");
    SetPrice(tier, PriceType::InventoryItemAndRewardedVideo, 1, 10);
    EXPECT_EQ(texts(), "10;  and its icon; ");
    SetPrice(tier, PriceType::RewardedVideo, 1, 10);
    EXPECT_EQ(texts(), " and its icon; ") << "the items belong to another kind of price";
}

TEST_F(PurchaseTest, ADaysPricesEndAtMidnight)
{
    sword.m_PriceTiers = {};
    sword.m_PriceTiers.resize(1);
    SetPrice(sword.m_PriceTiers[0], PriceType::Free, 1, 0);
    sword.UnlockNextDay = true;
    sword.ResetTimeOffsetToTier1 = eng::TimeSpan::ofHours(6);
    EXPECT_EQ(Buy(), PurchaseStatus::Success);
    const eng::DateTime today = Now().date();
    EXPECT_EQ(shop.CanBuyProduct(id).ResetTime, today + eng::TimeSpan::ofHours(30));
}

TEST_F(PurchaseTest, SellsForTheFullPriceOrNotAtAll)
{
    struct Case {
        const char* Why;
        ItemList Rewards;
        PriceType Type;
        int Coins;
        PurchaseStatus Status;
        int CoinsLeft, Swords;
    };
    const Case cases[] = {
        {"the last coin", {{swords}}, PriceType::InventoryItem, 10, PurchaseStatus::Success, 0, 1},
        {"a coin short", {{swords}}, PriceType::InventoryItem, 9, PurchaseStatus::Failed, 9, 0},
        {"for nothing", {{swords}}, PriceType::Free, 9, PurchaseStatus::Success, 9, 1},
        {"goods that break half way", {{swords}, {gone}}, PriceType::InventoryItem, 10,
            PurchaseStatus::Failed, 10, 0},
        {"coins don't pay for themselves", {{coins, 50}}, PriceType::InventoryItem, 0, PurchaseStatus::Failed,
            0, 0},
        {"coins for coins", {{coins, 50}}, PriceType::InventoryItem, 10, PurchaseStatus::Success, 50, 0},
        {"there are no videos", {{swords}}, PriceType::InventoryItemAndRewardedVideo, 10,
            PurchaseStatus::Failed, 10, 0},
        {"a price that nobody knows", {{swords}}, static_cast<PriceType>(9), 10, PurchaseStatus::Failed, 10,
            0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        static_cast<InventoryController&>(inventory).GetUserInventory().DeleteAllItems();
        shop.RemoveProductTierResetTime(id);
        Give(c.Coins);
        sword.Rewards = c.Rewards;
        SetPrice(sword.m_PriceTiers[0], c.Type, 2, 10);
        EXPECT_EQ(game.Run(shop.ProcessPurchase(id, &sword.m_PriceTiers[0])).Status, c.Status);
        EXPECT_EQ(Count(coins), c.CoinsLeft);
        EXPECT_EQ(Count(swords), c.Swords);
        EXPECT_EQ(shop.GetNumberOfPriceTiers(id).Bought, c.Status == PurchaseStatus::Success);
    }
}

TEST_F(PurchaseTest, WhoHasAPassNeedNotWatchVideos)
{
    const ItemSettingsID pass(game.Add<CurrencySettings>("pass"));
    struct Case {
        const char* Why;
        bool AreTickets;
        int Passes;
        PurchaseStatus Status;
        int PassesLeft;
    };
    const Case cases[] = {
        {"there are no videos", false, 0, PurchaseStatus::Failed, 0},
        {"holding one is enough", false, 1, PurchaseStatus::Success, 1},
        {"a ticket short", true, 2, PurchaseStatus::Failed, 2},
        {"tickets are used up", true, 4, PurchaseStatus::Success, 1},
    };
    SetPrice(sword.m_PriceTiers[0], PriceType::RewardedVideo, 9, 0);
    sword.m_PriceTiers[0].AdsFreePriceItem = pass;
    sword.m_PriceTiers[0].AdsFreeItemCount = 3;
    for (const Case& c : cases) {
        static_cast<InventoryController&>(inventory).GetUserInventory().DeleteAllItems();
        if (c.Passes > 0)
            inventory.ClaimReward({{pass, c.Passes}});
        game.Settings<ShopCommonSetting>().m_UseAdsFreeAsTickets = c.AreTickets;
        EXPECT_EQ(Buy(), c.Status) << c.Why;
        EXPECT_EQ(Count(pass), c.PassesLeft) << c.Why;
    }
}

/// Spends what it hears of.
struct Meddler {
    PurchaseTest& Test;
    void OnChange(const ItemPointer& item, ItemChangeStatus, int diff)
    {
        if (diff > 0 && item->GetSettingsID() == Test.swords)
            Test.inventory.Consume(item->ItemUID(), diff);
    }
};

TEST_F(PurchaseTest, PriceAndGoodsAreSavedTogetherWhoeverSpendsInBetween)
{
    Give(10);
    game.Advance(0.02);
    const int before = game.Service<IUserCloudSync>().SaveRevision();
    Meddler meddler{*this};
    inventory.RegisterAnyItemChange({&meddler, &Meddler::OnChange});
    EXPECT_EQ(Buy(), PurchaseStatus::Success);
    inventory.UnRegisterAnyItemChange({&meddler, &Meddler::OnChange});
    game.Advance(0.04);
    EXPECT_EQ(game.Service<IUserCloudSync>().SaveRevision(), before + 1);
    EXPECT_EQ(Count(swords), 0);
}

TEST_F(PurchaseTest, GivesWhatAPriceIsPaidForInTheSameSave)
{
    struct Cook {
        PurchaseTest& Test;
        int Dinners = 0, CoinsThen = -1;
        const eng::LifeMark Life;
        const eng::LifeMark& lifeMark() const { return Life; }
        void Serve()
        {
            ++Dinners;
            CoinsThen = Test.Count(Test.coins);
        }
    };
    Give(30);
    game.Advance(0.02);
    const int before = game.Service<IUserCloudSync>().SaveRevision();
    auto cook = std::make_unique<Cook>(*this);
    const ProductUse dinner{.Give = {cook.get(), &Cook::Serve}};
    EXPECT_EQ(game.Run(shop.BuyShopProduct(id, dinner)), PurchaseStatus::Success);
    game.Advance(0.04);
    EXPECT_EQ(cook->Dinners, 1);
    EXPECT_EQ(cook->CoinsThen, 20);
    EXPECT_EQ(game.Service<IUserCloudSync>().SaveRevision(), before + 1);
    cook.reset();
    EXPECT_EQ(game.Run(shop.BuyShopProduct(id, dinner)), PurchaseStatus::Failed) << "nobody would serve it";
    EXPECT_EQ(Count(coins), 20);
}

TEST_F(PurchaseTest, TellsOfChangesOnceAFrame)
{
    struct Listener {
        int Changes = 0;
        void OnChange() { ++Changes; }
    } listener;
    shop.ProductsChanged.add({&listener, &Listener::OnChange});
    for (int i = 0; i < 5; ++i)
        shop.SetProductPriceTier(id, 1, eng::DateTime::max());
    game.Advance(0.04);
    EXPECT_EQ(listener.Changes, 1);
    shop.ProductsChanged.remove({&listener, &Listener::OnChange});
}

TEST_F(PurchaseTest, OnePurchaseOfAProductAtATime)
{
    Give(100);
    struct Greedy {
        PurchaseTest& Test;
        PurchaseStatus Second = PurchaseStatus::Success;
        void OnChange(const ItemPointer&, ItemChangeStatus, int)
        {
            Second = Test.game.Run(Test.shop.BuyShopProduct(Test.id));
        }
    } greedy{*this};
    inventory.RegisterItemChange(coins, {&greedy, &Greedy::OnChange});
    inventory.UnRegisterItemChange(coins, {&greedy, &Greedy::OnChange});
    EXPECT_EQ(greedy.Second, PurchaseStatus::Success) << "alone it works";
    inventory.RegisterItemChange(swords, {&greedy, &Greedy::OnChange});
    Buy();
    EXPECT_EQ(greedy.Second, PurchaseStatus::None);
    inventory.UnRegisterItemChange(swords, {&greedy, &Greedy::OnChange});
}

} // namespace
} // namespace Corvane
