#include "Pictures.h"
#include "device/IPerformanceService.h"
#include "engine/app/Window.h"
#include "play/Player.h"

namespace Corvane {
namespace {

struct OpenOptions : Player {
    OpenOptions()
    {
        Tap("Options");
        ComeTo("Options");
    }
    void Choose(const char* picture)
    {
        Tap("Automatic");
        Wait(0.5);
        Tap(picture);
        Wait(0.5);
    }
};

TEST(Options, KeepTheChosenPictureOnThisDevice)
{
    OpenOptions player;
    EXPECT_EQ(player.Service<IPerformanceService>().Details(), PerformanceDetails::Medium);
    player.Choose("Fast");
    EXPECT_EQ(player.Service<IPerformanceService>().Details(), PerformanceDetails::Low);
    player.CloseGame();
    player.OpenGame();
    player.WaitForFirstScenery();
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
