#include "Pictures.h"
#include "TestGame.h"
#include "engine/app/Window.h"
#include "game/Game.h"

namespace {

void drawStart(const std::filesystem::path& file)
{
    const Corvane::TestFolder folder;
    eng::Engine engine{{.files = {.dataFolder = folder.Path(), .exactWrites = true}}};
    eng::Window window(engine, {"", {1080, 1920}});
    eng::create("Game").add<Corvane::Game>();
    for (int i = 0; i < 60; ++i)
        engine.advance(0.02);
    eng::Device::current().savePicture(file);
}

const pictures::Register All{{"game-start", drawStart}};

} // namespace
