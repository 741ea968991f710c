/*
 * Shops in a running game and checks what the player owns, which scenery is on top and what can be
 * seen on it. The fixture holds the player and the helpers that open the shop, tap prices, agree
 * to questions and set amounts. Settings, the simulated store's mood and the clock are changed
 * before the step that depends on them. The last test does without the fixture and shops in the
 * middle of a battle.
 */
#include "battle/run/StagePlayer.h"
#include "designer/GameData.h"
#include "engine/text/Texts.h"

#include "desktop/SimulatedStore.h"
#include "inventory/IInventoryController.h"
#include "quests/Deeds.h"
#include "shop/IPurchaseService.h"
#include "shop/IShopService.h"
#include "shop/ShopUserData.h"
#include "shop/deals/DailyDealService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"
#include "userdata/CommonData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// A player at the hub who goes shopping.
struct PlayShop : testing::Test {
    Player player;
    static constexpr const char* gems = "Items/Currencies/Gems";
    static constexpr const char* coins = "Items/Currencies/Coins";
    static constexpr const char* energy = "Items/Currencies/Energy";

    void GoShopping()
    {
        // Show is not awaited itself; ComeTo waits until the shop has come up.
        player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Shop"));
        player.ComeTo("Shop");
    }
    // Many tiles have a price, so the path names the tile first: "Wooden Chest > Price" is the
    // price within that tile.
    void TapPriceOf(const std::string& product) { player.Tap(product + " > Price"); }
    void PayGemsFor(const char* product)
    {
        TapPriceOf(product);
        Agree();
    }
    void Agree() // gems don't go without a question
    {
        player.ComeTo("BuyProduct");
        player.Tap("Pay");
    }
    int Count(const char* item)
    {
        return player.Service<IInventoryController>().GetItemsCountByID(Named<ItemSettingsID>(item));
    }
    void Spend(const char* item, int left)
    {
        // Consumes the difference: with 50 owned and 13 to be left, 37 go. The player must own at
        // least that many, or the amount turns negative.
        player.Service<IInventoryController>().Consume({{Named<ItemSettingsID>(item), Count(item) - left}});
    }
};

TEST_F(PlayShop, TheGiftOfTheDayIsBackTomorrow)
{
    // Amounts are compared with what was there before, so the test doesn't depend on what a new
    // player starts with.
    const int before = Count(gems);
    GoShopping();
    player.Tap("Take");
    player.ComeTo("Goods");
    EXPECT_TRUE(player.Sees("100"));
    EXPECT_EQ(Count(gems), before + 10) << "it's the player's before the screen shows it";
    player.Tap("All right");
    player.ComeTo("Shop");
    // The button can still be tapped, but no goods may follow.
    player.Tap("Take");
    player.Wait(1);
    EXPECT_EQ(player.Scenery(), "Shop") << "once a day";

    // Closing and opening the game shows that the claim was saved and not merely remembered by the
    // running shop.
    player.CloseGame();
    player.OpenGame();
    player.ComeTo("Hub");
    GoShopping();
    player.Tap("Take");
    player.Wait(1);
    EXPECT_EQ(Count(gems), before + 10) << "a restart brings no other one";

    auto& time = player.Service<ITimeService>();
    // Moves on from the service's own present time, so exactly one day passes, whatever the clock
    // said.
    time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(1));
    player.Wait(0.2);
    player.Tap("Take");
    player.ComeTo("Goods");
    // Two gifts of 10 were taken; the taps in between added nothing.
    EXPECT_EQ(Count(gems), before + 20);
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayShop, SellsGemsForMoneyWhenTheStoreAgrees)
{
    const int before = Count(gems);
    player.Context().UserData().Require<ShopUserData>()->SetConfirmation(true); // the store asks anyway
    player.Wait(5); // until the store is open
    GoShopping();
    // Tapped without Agree: money prices are confirmed in the store's dialog, even with the
    // confirmation switched on.
    TapPriceOf("Handful of Gems");
    player.Wait(2);
    player.Tap("No");
    player.Wait(2);
    player.ComeTo("Shop"); // without another word
    // A refusal must leave the gems alone and the tile usable, as the same price is tapped again
    // next.
    EXPECT_EQ(Count(gems), before);
    TapPriceOf("Handful of Gems");
    player.Wait(2);
    player.Tap("Yes");
    player.ComeTo("Treasure");
    EXPECT_EQ(Count(gems), before + 80);
    player.Tap("All right");
    player.ComeTo("Shop");
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayShop, SellsTheFirstHeapOnceEvenIfItComesLater)
{
    const int before = Count(gems);
    player.Wait(5);
    auto& store = dynamic_cast<SimulatedStore&>(player.Service<IBillingService>());
    // Puts off the first purchase: after "Yes" there is only an Info dialog, and the gems come
    // later.
    store.Mood.Defers = 1;
    GoShopping();
    TapPriceOf("First Heap");
    player.Wait(2);
    player.Tap("Yes");
    player.ComeTo("Info");
    player.Tap("All right");
    player.ComeTo("Shop");
    // Leaves the shop, so the late delivery has to find the player at the hub.
    player.Tap("Castle");
    player.ComeTo("Hub");
    // The subscription needs an object with a life mark, hence the small type. The condition adds
    // 1 for a product taken for real money and 0 for other deeds.
    struct Counter {
        int Count = 0;
        eng::LifeMark Life;
        const eng::LifeMark& lifeMark() const { return Life; }
        void Hear(const Deed& deed)
        {
            Count += deed.Kind == DeedKind::ProductTaken && deed.PaidBy == PriceType::InAppPurchase;
        }
    } bought;
    Messages::Subscribe(DEED_DONE, {&bought, &Counter::Hear});
    for (int i = 0; i < 2; ++i) { // the parents agree in between
        player.Service<IStoreWrapper>().RefreshPurchases();
        player.Wait(2);
    }
    player.ComeTo("Treasure");
    // Purchases were refreshed twice, yet the gems and the deed may come only once.
    EXPECT_EQ(Count(gems), before + 1000);
    EXPECT_EQ(bought.Count, 1) << "quests count it, too";
    // No price tier is left, which means the offer can't be bought a second time.
    EXPECT_FALSE(player.Service<IPurchaseService>()
            .CanBuyProduct(Named<ShopProductSettingsId>("Shop/Offers/First Heap"))
            .Tier);
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayShop, KeepsWhatIsOnItsWayInItsPlace)
{
    player.Wait(5);
    // Assigns the whole mood, so fields not named here fall back to their defaults.
    dynamic_cast<SimulatedStore&>(player.Service<IBillingService>()).Mood
        = {.AsksPlayer = false, .IsSilent = true};
    GoShopping();
    const auto isInPlace = [&] { // between the others; its tile is its own
        // Compares positions across the screen: the offer must lie right of one neighbour and left
        // of the other. The same check runs before the purchase and while it is pending.
        const float x = player.PixelOf("First Heap").x;
        return player.PixelOf("Handful of Gems").x < x && x < player.PixelOf("Sack of Gems").x;
    };
    EXPECT_TRUE(isInPlace());
    TapPriceOf("First Heap");
    player.Wait(18); // the store takes its time
    player.ComeTo("Info");
    player.Tap("All right");
    player.ComeTo("Shop");
    EXPECT_TRUE(player.Sees("First Heap > On its way"));
    // The ordinary heap must not take the tile while the first one is still on its way.
    EXPECT_FALSE(player.Sees("Heap of Gems"));
    EXPECT_TRUE(isInPlace());
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayShop, TellsWhenAScreenOfAPurchaseIsBroken)
{
    player.Wait(5);
    dynamic_cast<SimulatedStore&>(player.Service<IBillingService>()).Mood.AsksPlayer = false;
    // Both screens get a template address that leads nowhere. The first only covers the wait for
    // the store, so that purchase must still succeed; the second asks for consent, so without it
    // nothing may be taken.
    for (const char* screen : {"Sceneries/WaitForStore", "Sceneries/BuyProduct"})
        Change(Named<ScenerySettingId>(screen)).ScreenTemplate = eng::AssetAddress("templates/none");
    const int before = Count(gems);
    GoShopping();
    TapPriceOf("Handful of Gems");
    player.ComeTo("Treasure");
    EXPECT_EQ(Count(gems), before + 80) << "that one is only a cover";
    player.Tap("All right");
    player.ComeTo("Shop");
    TapPriceOf("Golden Chest");
    player.ComeTo("Info");
    EXPECT_TRUE(player.Sees("That didn't work. You have paid nothing."));
    // Still only the 80 from the first purchase: the failed chest cost no gems.
    EXPECT_EQ(Count(gems), before + 80);
}

TEST_F(PlayShop, ShowsAllThatAPriceTakes)
{
    const auto golden = Named<ShopProductSettingsId>("Shop/Goods/Golden Chest");
    // A reference into the settings, so the assignment changes the product itself. It has to
    // happen before the shop opens and builds its tiles.
    ItemList& price = Change(golden).m_PriceTiers.front().PriceItems;
    price = {{Named<ItemSettingsID>(coins), 321}, {Named<ItemSettingsID>(gems), 23}};
    player.Service<IShopService>().OpenShop(ShopVisit::For(golden));
    player.ComeTo("Shop");
    for (const char* part : {"321", "23"})
        EXPECT_TRUE(player.Sees("Golden Chest > " + std::string(part))) << part;
    // Covers the coin part of the price, since a price that can't be paid doesn't lead to the
    // question.
    player.Service<IInventoryController>().ClaimReward({{Named<ItemSettingsID>(coins), 321}});
    player.Tap("Chests > 321");
    player.ComeTo("BuyProduct");
    for (const char* part : {"321", "23"})
        EXPECT_TRUE(player.Sees("Pay > " + std::string(part))) << part;
}

TEST_F(PlayShop, PricesMoveOnAndRedOnesLeadToWhatIsMissing)
{
    // Opens one chest and comes back to the shop. The free one skips the question; a paid one goes
    // through PayGemsFor.
    const auto openChest = [&](bool isFree) {
        isFree ? TapPriceOf("Wooden Chest") : PayGemsFor("Wooden Chest");
        player.TakeRewards();
        player.ComeTo("Shop");
    };
    // With 13 gems, the free chest leaves 13 and the second costs 8 and leaves 5. That is too
    // little for the third, so its tap must keep the player in the shop.
    Spend(gems, 13);
    player.Wait(3); // until the platform's store is open, and its gems take their place
    player.Service<IShopService>().OpenShop(
        ShopVisit::For(Named<ShopProductSettingsId>("Shop/Goods/Wooden Chest")));
    player.ComeTo("Shop");
    openChest(true);
    EXPECT_EQ(Count(gems), 13) << "the first one is free";
    openChest(false);
    EXPECT_EQ(Count(gems), 5);
    const int coinsBefore = Count(coins);
    TapPriceOf("Wooden Chest");
    player.Wait(1);
    EXPECT_EQ(player.Scenery(), "Shop");
    EXPECT_EQ(Count(coins), coinsBefore) << "there was no third one";
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayShop, WhoLacksGemsElsewhereIsLedToTheShopAndBack)
{
    Spend(gems, 0);
    // Less than full energy, so that there is some to buy; with no gems, the tap on its price of
    // 20 leads to the shop.
    Spend(energy, 7);
    player.Tap("Energy");
    player.ComeTo("Energy");
    player.Tap("20");
    player.ComeTo("Shop");
    // A shop opened from elsewhere has no tabs but a way back.
    EXPECT_FALSE(player.Sees("Tabs"));
    player.Tap("Take");
    player.ComeTo("Goods");
    player.Tap("All right");
    player.ComeTo("Shop");
    // The gift brought only 10 of the 20 gems needed, so the player returns by hand and the price
    // stays unpaid.
    player.Tap("Back");
    player.ComeTo("Energy");
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayShop, KeepsItsTabsForWhoComesBackToIt)
{
    Spend(gems, 0);
    // Also fixes the text of the energy display, which is tapped as "7/30" below.
    Spend(energy, 7);
    player.Tap("Shop");
    player.ComeTo("Shop");
    player.Tap("7/30");
    player.ComeTo("Energy");
    player.Tap("20");
    player.ComeTo("Shop");
    // This second visit comes from the energy dialog and hides the tabs. The first visit lies
    // beneath it and must have them again, without "Back", once the dialog is closed.
    EXPECT_FALSE(player.Sees("Tabs"));
    player.Tap("Back");
    player.ComeTo("Energy");
    player.Tap("Close");
    player.ComeTo("Shop");
    EXPECT_TRUE(player.Sees("Tabs"));
    EXPECT_FALSE(player.Sees("Back"));
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayShop, RedPricesOfUpgradesLeadToTheShop)
{
    // Ten coins can't pay the upgrade, so "More" stands in place of "Upgrade". The purse adds 200,
    // and of these 210 the upgrade takes 120, which leaves 90.
    Spend(coins, 10);
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Castle"));
    player.ComeTo("Castle");
    player.Tap("More");
    player.ComeTo("Shop");
    PayGemsFor("Purse of Coins");
    player.ComeTo("Goods");
    player.Tap("All right");
    player.ComeTo("Shop");
    player.Tap("Back");
    player.ComeTo("Castle");
    EXPECT_FALSE(player.Sees("More")) << "210 coins are enough";
    player.Tap("Upgrade");
    EXPECT_EQ(Count(coins), 90);
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayShop, PricesKnowWhatWasBoughtMeanwhile)
{
    Spend(coins, 0);
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Fusion"));
    player.ComeTo("Fusion");
    player.Tap("More");
    player.ComeTo("Shop");
    // Handed over directly, past the shop, so the price has to notice the inventory's change and
    // not a purchase.
    player.Service<IInventoryController>().ClaimReward({{Named<ItemSettingsID>(coins), 5000}});
    player.Tap("Back");
    player.ComeTo("Fusion");
    EXPECT_FALSE(player.Sees("More"));
    // The other way round, with the screen open: the price must turn back without being shown
    // anew.
    Spend(coins, 0);
    player.Wait(0.1);
    EXPECT_TRUE(player.Sees("More"));
    EXPECT_EQ(player.Errors, "");
}

/// What isn't open yet would take the gems for a week that is none.
TEST_F(PlayShop, LeadsOnlyToWhatIsOpen)
{
    GoShopping();
    EXPECT_TRUE(player.Sees("Passes"));
    EXPECT_FALSE(player.Sees("Week") || player.Sees("Friend"));
    player.HasWon(5);
    // Opened again after the wins, as the shop must now show both tabs, each with its mark.
    GoShopping();
    EXPECT_TRUE(player.Sees("Week > !"));
    EXPECT_TRUE(player.Sees("Friend > !"));
    auto& common = *player.Context().UserData().Require<CommonData>();
    // A copy: the changed flag counts only once SetFriendInvite writes it back.
    FriendInviteWindow window = common.GetFriendInvite();
    window.IsRewardClaimed = true;
    common.SetFriendInvite(window);
    // The shop stays open meanwhile, so the mark must go by itself.
    player.Wait(1.5);
    EXPECT_FALSE(player.Sees("Friend > !"));
}

TEST_F(PlayShop, AsksFirstWhetherGemsAreToGo)
{
    GoShopping();
    // Each price is refused first and then paid: the refusal must leave the amount as it was, the
    // payment takes 5 or 20 gems. The amount is read anew for each price, because the first one
    // was really paid.
    for (const auto& [price, gemsLess] : {std::pair("Other offers", 5), {"Energy > Price", 20}}) {
        SCOPED_TRACE(price);
        const int before = Count(gems);
        for (const bool buys : {false, true}) {
            player.Tap(price);
            player.ComeTo("BuyProduct");
            player.Tap(buys ? "Pay" : "No");
            player.ComeTo("Shop");
            EXPECT_EQ(Count(gems), buys ? before - gemsLess : before);
        }
        // Brings the energy tile into reach for the next round.
        player.Service<IShopService>().OpenShop(
            ShopVisit::For(Named<ShopProductSettingsId>("Shop/Products/Energy")));
        player.Wait(0.5);
    }
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayShop, NeverAsksWhetherAGiftIsWanted)
{
    // Even with the confirmation on, the free gift must go straight to the goods.
    player.Context().UserData().Require<ShopUserData>()->SetConfirmation(true);
    GoShopping();
    player.Tap("Take");
    player.ComeTo("Goods");
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayShop, BringsOtherDealsEachTimeThePlayerPaysForThem)
{
    auto& deals = player.Service<DailyDealService>();
    const auto vendor = Named<DailyDealVendorSettingId>("DailyDeals/Vendor");
    deals.UpdateVendor(vendor);
    std::set<std::string> seen;
    // Four sets of three deals make the 12 names expected below. A name that comes twice is
    // reported at once, because insert then returns false.
    for (int set = 0; set < 4; ++set) { // more can't be had on a day
        for (const ShopProductSettingsId& product : deals.GetCurrentShopProducts(vendor))
            EXPECT_TRUE(seen.insert(product->GetName()).second) << product->GetName() << " again";
        // Announces the reroll product as delivered, so the deals change without any payment or
        // screen.
        player.Service<IPurchaseService>().Delivered.tell(vendor->RerollShopProduct);
    }
    EXPECT_EQ(seen.size(), 12u);
}

TEST_F(PlayShop, StaysWhereThePlayerWasWhenAChestIsOpened)
{
    player.Wait(3);
    player.Tap("Shop");
    player.ComeTo("Shop");
    const eng::Vec2 middle(540, 1200);
    player.Drag(middle, middle + eng::Vec2(0, 100));
    // Lets the scrolling come to rest, or the position noted next would still be moving.
    player.Wait(2);
    const eng::Vec2 before = player.PixelOf("Wooden Chest");
    TapPriceOf("Wooden Chest");
    player.TakeRewards();
    player.ComeTo("Shop");
    player.Wait(0.5);
    // Opening the chest covered the shop for a while; coming back may shift the tile by 2 pixels
    // at most.
    EXPECT_NEAR(player.PixelOf("Wooden Chest").y, before.y, 2);
    // Leaves the shop for good, so the next visit is a new one and must not keep the scrolled
    // position.
    player.Tap("Castle");
    player.ComeTo("Hub");
    player.Tap("Shop");
    player.ComeTo("Shop");
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("Take"));
    EXPECT_GT(std::abs(player.PixelOf("Wooden Chest").y - before.y), 100) << "a new visit begins on top";
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayShop, HandsOverWhatOffersPayAtOnce)
{
    const int before = Count(gems);
    player.Wait(5); // until there are offers
    GoShopping();
    player.Wait(2);
    player.Tap("Offer wall");
    player.WaitUntil([&] { return player.Sees("Thanks"); }, "the end of the offer");
    player.Tap("Thanks");
    player.ComeTo("Goods");
    EXPECT_TRUE(player.Sees("Earned with offers"));
    // Only more than before is asked for, as the amount is up to the offer.
    EXPECT_GT(Count(gems), before);
    player.Tap("All right");
    player.ComeTo("Shop");
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayShop, LetsPlayersLookAtWhoTheyBought)
{
    // Enough for both deals, so neither purchase is led astray by a lack of gems.
    player.Service<IInventoryController>().ClaimReward({{Named<ItemSettingsID>(gems), 1000}});
    const std::pair<const char*, const char*> deals[]
        = {{"Sister in Need", "Look at character"}, {"Lakeside Plans", "Look at castle"}};
    for (const auto& [deal, look] : deals) {
        SCOPED_TRACE(deal);
        const auto product = Named<ShopProductSettingsId>(std::string("Shop/FeaturedShop/") + deal);
        auto& shop = player.Service<IPurchaseService>();
        // The purchase is held while the helper agrees to it; awaiting it here would block before
        // "Pay" is tapped.
        const auto purchase = shop.BuyShopProduct(product);
        Agree();
        player.ComeTo("Goods");
        player.Tap(look);
        player.Wait(2);
        // Leaving the goods isn't enough: the button must lead to a screen of its own and not just
        // back to the hub.
        EXPECT_NE(player.Scenery(), "Goods");
        EXPECT_NE(player.Scenery(), "Hub");
        EXPECT_FALSE(shop.IsOffered(product)) << "nobody needs a second one";
        // Closes whatever lies on top, one screen after another, so the next deal starts from the
        // hub.
        while (player.Scenery() != "Hub")
            player.WaitFor(player.Service<ISceneryService>().CloseTopScenery());
    }
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayShop, BuysAtOnceAndLeavesTheShop)
{
    auto& shop = player.Service<IShopService>();
    ShopVisit visit = ShopVisit::For(Named<ShopProductSettingsId>("Shop/Goods/Purse of Coins"));
    visit.BuysAtOnce = true;

    const int before = Count(coins);
    shop.OpenShop(visit);
    // Called again before the first visit could finish: one question, one payment and 200 coins
    // must come of it.
    shop.OpenShop(visit);
    Agree();
    player.ComeTo("Goods");
    player.Tap("All right");
    player.ComeTo("Hub");
    EXPECT_EQ(Count(coins), before + 200) << "the second call came too early";

    // Without gems the same visit can't buy at once, so the shop stays open and doesn't close as
    // it did before.
    Spend(gems, 0);
    shop.OpenShop(visit);
    player.ComeTo("Shop");
    player.Wait(1);
    EXPECT_EQ(player.Scenery(), "Shop") << "what can't be paid leaves the shop open";
    EXPECT_EQ(player.Errors, "");
}

/// A battle waits while its player fetches the gems for other cards.
TEST(PlayShopInBattle, TheGiftPaysForNewCards)
{
    StagePlayer player;
    auto& inventory = player.Service<IInventoryController>();
    const ItemSettingsID gems = Named<ItemSettingsID>(PlayShop::gems);
    // Starts from zero, so the gift's 10 gems are the only ones and must cover the new cards
    // exactly.
    inventory.Consume({{gems, inventory.GetItemsCountByID(gems)}});
    // Waits until the next scenery is on top and ready, because the name alone may already match
    // while the screen is still opening.
    const auto tap = [&](const char* button, const char* next) {
        player.Tap(button);
        player.WaitUntil(
            [&] { return player.Scenery() == next && player.Service<ISceneryService>().IsTopSceneryReady(); },
            next);
        player.Wait(1);
    };
    player.Begin();
    player.WaitUntil([&] { return player.IsChoosing(); }, "the cards", 180);
    player.Wait(1);
    player.Tap("New cards"); // for a video, once
    player.WaitUntil([&] { return player.Sees("Thanks"); }, "the end of the video");
    tap("Thanks", "CardChoice");
    // After the video, new cards cost 10 gems. The first tap leads to the shop for lack of them;
    // after the gift the same tap leads to the question.
    tap("10", "Shop");
    tap("Take", "Goods");
    tap("All right", "Shop");
    tap("Back", "CardChoice");
    tap("10", "BuyProduct");
    tap("Pay", "CardChoice");
    EXPECT_EQ(inventory.GetItemsCountByID(gems), 0);
    // Plays the battle to its end, which shows that it goes on after the detour through the shop.
    player.PlayToTheEnd([&] { player.AnswerScreens(); });
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
