#include "game/Game.h"

#include "TestGame.h"
#include "engine/app/App.h"
#include "engine/base/Log.h"
#include "engine/objects/Scene.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// The whole game as it starts from its window, and the errors that it logs.
struct RunningGame {
    explicit RunningGame(const std::string& assets = "data")
    {
        eng::setLogListener([this](eng::LogLevel level, const std::string& text) {
            if (level >= eng::LogLevel::Error)
                Errors += text + "\n";
        });
        Engine = std::make_unique<eng::Engine>(eng::EngineOptions{
            .files = {.assetFolder = assets, .dataFolder = Folder.Path(), .exactWrites = true}});
        Root = &eng::create("Game").add<Game>();
        for (int i = 0; i < 50; ++i)
            Engine->advance(0.02);
    }
    ~RunningGame() { End(); }
    void End()
    {
        Engine.reset();
        eng::setLogListener({});
    }

    std::string Errors;
    TestFolder Folder;
    std::unique_ptr<eng::Engine> Engine;
    eng::Handle<Game> Root;
};

TEST(Game, StartsUpToItsFirstSceneryAndEndsCleanly)
{
    RunningGame game;
    EXPECT_TRUE(game.Root->IsStarted());
    const auto& sceneries = *game.Root->GetContext().Services().Require<ISceneryService>();
    EXPECT_EQ(sceneries.GetTopScenery().ToString(), "Hub");
    EXPECT_TRUE(sceneries.IsTopSceneryReady());

    game.Engine->advance(0.02);
    eng::App::current().quit();
    game.End();
    EXPECT_EQ(game.Errors, "");
}

TEST(Game, RefusesASecondRoot)
{
    RunningGame game;
    const eng::Handle<Game> second(&eng::create("Another").add<Game>());
    game.Engine->advance(0.02);
    EXPECT_FALSE(second.exists());
    EXPECT_TRUE(game.Root->IsStarted());
    EXPECT_NE(game.Errors.find("already exist"), std::string::npos) << game.Errors;
}

TEST(Game, NamesWhatKeepsItFromStarting)
{
    const TestFolder noSettings;
    RunningGame game(noSettings.Path());
    EXPECT_FALSE(game.Root->IsStarted());
    EXPECT_NE(game.Errors.find("loading the settings"), std::string::npos) << game.Errors;
    EXPECT_NE(game.Errors.find("SettingsManager.json is missing"), std::string::npos) << game.Errors;
}

TEST(Game, EndsCleanlyInTheMiddleOfItsStart)
{
    const TestFolder folder;
    eng::Engine engine{{.files = {.dataFolder = folder.Path()}}};
    eng::create("Game").add<Game>();
    engine.advance(0.02);
}

} // namespace
} // namespace Corvane
