#include "game/Game.h"

#include "TestGame.h"
#include "engine/app/App.h"
#include "engine/objects/Scene.h"
#include "framework/scenes/ISceneService.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// The whole game with its data, as it starts from its window.
struct GameTest : testing::Test {
    TestFolder Folder;
    eng::Engine Engine{{.utcTicks = eng::DateTime(2024, 5, 1, 12).ticks(),
        .files = {.dataFolder = Folder.Path(), .exactWrites = true}}};

    void TearDown() override { SettingsManager::Unload(); }
};

TEST_F(GameTest, StartsUpToItsFirstScenery)
{
    Game& game = eng::create("Game").add<Game>();
    for (int i = 0; i < 50; ++i)
        Engine.advance(0.02);
    EXPECT_TRUE(game.IsStarted());
    auto& sceneries = *game.GetContext().Services().Require<ISceneryService>();
    EXPECT_EQ(sceneries.GetTopScenery().ToString(), "Hub");
    EXPECT_TRUE(sceneries.IsTopSceneryReady());
}

} // namespace
} // namespace Corvane
