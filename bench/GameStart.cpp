#include "Measure.h"
#include "engine/app/Engine.h"
#include "game/Game.h"
#include "ui/sceneries/ISceneryService.h"

#include <chrono>
#include <filesystem>

namespace {

/// From nothing to the first scenery, without drawing; what waits for frames gets them at once.
double startSeconds()
{
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "bastionfall-start";
    std::filesystem::remove_all(folder);
    const auto start = std::chrono::steady_clock::now();
    {
        eng::Engine engine{{.files = {.dataFolder = folder}, .assetReading = eng::AssetReading::OnThreads}};
        auto& game = eng::create("Game").add<Corvane::Game>();
        const auto& sceneries = *game.GetContext().Services().Require<Corvane::ISceneryService>();
        while (!sceneries.IsTopSceneryReady())
            engine.advance(0.001);
    }
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
    std::filesystem::remove_all(folder);
    return passed.count();
}

const bench::Register All{{"game_start", "s", startSeconds}};

} // namespace
