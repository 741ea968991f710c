#include "Measure.h"
#include "designer/HeadlessGame.h"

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
    malloc_trim(0); // what earlier measurements left isn't the game's
    std::optional<Corvane::HeadlessGame> game;
    const double time = bench::timeOf<std::milli>([&] {
        game.emplace(Corvane::HeadlessGame::Phone{.Frame = 0.001, .IsExact = false});
        game->WaitForFirstScenery();
    });
    return {time, residentMegabytes()};
}

const bench::Register All{{"start_to_hub_ms", "ms", [] { return startToHub().Milliseconds; }},
    {"memory_mb", "MB", [] { return startToHub().Megabytes; }}};

} // namespace
