#include "device/IDebugService.h"
#include "engine/app/Engine.h"
#include "engine/app/Window.h"
#include "game/Game.h"

#include <cstdlib>
#include <string_view>

int main(int count, char** words)
{
    Corvane::IDebugService::IsForDevelopers = count > 1 && std::string_view(words[1]) == "--developer";
    eng::Engine engine({.utcTicks = eng::systemUtcTicks(),
        .files = {.dataFolder = eng::userDataFolder("bastionfall")},
        .assetReading = eng::AssetReading::OnThreads,
        .reach = eng::Reach::Everywhere});
    eng::Window window(engine, {.title = "Bastionfall"});
    eng::create("Game").add<Corvane::Game>();
    window.run();
    return EXIT_SUCCESS;
}
