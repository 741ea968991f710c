#include "Pictures.h"
#include "engine/app/Engine.h"
#include "engine/app/Window.h"
#include "game/FieldPreview.h"

namespace {

void drawStart(const std::filesystem::path& file)
{
    eng::Engine engine{{}};
    eng::Window window(engine, {"", {1080, 1920}});
    Corvane::ShowFieldPreview();
    for (int i = 0; i < 60; ++i)
        engine.advance(0.02);
    eng::Device::current().savePicture(file);
}

const pictures::Register All{{"game-start", drawStart}};

} // namespace
