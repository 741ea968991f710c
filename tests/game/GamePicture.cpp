#include "Pictures.h"
#include "engine/app/Window.h"
#include "play/Player.h"
#include "ui/loading/GameplayLoadingService.h"

namespace {

void draw(const std::filesystem::path& file, void (*play)(Corvane::Player&))
{
    Corvane::Player player;
    eng::Window window(*player.Engine, {"", eng::Camera::windowSize()});
    play(player);
    eng::Device::current().savePicture(file);
}

void drawStart(const std::filesystem::path& file)
{
    draw(file, [](Corvane::Player& player) { player.Wait(1); });
}

void drawLoading(const std::filesystem::path& file)
{
    draw(file, [](Corvane::Player& player) {
        player.WaitFor(player.Service<Corvane::GameplayLoadingService>().Show());
        player.Wait(0.1);
    });
}

void drawBoot(const std::filesystem::path& file)
{
    Corvane::Player player(Corvane::Player::Phone{});
    eng::Window window(*player.Engine, {"", eng::Camera::windowSize()});
    player.WaitUntil([&] { return player.Sees("Version"); }, "the loading picture");
    eng::Device::current().savePicture(file);
}

const pictures::Register All{
    {"game-boot", drawBoot}, {"game-start", drawStart}, {"game-loading", drawLoading}};

} // namespace
