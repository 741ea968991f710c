/*
 * Plays the game's offers headlessly: special offers, sales from tiles, Vip passes and the seasons
 * of the battle pass. The tests mix two ways in. Services taken from the player start offers, open
 * sceneries and read state, while taps and looks go through the screens as a phone would show
 * them. Victories come first, because HasWon taps the tabs of the hub, and after a change of
 * scenery ComeTo waits until the new one takes taps.
 */
#include "designer/GameData.h"
#include "desktop/SimulatedStore.h"
#include "inventory/IInventoryController.h"
#include "offers/passes/BattlePassService.h"
#include "offers/special/SpecialOfferService.h"
#include "offers/vip/VipInventory.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

TEST(PlayOffers, AVictoryOpensWhatPlayersHaveSeenComing)
{
    // The numbers given to HasWon are totals, not additions: it records stages from the first one
    // on, so 5 after 4 brings just one new stage. Each step must therefore name a higher number
    // than the last.
    Player player;
    player.ComeTo("Hub");
    // Takes the name of the setting, which has no apostrophe, while seesNext takes what stands on
    // the tile. That is why Drummers Bag and Drummer's Bag both occur below.
    const auto isOffered = [&](const char* name) {
        return player.Service<SpecialOfferService>().IsOfferRunning(
            Named<SpecialOfferSettingID>(std::string("SpecialOffer/") + name));
    };
    // Starts and ends at the hub, so that the next HasWon finds its tabs. The offer must stand
    // below something named Locked offer; the same name elsewhere on the page doesn't count.
    const auto seesNext = [&](const char* name) {
        player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Offers"));
        player.ComeTo("Offers");
        const bool sees = player.Sees(std::string("Locked offer > ") + name);
        player.Tap("Back");
        player.ComeTo("Hub");
        return sees;
    };
    player.HasWon(4);
    EXPECT_FALSE(isOffered("Drummers Bag"));
    EXPECT_TRUE(seesNext("Drummer's Bag"));
    player.HasWon(5);
    EXPECT_TRUE(isOffered("Drummers Bag"));
    EXPECT_TRUE(seesNext("Quartermaster's Box"));
    // Jumps from 5 to 27 before the hub is seen again. Quartermaster's Box was the next one after
    // 5, but its victory is now one among many and opens nothing.
    player.HasWon(27);
    EXPECT_FALSE(isOffered("Quartermasters Box")) << "only the last victory counts";
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Offers"));
    player.ComeTo("Offers");
    EXPECT_FALSE(player.Sees("Locked offer")) << "there is none left";
    EXPECT_EQ(player.Errors, "");
}

/// From wherever the player comes to it.
TEST(PlayOffers, AreNewUntilTheyWereSeen)
{
    Player player;
    player.HasWon(9);
    auto& offers = player.Service<SpecialOfferService>();
    const auto offer = Named<SpecialOfferSettingID>("SpecialOffer/Log Days");
    // Finishes and starts the offer anew in each round. Without that the second scenery would find
    // an offer that was already seen, and the first expectation would fail.
    const auto look = [&](const char* at, const char* tap) {
        offers.FinishSpecialOffer(offer);
        offers.StartNewOfferNow(offer);
        player.Service<ISceneryService>().Show(Named<ScenerySettingId>(std::string("Sceneries/") + at));
        player.ComeTo(at);
        EXPECT_TRUE(offers.FindRunningOffer(offer)->HasNotification());
        player.Tap(tap);
        player.ComeTo("Offer");
        player.Tap("Close");
        player.ComeTo(at);
        // The place is added to the message because both rounds run through this same line.
        EXPECT_FALSE(offers.FindRunningOffer(offer)->HasNotification()) << at;
        player.Tap("Back");
        player.ComeTo("Hub");
    };
    look("Offers", "Log Days");
    // The second round reaches the same offer page from another scenery, so the mark must go by
    // the page itself and not by the list that led there.
    look("Calendar", "Log Days");
    EXPECT_EQ(player.Errors, "");
}

/// The merchant calls nobody twice who has read what he has.
TEST(PlayOffers, AreKnownOnceTheirListWasRead)
{
    Player player;
    player.HasWon(9);
    auto& offers = player.Service<SpecialOfferService>();
    auto& sceneries = player.Service<ISceneryService>();
    const auto offer = Named<SpecialOfferSettingID>("SpecialOffer/Log Days");
    // The first round leaves the list by Back, which closes it. The second shows the hub above it
    // and leaves it open. Both have to count as having read the list.
    for (const bool isLeftOpen : {false, true}) {
        SCOPED_TRACE(isLeftOpen);
        offers.FinishSpecialOffer(offer);
        offers.StartNewOfferNow(offer);
        sceneries.Show(Named<ScenerySettingId>("Sceneries/Offers"));
        player.ComeTo("Offers");
        // Half a second on the open list must not yet take the notification away; it goes only
        // when the player has left. An implementation that clears it on opening fails here.
        player.Wait(0.5);
        EXPECT_TRUE(offers.FindRunningOffer(offer)->HasNotification()) << "its badge still tells what is new";
        if (isLeftOpen) // below the next page, as by a tab
            sceneries.Show(Named<ScenerySettingId>("Sceneries/Hub"));
        else
            player.Tap("Back");
        player.ComeTo("Hub");
        EXPECT_FALSE(offers.FindRunningOffer(offer)->HasNotification());
    }
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayOffers, KeepTheirPlacesInTheShopAfterALook)
{
    Player player;
    player.HasWon(20);
    player.Wait(4);
    player.Service<SpecialOfferService>().StartNewOfferNow(
        Named<SpecialOfferSettingID>("SpecialOffer/Log Days")); // the second one that is new
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Shop"));
    player.ComeTo("Shop");
    // An assertion and not an expectation: the places measured next mean little if the shop shows
    // its offers in another way.
    ASSERT_TRUE(player.Sees("All offers")) << "there is room for two";
    // Both places are kept from before the look. Siege Chest has to stand left of Log Days, so
    // that an order that puts seen offers last would swap them and show in the comparison at the
    // end.
    const eng::Vec2 first = player.PixelOf("Siege Chest"), second = player.PixelOf("Log Days");
    ASSERT_LT(first.x, second.x);
    player.Tap("Siege Chest");
    player.ComeTo("Offer");
    player.Tap("Close");
    player.ComeTo("Shop");
    EXPECT_EQ(player.PixelOf("Siege Chest"), first);
    EXPECT_EQ(player.PixelOf("Log Days"), second);
}

/// One after the other, without a look at the offer's page.
TEST(PlayOffers, SellFromTheirTiles)
{
    Player player;
    player.HasWon(9);
    player.Wait(5); // until the platform's store is open
    // The cast to a reference throws if the billing service is another one, so the test can't go
    // on against the wrong store. The purchases below tap no question of the store, hence
    // AsksPlayer is off.
    dynamic_cast<SimulatedStore&>(player.Service<IBillingService>()).Mood.AsksPlayer = false;
    auto& offers = player.Service<SpecialOfferService>();
    const auto gifts = Named<SpecialOfferSettingID>("SpecialOffer/Three Gifts");
    // A fresh start puts the chain of gifts back to its first step, whatever the victories above
    // have already opened.
    offers.FinishSpecialOffer(gifts);
    offers.StartNewOfferNow(gifts);
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Offers"));
    // Begins and ends on the Offers scenery, so calls can follow one another. It doesn't name the
    // scenery that shows the goods, only that it is another one and has a button All right.
    const auto buy = [&](const std::string& tile) {
        player.ComeTo("Offers");
        player.Tap(tile + " > Buy");
        player.Wait(2);
        EXPECT_NE(player.Scenery(), "Offers");
        player.Tap("All right");
        player.ComeTo("Offers");
    };
    player.ComeTo("Offers");
    EXPECT_TRUE(player.Sees("The Smith's Three > Free"));
    // The chain goes free, paid, free: the first call takes the gift, after which Free is gone,
    // and the second pays for the middle step, after which Free is back.
    buy("The Smith's Three");
    EXPECT_FALSE(player.Sees("The Smith's Three > Free"));
    buy("The Smith's Three");
    EXPECT_TRUE(player.Sees("The Smith's Three > Free")) << "the gift behind it";
    EXPECT_TRUE(player.Sees("Piggy Bank > 280")) << "with the gems of the next days";
    buy("Piggy Bank");
    EXPECT_FALSE(player.Sees("Piggy Bank > Buy")) << "now it fills by itself";
    EXPECT_EQ(player.Errors, "");
}

/// Both on one page, which stays open.
TEST(PlayOffers, SellAPassForSomeDaysOrForGood)
{
    Player player;
    player.HasWon(12);
    player.Wait(5); // until the platform's store is open
    dynamic_cast<SimulatedStore&>(player.Service<IBillingService>()).Mood.AsksPlayer = false;
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Vip"));
    player.ComeTo("Vip");
    EXPECT_FALSE(player.Sees("Royal dice"));
    // Takes the path of a button, since two passes with similar buttons share the page. The goods
    // are shown on Treasure, and closing that leads back to the Vip page, which was never closed.
    const auto buy = [&](const char* price) {
        player.Tap(price);
        player.ComeTo("Treasure");
        player.Tap("All right");
        player.ComeTo("Vip");
    };
    ASSERT_TRUE(player.Sees("Herald for good"));
    buy("Herald > Buy");
    EXPECT_TRUE(player.Sees("Royal Dice: 1 of 1"));
    EXPECT_FALSE(player.Sees("Yours for good"));
    const eng::DateTime now = player.Service<ITimeService>().UtcNow();
    // The purchase above must have put a pass into the inventory, as front() needs a list that
    // isn't empty.
    const ItemPointer pass = player.Service<IInventoryController>().GetItems(ItemCategory::VipPass).front();
    // Activates the pass again up to the start of tomorrow in UTC: at 15:00 on the 10th, the date
    // plus one day is the 11th at 0:00. Only today's reward is then left to claim.
    dynamic_cast<VipPassPassInventoryItem&>(*pass).Activate(now.date() + eng::TimeSpan::ofDays(1), now);
    player.Tap("Herald > Claim");
    player.TakeRewards();
    EXPECT_FALSE(player.Sees("Herald > Next")) << "it was the last day";
    // Bought when the pass for some days has nothing more to come, so the Next that shows up
    // afterwards can only stem from the lasting one.
    buy("Herald for good > Price");
    EXPECT_TRUE(player.Sees("Yours for good"));
    EXPECT_TRUE(player.Sees("Herald > Next"));
    EXPECT_FALSE(player.Sees("Herald for good"));
    EXPECT_EQ(player.Errors, "");
}

// A player who stands on the battle pass page with the given stages won and four dungeon floors
// done. The floors are published as messages and not fought. The tests build on that number: one
// reads 4 / 8, another goes on counting at 5.
struct Fan : Player {
    explicit Fan(int stages)
    {
        // Has to come before the page is shown, because it taps the tabs of the hub.
        HasWon(stages);
        for (int floor = 1; floor <= 4; ++floor)
            Messages::Publish(DEED_DONE, Deed{DeedKind::DungeonFloorWon});
        Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/BattlePass"));
        ComeTo("BattlePass");
    }
    // Asks the service and not the screen, so it also answers for a season whose tab isn't open.
    bool HasRewards(const char* season)
    {
        return Service<BattlePassService>().HasRewardsToClaim(
            Named<BattlePassVendorSettingId>(std::string("BattlePass/Vendors/") + season));
    }
};

TEST(PlayOffers, HaveOneSeasonUntilTheDungeonOpens)
{
    // Thirteen stages leave the second season closed, while the tests below take sixteen to have
    // both. The player is const as nothing is tapped here.
    const Fan player(13);
    EXPECT_TRUE(player.Sees("Banner Season"));
    EXPECT_FALSE(player.Sees("Hollow Depths"));
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayOffers, HaveATabForEachSeason)
{
    Fan player(16);
    EXPECT_TRUE(player.Sees("0 / 75")) << "the great season comes first";
    player.Tap("Hollow Depths");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("4 / 8"));
    // Claims for the open tab only: afterwards Depths has nothing left, while Seasons still has
    // its rewards.
    player.Tap("Buttons > Claim");
    player.Wait(1);
    EXPECT_FALSE(player.HasRewards("Depths"));
    EXPECT_TRUE(player.HasRewards("Seasons"));
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayOffers, BeginASeasonAgainOnceAllIsClaimed)
{
    Fan player(16);
    const auto depths = Named<BattlePassVendorSettingId>("BattlePass/Vendors/Depths");
    auto& passes = player.Service<BattlePassService>();
    // Goes on where Fan stopped after 4, so 84 more messages make 88 floors in all.
    for (int floor = 5; floor <= 88; ++floor)
        Messages::Publish(DEED_DONE, Deed{DeedKind::DungeonFloorWon});
    player.Tap("Hollow Depths");
    player.Wait(1);
    EXPECT_FALSE(player.Sees("Begin again")) << "first the rewards";
    // Claims through the service while the page is open, so the page has to notice a change that
    // it didn't cause.
    passes.ClaimAllRewards(depths);
    player.Wait(1);
    EXPECT_FALSE(player.Sees("By itself"));
    // Changes the loaded setting in place. The page stays open and must pick up the two days by
    // itself within the wait below.
    const_cast<BattlePassVendorSetting&>(*depths).ManualResetDuration = eng::TimeSpan::ofDays(2);
    player.Wait(1.5);
    EXPECT_TRUE(player.Sees("By itself"));
    player.Tap("Begin again");
    player.ComeTo("Confirm");
    player.Tap("Yes");
    player.ComeTo("BattlePass");
    EXPECT_EQ(passes.GetSeason(depths)->Progress.Level, 0);
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
