#include "Pictures.h"
#include "engine/data/Files.h"
#include "engine/objects/Scene.h"
#include "engine/render/Device.h"
#include "engine/render/Renderer.h"
#include "engine/text/SoftwarePainter.h"
#include "engine/text/TestFonts.h"
#include "engine/text/TextLayout.h"

using namespace eng;

namespace {

Colour rgb(const char* text)
{
    return *Colour::parse(text);
}

struct Sample {
    const char* text;
    TextStyle style;
    Rect box;
    const char* ground = nullptr; // a rectangle of that colour behind it
};

void paint(const Sample& sample, PaintList& list)
{
    const Vec3 corner(sample.box.x, sample.box.y, 0);
    if (sample.ground) {
        const uint32_t colour = packColour(rgb(sample.ground));
        const Vec3 right(sample.box.width, 0, 0), up(0, sample.box.height, 0);
        const PaintVertex corners[] = {{corner, {}, colour}, {corner + right, {}, colour},
            {corner + right + up, {}, colour}, {corner + up, {}, colour}};
        list.add(corners, std::vector<uint32_t>{0, 1, 2, 0, 2, 3}, {}, {}, {});
    }
    TextLayout layout;
    layout.set(sample.text, sample.style);
    layout.setBox(sample.box.size());
    layout.paint(list, {.place = glm::translate(Mat4(1), corner)});
}

TextStyle loud(float size)
{
    return {.font = titleFont(), .size = size, .colour = rgb("#FFFBF0"), .outline = 0.1f};
}

TextStyle quiet(float size)
{
    return {.font = textFont(), .size = size, .colour = rgb("#2A1A3E")};
}

TextStyle centred(TextStyle style)
{
    style.horizontal = HorizontalAlignment::Centre;
    style.vertical = VerticalAlignment::Middle;
    return style;
}

/// Draws without a window.
struct Card {
    Files files{{}};
    Scenes scenes;
    Device device;
    Renderer renderer{device};

    explicit Card(Int2 size)
        : device({"", size, 1})
    {
    }
    void draw(const PaintList& list)
    {
        PaintPart part;
        part.list = &list;
        renderer.draw({}, std::span(&part, 1));
    }
};

TEST(TextPicture, CapitalsStandInTheMiddleOfTheirButton)
{
    const Rect button{20, 20, 300, 101};
    for (const char* const text : {"HIT", "ПИТ"}) {
        SCOPED_TRACE(text);
        TextStyle style = centred(loud(50));
        style.outline = 0;
        PaintList list;
        paint({text, style, button}, list);
        const Picture picture = paintInSoftware(list, {340, 141});

        Vec2 low(1000), high(0);
        for (int y = 0; y < picture.size.y; ++y) {
            for (int x = 0; x < picture.size.x; ++x) {
                if (picture.at(x, y).r > 0.5f) {
                    low = glm::min(low, Vec2(x, y));
                    high = glm::max(high, Vec2(x + 1, y + 1));
                }
            }
        }
        EXPECT_NEAR((low.x + high.x) / 2, button.centre().x, 1.5f);
        EXPECT_NEAR((low.y + high.y) / 2, button.centre().y, 0.5f);
        EXPECT_NEAR(high.y - low.y, 50 * 0.69f, 2.5f); // capitals are 0.66 and 0.72 em high
    }
}

TEST(TextPicture, TheCardDrawsWhatSoftwareDraws)
{
    const Int2 size(260, 100);
    PaintList list;
    paint({"Gate <size=24>7,820</size>", centred(loud(60)), {0, 0, 260, 100}, "#FFC53A"}, list);
    Card card(size);
    card.draw(list);
    const Picture drawn = card.device.picture(), expected = paintInSoftware(list, size);
    ASSERT_EQ(drawn.pixels.size(), expected.pixels.size());
    int largest = 0;
    for (size_t i = 0; i < drawn.pixels.size(); ++i)
        largest = std::max(largest, std::abs(drawn.pixels[i] - expected.pixels[i]));
    EXPECT_LE(largest,
        20); // of 255: at soft edges the card rounds the field to 1/255, and they are 16 times as steep
}

void drawSamples(const std::filesystem::path& file)
{
    const Sample samples[] = {
        {"", {}, {0, 0, 1080, 1000}, "#EBD9B6"},
        {"Title 108", loud(108), {26, 820, 520, 130}},
        {"Heading 62", loud(62), {28, 740, 500, 75}},
        {"Label 36", {.font = titleFont(), .size = 36, .colour = rgb("#4B3A6B")}, {376, 740, 200, 64}},
        {"Body 38 splits in <color=#C2341F>three</color>", quiet(38), {28, 690, 500, 45}},
        {"Victory!", loud(180), {28, 450, 1000, 220}},
        {"Battle", centred(loud(40)), {600, 850, 226, 104}, "#FFC53A"},
        {"К бою 12", centred(loud(40)), {840, 850, 226, 104}, "#FFC53A"},
        {"You keep the <color=#C2341F>840 coins</color> won so far.", centred(quiet(36)),
            {600, 700, 440, 130}, "#FFF0D2"},
        {"Ärger, Łódź, Ελλάδα, Привет, ما هذا 123 السلام, (שלום), fi", quiet(38), {28, 320, 1000, 100}},
        {"Small 28 7,820 <b>bold</b> <size=20>tiny WAVE</size>", loud(28), {28, 250, 1000, 40}},
        {"Small 28 of the sentences <b>bold</b> <size=18>tiny WAVE</size>", quiet(28), {28, 200, 1000, 40}},
        {"AVMWNZ147kKx", loud(120), {28, 30, 1020, 150}},
    };
    PaintList list;
    for (const Sample& sample : samples)
        paint(sample, list);
    Card card({1080, 1000});
    card.draw(list);
    card.device.savePicture(file);
}

const pictures::Register All{{"text-samples", drawSamples}};

} // namespace
