/*
 * Plays through the game's screens as a person would: by tapping texts or points, pressing back
 * and looking at which scenery is on top. The fixture shares one player and its scenery service
 * among the helpers. Taps are usually followed by Settle, because the next check would otherwise
 * meet a screen that is still changing.
 */
#include "play/Player.h"

#include "device/OptionsService.h"
#include "device/feel/CameraShakeReceiver.h"
#include "engine/app/App.h"
#include "engine/render/Camera.h"
#include "engine/text/Texts.h"
#include "quests/IRateUs.h"
#include "shop/IPurchaseService.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

struct PlayScreens : testing::Test {
    Player player;
    // Taken from player, which must therefore stay declared above it.
    ISceneryService& sceneries = player.Service<ISceneryService>();

    void PressBack()
    {
        player.PressBack();
        Settle();
    }
    void Settle()
    {
        // The short wait lets a tap start its process first; without it the next line could find
        // nothing running yet and return at once.
        player.Wait(0.1);
        player.WaitUntil([this] { return !sceneries.IsProcessRunning(); }, "the screens");
        player.Wait(0.3); // buttons ignore the other half of a double tap
    }
    static eng::Vec3 Shake()
    {
        // Takes the first running camera that has a receiver and returns its local position, which
        // is zero at rest. ADD_FAILURE is used because the fatal assertions of GoogleTest can't
        // stand in a function that returns a value.
        for (const eng::Camera* camera : eng::Camera::running())
            if (camera->object().get<CameraShakeReceiver>())
                return camera->object().localPosition();
        ADD_FAILURE() << "no camera shakes";
        return {};
    }
};

TEST_F(PlayScreens, FromTheHubIntoDialogsAndOutOfTheGame)
{
    EXPECT_EQ(player.Scenery(), "Hub");
    player.Tap("Options");
    Settle();
    EXPECT_EQ(player.Scenery(), "Options");
    player.Tap("Close");
    Settle();
    EXPECT_EQ(player.Scenery(), "Hub");

    const auto& known = *SettingsManager::Get<GameScenerySettingCollection>();
    // The task is kept, not awaited, since it ends only with the player's answer. WaitFor then
    // yields that answer: true for "Yes", false for the back key.
    const eng::Task<bool> yes = AskPlayer(sceneries, known.ConfirmDefaultButtonsScenery, "Sell the moat?");
    Settle();
    EXPECT_TRUE(player.Sees("Sell the moat?"));
    player.Tap("Yes");
    EXPECT_TRUE(player.WaitFor(yes));
    const eng::Task<bool> no = AskPlayer(sceneries, known.ConfirmDefaultButtonsScenery, "Flood the cellar?");
    Settle();
    PressBack();
    EXPECT_FALSE(player.WaitFor(no)) << "every other way out means no";

    sceneries.Show(known.InfoScreen, {InfoScreenData(LocalizedTermId("EXIT_TEXT"))});
    Settle();
    EXPECT_TRUE(player.Sees("The guards keep watch until you come back."));
    player.Tap("All right");
    Settle();

    PressBack();
    EXPECT_EQ(player.Scenery(), "ExitApp") << "at the bottom the back key asks";
    player.Tap("Stay");
    Settle();
    EXPECT_EQ(player.Scenery(), "Hub");
    PressBack();
    // The back key only brings the question up again; the app quits once "Leave" is tapped.
    EXPECT_FALSE(eng::App::current().isQuitting());
    player.Tap("Leave");
    player.Wait(0.1);
    EXPECT_TRUE(eng::App::current().isQuitting());
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayScreens, DialogsCloseWithATapBesideThem)
{
    for (const char* name : {"Options", "Tips", "Energy"}) {
        player.WaitFor(
            sceneries.Show(Named<ScenerySettingId>("Sceneries/" + std::string(name))).WaitForShow());
        // The first tap lands inside the dialog and must leave it open, the second lands near the
        // corner and must close it.
        player.Tap({540, 960});
        Settle();
        EXPECT_EQ(player.Scenery(), name) << "within it";
        player.Tap({20, 20});
        Settle();
        EXPECT_EQ(player.Scenery(), "Hub") << "beside " << name;
    }
}

TEST_F(PlayScreens, OptionsShowAtOnceHowMuchTheCameraShakes)
{
    const auto& options = player.Service<OptionsService>();
    // Read before the tap, as the test checks only that the level falls, not by how much.
    const float before = options.GetLevel(OptionLevel::CameraShake);
    player.Tap("Options");
    Settle();
    player.Tap("Camera shake");
    player.Wait(0.1);
    EXPECT_LT(options.GetLevel(OptionLevel::CameraShake), before);
    // The new level is felt at once: the camera is off its place 0.1 seconds after the tap and
    // back at zero a second later.
    EXPECT_NE(Shake(), eng::Vec3(0));
    player.Wait(1);
    EXPECT_EQ(Shake(), eng::Vec3(0));
}

TEST_F(PlayScreens, AllTextsFollowTheLanguage)
{
    player.Tap("Options");
    Settle();
    // The button bears the name of the current language; tapping it brings up the others.
    player.Tap("English");
    player.Wait(0.1);
    player.Tap("Deutsch");
    Settle();
    EXPECT_TRUE(player.Sees("Optionen"));
    EXPECT_EQ(player.Scenery(), "Options") << "it stays open";
    player.Tap("Close");
    Settle();
    // The hub lay beneath the dialog while the language changed, so this shows that screens
    // already built are translated as well.
    EXPECT_TRUE(player.Sees("Etappe 1"));
    EXPECT_FALSE(player.Sees("Stage 1"));
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayScreens, PricesFollowTheLanguage)
{
    const auto offer = Named<ShopProductSettingsId>("Shop/Offers/Log Days");
    // Asks for the label anew at each call, so the second check sees the decimal comma instead of
    // the point.
    const auto price = [&] { return player.Service<IPurchaseService>().GetPriceLabel(offer).Text; };
    player.Wait(5); // until the store has answered
    EXPECT_EQ(price(), "US$ 1.99");
    eng::Texts::current().setLanguage("de");
    EXPECT_EQ(price(), "US$ 1,99");
}

struct Opinion final : IRateUs {
    // Each call adds a word, so Text shows which calls came and in which order.
    void OpenNativeReview() override { Text += "review "; }
    void NotLikeGame() override { Text += "no "; }
    std::string Text;
};

TEST_F(PlayScreens, SomeDialogsCloseOnlyWithTheirButtons)
{
    // Opens a scenery, presses back and expects it to be on top still. The data is taken by value,
    // so moving it on leaves the caller's own copy usable for another call.
    const auto show = [this](const char* name, SceneryData data = {}) {
        const auto id = Named<ScenerySettingId>("Sceneries/" + std::string(name));
        player.WaitFor(sceneries.Show(id, std::move(data)).WaitForShow());
        PressBack();
        EXPECT_EQ(player.Scenery(), name);
    };
    Opinion opinion;
    // Shares no ownership: built from an empty pointer, it only carries the address and never
    // deletes opinion, which lives on the stack.
    const std::shared_ptr<Locatable> service(std::shared_ptr<void>(), &opinion); // outlives the screen
    SceneryData asking;
    asking.Add(service);
    show("PrivacyPolicy");
    player.Tap("Understood");
    Settle();
    EXPECT_EQ(player.Scenery(), "Hub");

    show("RateUs", asking);
    player.Tap("Not really");
    Settle();
    player.Tap("All right");
    Settle();
    EXPECT_EQ(player.Scenery(), "Hub");
    EXPECT_EQ(opinion.Text, "no ");

    show("RateUs", asking);
    player.Tap("Very much");
    Settle();
    player.Tap("Give stars");
    player.Wait(5.5);
    Settle();
    EXPECT_EQ(player.Scenery(), "Hub");
    // Text isn't cleared between the two rounds, so the "no " of the first one still stands in
    // front.
    EXPECT_EQ(opinion.Text, "no review ");
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
