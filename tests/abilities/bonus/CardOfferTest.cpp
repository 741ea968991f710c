/*
 * Plays through choices of cards as a player would, by tapping texts and waiting, and then reads
 * from the shared roll what was taken. Where a video pays, the gems counted before the choice are
 * compared with those after it.
 */
#include "abilities/bonus/CardOffer.h"
#include "inventory/IInventoryController.h"

namespace Corvane {
namespace {

TEST(CardOffers, AreDecidedByChanceWhenThePlayerWaits)
{
    Player player;
    CardOffer offer(player, {"Masons", "Royal Volley"}); // the second one has a price
    offer.Roll->AutoSelectTime = 3;
    offer.Show("CardChoice");
    player.Wait(1);
    EXPECT_FALSE(offer.Roll->IsDecided());
    // Show has already waited 1.5 seconds, so the check above comes about 2.5 seconds after the
    // screen is up, before the limit of 3, and the next one at about 5.5.
    player.Wait(3);
    EXPECT_EQ(offer.Taken(), "Masons") << "nobody pays by waiting";
}

TEST(CardOffers, GiveTheirTreasuresForAVideo)
{
    Player player;
    const auto& items = player.Service<IInventoryController>();
    CardOffer offer(player, {"Masons", "Royal Volley"});
    const int gems = items.GetItemsCountByID(offer.Gems);
    offer.Show("CardChoice");
    player.Tap("Royal Volley");
    player.Wait(0.5);
    player.Tap("Masons");
    player.Wait(0.5);
    player.Tap("Masons"); // only the button takes
    player.Wait(1);
    EXPECT_FALSE(offer.Roll->IsDecided());
    player.Tap("Royal Volley");
    player.Wait(1);
    EXPECT_FALSE(offer.Roll->IsDecided());
    player.Tap("Buy");
    // Waits for the text and not for a fixed time, so the test doesn't depend on how long the
    // video runs.
    player.WaitUntil([&] { return player.Sees("Thanks"); }, "the end of the video");
    player.Tap("Thanks");
    player.Wait(2);
    EXPECT_EQ(offer.Taken(), "Royal Volley");
    EXPECT_EQ(items.GetItemsCountByID(offer.Gems), gems);
}

TEST(CardOffers, OfBossesAreTurnedOneForFreeAndOneForAVideo)
{
    Player player;
    const auto& items = player.Service<IInventoryController>();
    CardOffer offer(player, {"Masons", "Drums", "Mud"});
    const int gems = items.GetItemsCountByID(offer.Gems);
    offer.Show("BossCardChoice");
    player.Tap("Offered card");
    player.Wait(1);
    EXPECT_EQ(items.GetItemsCountByID(offer.Gems), gems);
    player.Tap("Card price"); // on one that is still hidden
    player.WaitUntil([&] { return player.Sees("Thanks"); }, "the end of the video");
    player.Tap("Thanks");
    player.Wait(2);
    EXPECT_EQ(items.GetItemsCountByID(offer.Gems), gems);
    player.Tap("Take");
    player.Wait(2);
    // Masons was turned for free and Drums for the video, so both are taken, in that order, while
    // Mud stays.
    EXPECT_EQ(offer.Taken(), "Masons, Drums");
}

} // namespace
} // namespace Corvane
