#include "cloud/links/IDeepLinkService.h"
#include "device/IDebugService.h"
#include "engine/app/Engine.h"
#include "engine/app/FolderClaim.h"
#include "engine/app/Window.h"
#include "engine/assets/Asset.h"
#include "engine/render/Texture.h"
#include "engine/tasks/Wait.h"
#include "engine/text/FirstLanguage.h"
#include "game/Game.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <string_view>

namespace {

using Links = Corvane::IDeepLinkService;

/// Brings its links to the copy that runs already, or else just that copy's window to the front. False when
/// that one is closing.
bool HandOver(const eng::FolderClaim& claim)
{
    if (Links::OpenedWith.empty())
        return claim.tell("");
    return std::ranges::all_of(Links::OpenedWith, [&](const std::string& link) { return claim.tell(link); });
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

/// In the player's language, as long as there is a game that knows it: its texts may be what is missing.
std::string Say(const char* term, const char* otherwise)
{
    std::string text;
    if (eng::Texts* texts = eng::Texts::currentOrNone())
        eng::guard(nullptr, [&] { text = texts->translate(term); });
    return text.empty() ? otherwise : text;
}

/// The system's window makes each line as long as it is.
std::string Wrapped(std::string text)
{
    constexpr size_t Longest = 60;
    for (size_t start = 0; text.size() - start > Longest;) {
        const size_t space = text.rfind(' ', start + Longest);
        if (space == text.npos || space <= start)
            break;
        text[space] = '\n';
        start = space + 1;
    }
    return text;
}

eng::Task<> ShowIcon()
{
    const eng::Asset<eng::Sprite> icon = co_await eng::load<eng::Sprite>("icons/castle");
    eng::Window::current().setIcon(*icon->texture);
}

enum class Outcome { Left, Failed, TryAgain };

Outcome TellFailure(const std::string& why)
{
    std::cerr << "Bastionfall can't start: " << why << '\n';
    const bool wantsMore = eng::ask({.title = "Bastionfall",
        .text = Say("START_FAILED", "Bastionfall can't start.") + "\n\n" + Wrapped(why),
        .yes = Say("DOWNLOAD_RETRY", "Try again"),
        .no = Say("EXIT_LEAVE", "Leave")});
    return wantsMore ? Outcome::TryAgain : Outcome::Failed;
}

Outcome Play()
{
    const std::string folder = eng::userDataFolder("bastionfall");
    eng::FolderClaim claim(folder);
    if (!claim.take() && (HandOver(claim) || !claim.take(6))) {
        std::cerr << "Bastionfall is already open.\n";
        return Outcome::Left;
    }
    std::error_code refusal; // some file systems know no owners
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all, refusal); // keys may lie there
    eng::Engine engine({.utcTicks = eng::systemUtcTicks(),
        .files = {.dataFolder = folder},
        .assetReading = eng::AssetReading::OnThreads,
        .reach = eng::Reach::Everywhere,
        .program = "Bastionfall"});
    eng::Window window(engine, {.title = "Bastionfall"});
    const eng::Subscription end
        = eng::App::current().quitWanted.subscribe({&claim, &eng::FolderClaim::stopListening});
    eng::speakAsTheSystem(eng::systemLanguages());
    eng::create("Game").add<Corvane::Game>();
    eng::detach(HearLaterCopies(&claim));
    eng::detach(ShowIcon());
    window.run();
    const std::string& failure = eng::App::current().failure();
    return failure.empty() ? Outcome::Left : TellFailure(failure);
}

} // namespace

int main(int count, char** words)
{
    Corvane::IDebugService::IsForDevelopers = count > 1 && std::string_view(words[1]) == "--developer";
    for (const std::string_view word : std::vector<std::string_view>(words + 1, words + std::max(count, 1)))
        if (word.starts_with(Links::Scheme))
            Links::OpenedWith.emplace_back(word);
    Outcome outcome = Outcome::TryAgain;
    while (outcome == Outcome::TryAgain) {
        try {
            outcome = Play();
        } catch (const std::exception& error) { // no display, no folder for the player's files
            outcome = TellFailure(error.what());
        }
    }
    return outcome == Outcome::Left ? EXIT_SUCCESS : EXIT_FAILURE;
}
