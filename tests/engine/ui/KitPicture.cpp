/*
 * Draws a template of interface parts into a picture file: an engine, a device and a renderer are
 * set up for 1080 x 1920, the template is copied below a canvas, time moves on in steps of 0.02,
 * and what is drawn then is saved. The two pictures differ in their template and reading
 * direction.
 */
#include "Pictures.h"
#include "engine/app/Engine.h"
#include "engine/render/Device.h"
#include "engine/render/Renderer.h"
#include "engine/text/ReadingDirection.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"

namespace {

using namespace eng;

void draw(std::string_view address, const std::filesystem::path& file)
{
    Engine engine{{}};
    Device device{{"", {1080, 1920}}};
    Renderer renderer{device};
    Camera::setWindowSize({1080, 1920});
    Canvas& canvas = create("canvas").add<Canvas>();
    const Asset<Object> kit = load<Object>(address);
    engine.advance(0.02);
    copy(*kit, &canvas.object());
    engine.advance(0.02);
    std::vector<Button*> buttons;
    canvas.object().below(buttons);
    for (Button* button : buttons)
        if (button->object().name() == "Pressed")
            send(button->object(), &PointerDownHandler::pointerDown);
    // 20 steps of 0.02 make 0.4 for the pressed buttons to change their look; no release is sent,
    // so they stay down.
    for (int i = 0; i < 20; ++i)
        engine.advance(0.02);
    renderer.draw(Canvases::current().inWorld(), Canvases::current().overlays());
    device.savePicture(file);
}

/// All parts of the interface kit, from their templates.
void drawKit(const std::filesystem::path& file)
{
    draw("templates/pictures/Kit", file);
}

/// A page in a language that is read from the right: lines, rows and grids begin there.
void drawFromRight(const std::filesystem::path& file)
{
    setReadsFromRight(true);
    draw("templates/pictures/FromRight", file);
}

const pictures::Register All{{"ui-kit", drawKit}, {"ui-from-right", drawFromRight}};

} // namespace
