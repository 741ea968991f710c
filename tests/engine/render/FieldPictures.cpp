/*
 * Registers a named picture that draws the battlefield once at 1080 x 1920 and saves it to the
 * given file.
 */
#include "Pictures.h"
#include "engine/data/Files.h"
#include "engine/objects/Scene.h"
#include "engine/render/Battlefield.h"
#include "engine/render/Device.h"
#include "engine/render/Renderer.h"

namespace {

using namespace eng;

void drawBattlefield(const std::filesystem::path& file)
{
    Files files{{}};
    Scenes scenes;
    // Must come before the Battlefield, which creates its objects in the active scene.
    scenes.setActive(scenes.open("Field"));
    Device device({"", {1080, 1920}});
    Renderer renderer(device);
    Battlefield field;
    renderer.draw({}, {});
    device.savePicture(file);
}

const pictures::Register All{{"render-battlefield", drawBattlefield}};

} // namespace
