/*
 * Measures what one frame of UI layout costs in three situations: nothing changes, one text
 * changes, or many bars follow objects that move. The first two share a screen that its
 * constructor builds and advances once before the clock starts. The timed loops call the layout of
 * the canvases directly instead of advancing the engine, so the rest of an engine frame isn't
 * counted. Each result is the total time divided by the number of frames.
 */
#include "Measure.h"
#include "engine/app/Engine.h"
#include "engine/data/Files.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace {

using namespace eng;

/// A screen of 500 elements: 100 buttons in 25 rows, each with an icon, a badge and two texts.
struct BusyScreen {
    Engine engine{{}};
    // Two for each button, in the order of creation, so index 0 is the "Claim" of the first
    // button.
    std::vector<Label*> labels;

    BusyScreen()
    {
        const auto font = std::make_shared<Font>(Folder("data").readBytes("fonts/Lato-Black.ttf"));
        Canvas& canvas = create("canvas").add<Canvas>();
        for (int i = 0; i < 100; ++i) {
            Block& button = createElement("button", canvas.object()).object().add<Block>();
            button.rectangle().setSize({240, 70});
            // Four columns 250 apart and rows 74 apart. Both operations are on whole numbers: i =
            // 7 is column 3 in row 1, at (350, -826).
            button.rectangle().setPosition(Vec2(i % 4 * 250 - 400, i / 4 * 74 - 900));
            createElement("icon", button.object()).object().add<Image>();
            createElement("badge", button.object()).object().add<Block>();
            for (const char* text : {"Claim", "1,250"}) {
                Label& label = createElement("text", button.object()).object().add<Label>();
                label.setFont(font);
                label.setText(text);
                labels.push_back(&label);
            }
        }
        engine.advance(0.02);
    }

    // Calls `change` with the number of the frame before each layout, so that layout already has
    // to deal with it. The mean that is returned includes the time of `change` itself.
    template <class Change> double microseconds(int frames, Change&& change)
    {
        const double time = bench::timeOf<std::micro>([&] {
            for (int i = 0; i < frames; ++i) {
                change(i);
                Canvases::current().layout();
            }
        });
        return time / frames;
    }
};

double measureIdle()
{
    BusyScreen screen;
    return screen.microseconds(100'000, [](int) { });
}

double measureOneChange()
{
    BusyScreen screen;
    // The number differs in each frame, so the label never gets the text it already has.
    return screen.microseconds(2'000, [&](int i) { screen.labels[0]->setText(std::to_string(i)); });
}

/// 512 bars over 256 enemies that all walk; one in eight changes.
double measureBars()
{
    Engine engine{{}};
    std::vector<Object*> enemies;
    std::vector<Block*> fills;
    for (int i = 0; i < 256; ++i) {
        enemies.push_back(&create("enemy"));
        for (int bar = 0; bar < 2; ++bar) {
            Rectangle& rectangle = createElement("bar", *enemies.back());
            // Each bar is a canvas of its own, which makes 512 canvases in the world.
            rectangle.object().add<Canvas>().setSpace(CanvasSpace::World);
            rectangle.setSize({100, 12});
            rectangle.object().add<Block>();
            fills.push_back(&createElement("fill", rectangle.object()).object().add<Block>());
            fills.back()->rectangle().stretch();
        }
    }
    engine.advance(0.02);
    constexpr int Frames = 1000;
    const double time = bench::timeOf<std::micro>([&] {
        for (int frame = 0; frame < Frames; ++frame) {
            for (Object* enemy : enemies)
                enemy->setLocalPosition({frame, 0, 0});
            // Begins at another of the first eight fills in each frame: frame 10 changes fills 2,
            // 10, 18 and so on, 64 in all. A fill has its turn every eighth frame, and its amount
            // has moved on by then.
            for (size_t i = static_cast<size_t>(frame) % 8; i < fills.size(); i += 8)
                fills[i]->setFillAmount(static_cast<float>(frame % 100) / 100);
            Canvases::current().layout();
        }
    });
    return time / Frames;
}

const bench::Register All{
    {"idle_ui_frame_us", "us", measureIdle},
    {"enemy_bars_frame_us", "us", measureBars},
    {"changed_ui_frame_us", "us", measureOneChange},
};

} // namespace
