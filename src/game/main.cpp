#include "cloud/links/IDeepLinkService.h"
#include "device/IDebugService.h"
#include "engine/app/Engine.h"
#include "engine/app/Window.h"
#include "game/Game.h"

#include <cstdlib>
#include <string_view>

int main(int count, char** words)
{
    Corvane::IDebugService::IsForDevelopers = count > 1 && std::string_view(words[1]) == "--developer";
    for (const std::string_view word : std::vector<std::string_view>(words + 1, words + std::max(count, 1)))
        if (word.starts_with(Corvane::IDeepLinkService::Scheme))
            Corvane::IDeepLinkService::OpenedWith.emplace_back(word);
    eng::Engine engine({.utcTicks = eng::systemUtcTicks(),
        .files = {.dataFolder = eng::userDataFolder("bastionfall")},
        .assetReading = eng::AssetReading::OnThreads,
        .reach = eng::Reach::Everywhere});
    eng::Window window(engine, {.title = "Bastionfall"});
    eng::create("Game").add<Corvane::Game>();
    window.run();
    return EXIT_SUCCESS;
}
