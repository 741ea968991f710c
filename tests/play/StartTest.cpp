/*
 * Plays the game through a Player and checks, by what its screen, its services and its error text
 * say, that starting, failing to save and changing scenes go as they should.
 */
#include "play/Player.h"

#include "castle/campaign/CastleService.h"
#include "engine/objects/Scene.h"
#include "framework/scenes/ISceneService.h"
#include "ui/loading/GameplayLoadingService.h"

namespace Corvane {
namespace {

TEST(Play, TheStartIsCovered)
{
    Player player(Player::Phone{});
    // Seeing the picture come gives the later check its worth: had it not been shown at all, its
    // absence would pass too.
    player.WaitUntil([&] { return player.Sees("Lighting the watch fires"); }, "the loading picture");
    player.WaitUntil([&] { return player.Scenery() == "Hub"; }, "the hub");
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("Lighting the watch fires"));
    EXPECT_EQ(player.Errors, "");
}

TEST(Play, WhoseDiskIsFullHearsOfItOnce)
{
    const TemporaryFolder folder;
    // A folder that bears the new file's name keeps that file from being written, so saving fails
    // as it would on a full disk.
    std::filesystem::create_directories(folder.Path() + "/UserDataV2.json.new"); // what the save goes through
    Player player(Player::Phone{.SaveFolder = folder.Path()});
    player.ComeTo("Info");
    EXPECT_TRUE(player.Sees("Your castle can't be saved: this device may be full. Please make room and start "
                            "the game anew. What you do until then may be lost."));
    player.Tap("All right");
    player.ComeTo("Hub");
    player.HasWon(1);
    // The win must not bring the message again; the player is still in the Hub.
    EXPECT_EQ(player.Scenery(), "Hub");
    // With the folder gone a save can go through, and the reopened game has level 2 from what was
    // saved.
    std::filesystem::remove(folder.Path() + "/UserDataV2.json.new");
    player.Wait(1);
    player.CloseGame();
    player.OpenGame();
    player.WaitForFirstScenery();
    EXPECT_EQ(player.Service<CastleService>().GetMainCastleProgressionLevel(), 2);
}

TEST(Play, FromTheHubToTheFieldAndBackBehindTheLoadingPicture)
{
    Player player;
    EXPECT_EQ(player.Scenery(), "Hub");
    auto& scenes = player.Service<ISceneService>();
    auto& loading = player.Service<GameplayLoadingService>();
    const auto go = [&](const std::string& name) {
        const SceneRequest request{
            Named<SceneSettingId>("Scenes/" + name), {}, LoadingType::OnlyThisAndAdditiveAreLoaded};
        player.WaitFor(loading.Show());
        EXPECT_TRUE(player.Sees("Open the gates!"));
        player.WaitFor(scenes.LoadScene(request, ISceneService::Switch::Yes).Finished);
        player.WaitFor(loading.Hide());
        EXPECT_FALSE(player.Sees("Open the gates!"));
        EXPECT_EQ(scenes.GetCurrentSceneId(), request.SceneId);
        EXPECT_EQ(eng::Scenes::current().active().name(), name);
    };
    // Six loads in turn, so the later rounds start from what the earlier ones have left behind.
    for (int i = 0; i < 3; ++i) {
        go("GameplayScene");
        go("MainScene");
    }
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
