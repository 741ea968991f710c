#include "Pictures.h"
#include "engine/app/Engine.h"
#include "engine/render/Device.h"
#include "engine/render/Renderer.h"
#include "engine/text/TestFonts.h"
#include "engine/ui/Block.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace {

using namespace eng;

/// Draws elements by their measures from the upper left corner, as the target pictures give them.
struct Sheet {
    Engine engine{{}};
    Device device{{"", {1080, 1920}}};
    Renderer renderer{device};
    Canvas& canvas = create("canvas").add<Canvas>();

    Sheet()
    {
        Camera::setWindowSize({1080, 1920});
        engine.advance(0.02);
    }

    template <class T> T& add(Object& parent, float x, float y, float width, float height)
    {
        Rectangle& rectangle = createElement("element", parent);
        rectangle.setAnchors({0, 1}, {0, 1});
        rectangle.setOffsets({x, -y - height}, {x + width, -y});
        return rectangle.object().add<T>();
    }
    Label& text(Object& parent, Rect place, const char* text, float size, float outline = 0.1f,
        Colour colour = rgb(0xFFFBF0))
    {
        Label& label = add<Label>(parent, place.x, place.y, place.width, place.height);
        label.setFont(titleFont());
        label.setText(text);
        label.setSize(size);
        label.setInk(rgb(0x2A1A3E), outline, 0.07f);
        label.setColour(colour);
        return label;
    }
    void draw(const std::filesystem::path& file)
    {
        engine.advance(0.02);
        renderer.draw(Canvases::current().inWorld(), Canvases::current().overlays());
        device.savePicture(file);
    }
};

void drawKit(const std::filesystem::path& file)
{
    Sheet s;
    Object& root = s.canvas.object();
    s.add<Image>(root, 0, 0, 1080, 1920).setColour(rgb(0xEBD9B6));
    s.text(root, {28, 10, 500, 60}, "Interface kit", 48)
        .setAlignment(HorizontalAlignment::Left, VerticalAlignment::Middle);
    const BlockStyle gold{.light = rgb(0xFFE58F),
        .base = rgb(0xFFC53A),
        .dark = rgb(0xE9921C),
        .ink = rgb(0x2A1A3E),
        .shadow = 7,
        .split = BlockStyle::Split::Lean};
    for (int i = 0; i < 3; ++i) {
        Block& block = s.add<Block>(root, 24 + 240.f * i, 300, 226, 104);
        block.setStyle(gold);
        s.text(block.object(), {0, 0, 226, 91}, "Battle", 40);
        Button& button = block.object().add<Button>();
        if (i == 1) {
            PointerData pointer;
            button.pointerDown(pointer);
            for (int k = 0; k < 10; ++k)
                s.engine.advance(0.02);
        }
        if (i == 2)
            button.setInteractable(false);
    }
    s.text(root, {26, 886, 700, 108}, "Title 108", 108)
        .setAlignment(HorizontalAlignment::Left, VerticalAlignment::Middle);
    s.draw(file);
}

const pictures::Register All{{"ui-kit", drawKit}};

} // namespace
