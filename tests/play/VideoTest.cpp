/*
 * Drives the game through its own buttons to check when a video plays for a reward, when an offer
 * or a pass takes its place, and when an ad follows a lost battle. Viewer brings a player to the
 * wheel's market, and the ticket tests and most of what is pictured at the end go on from there.
 * The battle tests add an ad to the data with ComeAfterBattles and then lose on purpose. A visible
 * "Close video" stands for a running video.
 */
#include "Pictures.h"
#include "ads/AdvertisementSettings.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/GameplayBehaviourSetting.h"
#include "battle/run/StagePlayer.h"
#include "castle/campaign/CastleSetting.h"
#include "desktop/SimulatedStore.h"
#include "events/eventery/EventeryService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "minigames/core/MiniGamesService.h"
#include "platform/IPrivacyService.h"
#include "play/EmpirePlayer.h"
#include "ui/sceneries/ScenerySetting.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// Somebody at the fair who has had the free ticket of the day, and watches a video for another one.
struct Viewer : Player {
    // Leaves the player in the market with the free ticket taken, so a test can tap the price at
    // once. The steps depend on each other: the event has to run before its button can be tapped
    // in the hub.
    Viewer()
    {
        const auto event = Named<EventeryEventSettingId>("Eventery/Events/Harvest Wheel");
        // The time is reckoned on the clock that the event itself names, 62 hours ahead, far
        // beyond the length of a test.
        Service<EventeryService>().StartEvent(
            event, Service<ITimeService>().GetTime(event->TimeType) + eng::TimeSpan::ofHours(62));
        // Listeners learn of the new event here, and the wait leaves the hub time to show it.
        Service<EventeryService>().Changed.tell();
        Wait(2);
        Tap("Minigame");
        ComeTo("WheelGame");
        Tap("More tickets");
        ComeTo("MiniGameMarket");
        // This tap uses up the free ticket, so the same button asks for a video from now on.
        Tap("Wheel Gift > Price");
        Wait(1);
        // A screen may still cover the market after the free ticket, and "All right" is tapped
        // just in that case.
        if (Scenery() != "MiniGameMarket")
            Tap("All right");
        ComeTo("MiniGameMarket");
    }
    // Expects the market on screen and returns as soon as the video runs, not when it ends. The
    // caller decides whether to close it early or to sit it out.
    void Watch()
    {
        Tap("Wheel Gift > Price");
        Wait(1);
        if (Scenery() == "Offer") // now and then, of what spares the videos
            Tap("Close");
        WaitUntil([this] { return Sees("Close video"); }, "the video");
    }
    int Tickets()
    {
        return Service<IInventoryController>().GetItemsCountByID(
            Named<ItemSettingsID>("Items/Currencies/Wheel Ticket"));
    }
};

// Two videos from one market: the first is closed early and leaves the count as it was, the second
// runs to its end and adds one. With 1 ticket before, the count is 1 and then 2.
TEST(Videos, BringATicketToWhoSeesThemToTheEnd)
{
    Viewer player;
    const int before = player.Tickets();
    player.Watch();
    player.Tap("Close video");
    player.Wait(2);
    EXPECT_EQ(player.Tickets(), before) << "closed too early";
    if (player.Scenery() != "MiniGameMarket")
        player.Tap("All right");
    player.ComeTo("MiniGameMarket");
    player.Wait(2); // the next one has to load
    player.Watch();
    // The wait has to outlast the video, since "Thanks" is the button of one seen to its end.
    player.Wait(5.5);
    player.Tap("Thanks");
    player.Wait(2);
    EXPECT_EQ(player.Tickets(), before + 1);
}

// Closing the offer leads on to the video without another tap on the price. Watch would close the
// offer silently, so the taps are spelled out here.
TEST(Videos, ComeAfterAnOfferToBeSparedThem)
{
    Viewer player;
    player.Tap("Wheel Gift > Price");
    player.ComeTo("Offer");
    EXPECT_FALSE(player.Sees("Close video"));
    player.Tap("Close");
    player.WaitUntil([&] { return player.Sees("Close video"); }, "the video");
    player.Tap("Close video");
    player.Wait(2);
    if (player.Scenery() != "MiniGameMarket")
        player.Tap("All right");
    player.ComeTo("MiniGameMarket");
    player.Wait(2);
    player.Tap("Wheel Gift > Price");
    player.WaitUntil([&] { return player.Sees("Close video"); }, "the next video, without another offer");
    EXPECT_EQ(player.Errors, "");
}

TEST(Videos, AreSparedAtOnceWhoTakesThatOffer)
{
    Viewer player;
    // The purchase has to go through without a question that nobody would answer. The cast throws
    // if the billing service isn't the simulated one.
    dynamic_cast<SimulatedStore&>(player.Service<IBillingService>()).Mood.AsksPlayer = false;
    const int before = player.Tickets();
    player.Tap("Wheel Gift > Price");
    player.ComeTo("Offer");
    player.Tap("Buy");
    // The condition also acts: on each look it puts away a reward screen that is in the way, so
    // the test needn't know how many of them follow the purchase.
    player.WaitUntil(
        [&] {
            if ((player.Scenery() == "Reward" || player.Scenery() == "Treasure")
                && player.Sees("All right")) {
                player.Wait(1);
                player.Tap("All right");
            }
            return player.Tickets() > before;
        },
        "the ticket");
    EXPECT_FALSE(player.Sees("Close video"));
    EXPECT_EQ(player.Errors, "");
}

// With the pass the price reads "Free", and one tap brings the ticket within a second, with no
// video to close.
TEST(Videos, AreSparedWhoHasTheHeraldsPass)
{
    Viewer player;
    const int before = player.Tickets();
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/VIPSystem/Passes/Herald")}});
    player.Wait(0.2);
    EXPECT_TRUE(player.Sees("Wheel Gift > Free"));
    player.Tap("Wheel Gift > Price");
    player.Wait(1);
    EXPECT_EQ(player.Tickets(), before + 1);
    EXPECT_EQ(player.Errors, "");
}

// Starts from a plain Player, since the energy page offers a video too. The template named for the
// waiting screen is "templates/none", and the video must come all the same.
TEST(Videos, ComeThoughWhatCoversTheGameMeanwhileIsBroken)
{
    Player player;
    Change(Named<ScenerySettingId>("Sceneries/WaitForStore")).ScreenTemplate
        = eng::AssetAddress("templates/none");
    // Takes away as much energy as the button "5 for a video" names.
    player.Service<IInventoryController>().Consume(
        {{SettingsManager::Get<ItemSettingsCollection>()->EnergyID, 5}});
    player.Wait(3); // one has to load
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Energy"));
    player.ComeTo("Energy");
    player.Wait(1.5);
    player.Tap("5 for a video");
    player.WaitUntil([&] { return player.Sees("Close video"); }, "the video");
}

/// No data name any. Who does so finds one after each lost battle of that castle.
void ComeAfterBattles(const StagePlayer& player, const CastleSettingId& castle)
{
    auto& between = SettingsManager::Add<AdvertisementActionSetting>("Between battles");
    between.Type = AdsImpressionType::Interstitial;
    between.PlacementId = "between";
    // The behaviour is found by its id, so a castle that shares it gets the ad as well.
    Change(castle->GameplayBehaviourId).GameplayLoseInterstitialActionId
        = AdvertisementActionSettingId(between);
    player.Service<IPrivacyService>().Changed.tell(); // the ads start anew
}

// Two rounds show that the ad follows a second defeat as well as the first. Killing the base loses
// the battle at once.
TEST(Videos, ComeBetweenBattlesWhereTheDataNameThem)
{
    StagePlayer player;
    ComeAfterBattles(player, SettingsManager::Get<CastleSettingCollection>()->MainCastleId);
    for (int battle = 0; battle < 2; ++battle) {
        player.Begin();
        player.Wait(2);
        player.InBattle<WallDefendedBase>().Kill();
        player.WaitUntil([&] { return player.Sees("Close video"); }, "the ad", 60);
        player.Tap("Close video");
        player.PlayToTheEnd();
        player.BackAtTheHub();
    }
    EXPECT_EQ(player.Errors, "");
}

// The order after the defeat is ad, second chance, and then the lost screen. Giving up must not
// bring a second ad for the same battle.
TEST(Videos, ComeBeforeASecondChanceAndNotAgainAfterIt)
{
    EmpirePlayer player;
    ComeAfterBattles(player, Named<CastleSettingId>("Gameplay/Castles/Castles/Frostgate"));
    player.PlayWithoutCards();
    player.Open("EmpireEvent", "Frostgate");
    player.Wait(1);
    player.Tap("Play");
    player.ComeTo("Battle");
    player.Wait(2);
    player.InBattle<WallDefendedBase>().Kill();
    player.WaitUntil([&] { return player.Sees("Close video"); }, "the ad", 60);
    player.Tap("Close video");
    player.ComeTo("EmpireRevive");
    player.Tap("Give up");
    player.ComeTo("Lose");
    EXPECT_FALSE(player.Sees("Close video"));
    EXPECT_EQ(player.Errors, "");
}

// Each entry pairs the name of a picture with the steps that lead to it. Each builds a player of
// its own, so the pictures don't depend on their order.
const pictures::Moments All{{"screen-video-price", [](const auto& file) { Viewer().TakePicture(file); }},
    {"screen-video-offer",
        [](const auto& file) {
            Viewer player;
            player.Tap("Wheel Gift > Price");
            player.ComeTo("Offer");
            player.TakePicture(file);
        }},
    {"screen-video", [](const auto& file) {
         Viewer player;
         player.Watch();
         player.Wait(1);
         player.TakePicture(file);
     }}};

} // namespace
} // namespace Corvane
