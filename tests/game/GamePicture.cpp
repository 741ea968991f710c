/*
 * Takes pictures of the game at its start, while loading and while booting, each with a player of
 * its own.
 */
#include "Pictures.h"
#include "play/Player.h"
#include "ui/loading/GameplayLoadingService.h"

namespace {

void draw(const std::filesystem::path& file, void (*play)(Corvane::Player&))
{
    Corvane::Player player;
    play(player);
    player.TakePicture(file);
}

void drawStart(const std::filesystem::path& file)
{
    draw(file, [](Corvane::Player& player) { player.Wait(1); });
}

void drawLoading(const std::filesystem::path& file)
{
    draw(file, [](Corvane::Player& player) {
        player.WaitFor(player.Service<Corvane::GameplayLoadingService>().Show());
        // Show has finished by now; a moment more lets the picture be taken a little after it.
        player.Wait(0.1);
    });
}

void drawBoot(const std::filesystem::path& file)
{
    // Doesn't use draw, as it needs a phone player and a picture as soon as the version can be
    // seen.
    Corvane::Player player(Corvane::Player::Phone{});
    player.WaitUntil([&] { return player.Sees("Version"); }, "the loading picture");
    player.TakePicture(file);
}

const pictures::Moments All{
    {"game-boot", drawBoot}, {"game-start", drawStart}, {"game-loading", drawLoading}};

} // namespace
