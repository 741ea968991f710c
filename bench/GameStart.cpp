#include "Measure.h"
#include "engine/app/Engine.h"
#include "game/Game.h"
#include "ui/sceneries/ISceneryService.h"

#include <chrono>
#include <filesystem>
#include <fstream>
#include <malloc.h>
#include <unistd.h>

namespace {

double residentMegabytes()
{
    double pages = 0;
    double residentPages = 0;
    std::ifstream("/proc/self/statm") >> pages >> residentPages;
    return residentPages * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

struct Start {
    double Milliseconds;
    double Megabytes;
};

/// From nothing to the castle, ready for a tap, without drawing; what waits for frames gets them at once.
Start startToHub()
{
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "bastionfall-start";
    std::filesystem::remove_all(folder);
    malloc_trim(0); // what earlier measurements left isn't the game's
    Start result{};
    {
        const auto start = std::chrono::steady_clock::now();
        eng::Engine engine{{.files = {.dataFolder = folder}, .assetReading = eng::AssetReading::OnThreads}};
        auto& game = eng::create("Game").add<Corvane::Game>();
        const auto& sceneries = *game.GetContext().Services().Require<Corvane::ISceneryService>();
        while (!sceneries.IsTopSceneryReady())
            engine.advance(0.001);
        const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
        result = {taken.count(), residentMegabytes()};
    }
    std::filesystem::remove_all(folder);
    return result;
}

const bench::Register All{{"start_to_hub_ms", "ms", [] { return startToHub().Milliseconds; }},
    {"memory_mb", "MB", [] { return startToHub().Megabytes; }}};

} // namespace
