#include "Measure.h"
#include "engine/app/Engine.h"
#include "engine/data/Files.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

#include <chrono>

namespace {

using namespace eng;

/// A screen of 500 elements: 100 buttons in 25 rows, each with an icon, a badge and two texts.
struct BusyScreen {
    Engine engine{{}};
    std::vector<Label*> labels;

    BusyScreen()
    {
        const auto font = std::make_shared<Font>(Folder("data").readBytes("fonts/Lato-Black.ttf"));
        Canvas& canvas = create("canvas").add<Canvas>();
        for (int i = 0; i < 100; ++i) {
            Block& button = createElement("button", canvas.object()).object().add<Block>();
            button.rectangle().setSize({240, 70});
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

    template <class Change> double microseconds(int frames, Change&& change)
    {
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < frames; ++i) {
            change(i);
            Canvases::current().layout();
        }
        const std::chrono::duration<double, std::micro> taken = std::chrono::steady_clock::now() - start;
        return taken.count() / frames;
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
    return screen.microseconds(2'000, [&](int i) { screen.labels[0]->setText(std::to_string(i)); });
}

const bench::Register All{
    {"idle_ui_frame_us", "us", measureIdle},
    {"changed_ui_frame_us", "us", measureOneChange},
};

} // namespace
