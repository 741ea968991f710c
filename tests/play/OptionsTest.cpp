/*
 * Checks that the choice of details changes the light of the scene and outlasts a restart, and
 * takes a picture of the list of choices. The service is asked directly for results, while
 * OpenOptions makes the choice by taps.
 */
#include "Pictures.h"
#include "device/IPerformanceService.h"
#include "engine/app/Window.h"
#include "engine/objects/Scene.h"
#include "framework/scenes/SceneSetting.h"
#include "play/Player.h"

namespace Corvane {
namespace {

struct OpenOptions : Player {
    OpenOptions()
    {
        Tap("Options");
        ComeTo("Options");
    }
    // Opens the list by the entry Automatic, so it works only while that is what the options show.
    // The waits let the list open and close.
    void Choose(const char* picture)
    {
        Tap("Automatic");
        Wait(0.5);
        Tap(picture);
        Wait(0.5);
    }
};

TEST(Options, ChangeTheLightOfTheSceneThereAndBack)
{
    Player player;
    const auto scene = Named<SceneSettingId>("Scenes/MainScene");
    const eng::Colour forWeakOnes(0.25f, 0.5f, 0.75f, 1);
    // Only Low gets an entry, so a change to High has to bring back the scene's own colour. That
    // colour is copied beforehand, while hub is a reference and shows the current one.
    const_cast<SceneSetting&>(*scene.GetSettings()).DetailsSetup
        = {{PerformanceDetails::Low, forWeakOnes, forWeakOnes}};
    const eng::Scene& hub = eng::Scenes::current().active();
    const eng::Colour own = hub.ambient;
    auto& performance = player.Service<IPerformanceService>();
    performance.ChooseDetails(PerformanceDetails::Low);
    EXPECT_EQ(hub.ambient, forWeakOnes);
    performance.ChooseDetails(PerformanceDetails::High); // has no entry
    EXPECT_EQ(hub.ambient, own);
}

TEST(Options, KeepTheChosenPictureOnThisDevice)
{
    OpenOptions player;
    EXPECT_EQ(player.Service<IPerformanceService>().Details(), PerformanceDetails::Medium);
    player.Choose("Fast");
    EXPECT_EQ(player.Service<IPerformanceService>().Details(), PerformanceDetails::Low);
    player.CloseGame();
    player.OpenGame();
    player.WaitForFirstScenery();
    // The service is fetched again after the restart instead of being kept from before it.
    EXPECT_EQ(player.Service<IPerformanceService>().Details(), PerformanceDetails::Low);
}

const pictures::Moments All{{"screen-options-details", [](const auto& file) {
                                 OpenOptions player;
                                 player.Tap("Automatic");
                                 player.Wait(0.5);
                                 player.TakePicture(file);
                             }}};

} // namespace
} // namespace Corvane
