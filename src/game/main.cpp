#include "engine/app/Engine.h"
#include "engine/app/Window.h"
#include "game/Game.h"

#include <cstdlib>

int main()
{
    eng::Engine engine({.utcTicks = eng::systemUtcTicks(),
        .files = {.dataFolder = eng::userDataFolder("bastionfall")},
        .assetReading = eng::AssetReading::OnThreads});
    eng::Window window(engine, {.title = "Bastionfall"});
    eng::create("Game").add<Corvane::Game>();
    window.run();
    return EXIT_SUCCESS;
}
