/*
 * Paints a sheet of text samples and shows it as one picture, but only when PICTURES is set in the
 * environment; otherwise the test is skipped. Each sample pairs a text with a style, a box and a
 * ground. A layout per sample adds its text to one shared list, which is drawn over the grounds at
 * the end. Nothing is compared, so the result is for the eye alone.
 */
#include "engine/render/PaintList.h"
#include "engine/text/Picture.h"
#include "engine/text/TestFonts.h"
#include "engine/text/TextLayout.h"

#include <cstdlib>

using namespace eng;

/// A sheet of all kinds of text, for a look at it: PICTURES=/tmp ./test TypeSamples
TEST(TypeSamples, Show)
{
    if (!std::getenv("PICTURES"))
        GTEST_SKIP();
    const Colour cream = *Colour::parse("#FFFBF0"), ink = *Colour::parse("#2A1A3E"),
                 night = *Colour::parse("#4B3A6B");
    const Colour gold = *Colour::parse("#FFC53A"), paper = *Colour::parse("#FFF0D2");
    const auto loud = [&](float size) {
        return TextStyle{.font = titleFont(), .size = size, .colour = cream, .outline = 0.1f};
    };
    const auto quiet = [&](float size) { return TextStyle{.font = textFont(), .size = size, .colour = ink}; };
    // Takes the style by value, so it changes a copy.
    const auto centred = [](TextStyle style) {
        style.horizontal = HorizontalAlignment::Centre;
        style.vertical = VerticalAlignment::Middle;
        return style;
    };
    struct Sample {
        const char* text;
        TextStyle style;
        Rect box;
        Colour ground;
    };
    const Colour none{0, 0, 0, 0};
    const Sample samples[] = {
        {"Title 108", loud(108), {26, 820, 520, 130}, none},
        {"Heading 62", loud(62), {28, 740, 500, 75}, none},
        {"Label 36", {.font = titleFont(), .size = 36, .colour = night}, {376, 740, 200, 64}, none},
        {"Body 38 splits in <color=#C2341F>three</color>", quiet(38), {28, 690, 500, 45}, none},
        {"Victory!", loud(180), {28, 450, 1000, 220}, none},
        {"Battle", centred(loud(40)), {600, 850, 226, 104}, gold},
        {"К бою 12", centred(loud(40)), {840, 850, 226, 104}, gold},
        {"You keep the <color=#C2341F>840 coins</color> won so far.", centred(quiet(36)),
            {600, 700, 440, 130}, paper},
        {"Ärger, Łódź, Ελλάδα, Привет, ما هذا 123 السلام, (שלום), fi", quiet(38), {28, 320, 1000, 100}, none},
        {"Small 28 7,820 <b>bold</b> <size=20>tiny WAVE</size>", loud(28), {28, 250, 1000, 40}, none},
        {"Small 28 of the sentences <b>bold</b> <size=18>tiny WAVE</size>", quiet(28), {28, 200, 1000, 40},
            none},
        {"AVMWNZ147kKx", loud(120), {28, 30, 1020, 150}, none},
    };
    Picture picture({1080, 1000}, *Colour::parse("#EBD9B6"));
    PaintList list;
    for (const Sample& sample : samples) {
        // Grounds go into the picture at once while texts wait in the list until the loop is over,
        // so a ground can't cover a text. An alpha of 0, as in none, means no ground.
        if (sample.ground.a > 0)
            picture.fill(sample.box, sample.ground);
        TextLayout layout;
        layout.set(sample.text, sample.style);
        layout.setBox(sample.box.size());
        // The layout knows only the size of its box; the place of the box comes in through the
        // matrix.
        layout.paint(list, {.place = glm::translate(Mat4(1), Vec3(sample.box.x, sample.box.y, 0))});
    }
    picture.draw(list);
    picture.show("type-samples");
}
