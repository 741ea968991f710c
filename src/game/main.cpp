#include "cloud/links/IDeepLinkService.h"
#include "device/IDebugService.h"
#include "engine/app/Engine.h"
#include "engine/app/FolderClaim.h"
#include "engine/app/Window.h"
#include "engine/tasks/Wait.h"
#include "game/Game.h"

#include <cstdlib>
#include <iostream>
#include <string_view>

namespace {

using Links = Corvane::IDeepLinkService;

/// Brings its links to the copy that runs already, or else just that copy's window to the front.
void HandOver(const eng::FolderClaim& claim)
{
    if (Links::OpenedWith.empty())
        claim.tell("");
    for (const std::string& link : Links::OpenedWith)
        claim.tell(link);
}

eng::Task<> HearLaterCopies(const eng::FolderClaim* claim)
{
    for (;;) {
        co_await eng::next(eng::FramePoint::Early);
        for (const std::string& link : claim->heard()) {
            eng::Window::current().comeToFront();
            if (!link.empty())
                Links::OpenedWith.push_back(link);
        }
    }
}

} // namespace

int main(int count, char** words)
{
    Corvane::IDebugService::IsForDevelopers = count > 1 && std::string_view(words[1]) == "--developer";
    for (const std::string_view word : std::vector<std::string_view>(words + 1, words + std::max(count, 1)))
        if (word.starts_with(Links::Scheme))
            Links::OpenedWith.emplace_back(word);
    const std::string folder = eng::userDataFolder("bastionfall");
    eng::FolderClaim claim(folder);
    if (!claim.take()) {
        HandOver(claim);
        if (!claim.take(3)) { // else it was just closing
            std::cerr << "Bastionfall is already open.\n";
            return EXIT_SUCCESS;
        }
    }
    eng::Engine engine({.utcTicks = eng::systemUtcTicks(),
        .files = {.dataFolder = folder},
        .assetReading = eng::AssetReading::OnThreads,
        .reach = eng::Reach::Everywhere});
    eng::Window window(engine, {.title = "Bastionfall"});
    eng::create("Game").add<Corvane::Game>();
    eng::detach(HearLaterCopies(&claim));
    window.run();
    return EXIT_SUCCESS;
}
