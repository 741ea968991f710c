#include "engine/text/Picture.h"

#include "engine/render/PaintList.h"
#include "engine/text/Font.h"
#include "engine/text/TextLayout.h"

#include <chrono>
#include <cstdio>

using namespace eng;

namespace {

constexpr Colour Night{0x4B / 255.f, 0x3A / 255.f, 0x6B / 255.f}, Cream{1, 0xFB / 255.f, 0xF0 / 255.f};
const std::filesystem::path Fonts = "data/fonts";

} // namespace

TEST(TypeSamples, Look)
{
    const auto title = Font::load(Fonts / "Title.json"), text = Font::load(Fonts / "Text.json");
    Picture picture({1080, 1000}, {0xEB / 255.f, 0xD9 / 255.f, 0xB6 / 255.f});
    PaintList list;
    const auto put = [&](const char* words, TextStyle style, Rect box) {
        TextLayout layout;
        layout.set(words, style);
        layout.setBox(box.size());
        layout.paint(list, {.place = glm::translate(Mat4(1), Vec3(box.x, box.y, 0))});
    };
    TextStyle loud{.font = title, .size = 108, .colour = Cream, .outline = 0.1f, .drop = 0.07f};
    const auto start = std::chrono::steady_clock::now();
    put("Title 108", loud, {26, 820, 1000, 130});
    loud.size = 62;
    put("Heading 62", loud, {28, 740, 1000, 75});
    put("Label 36", {.font = title, .size = 36, .colour = Night}, {376, 740, 1000, 64});
    put("Body 38 splits in <color=#C2341F>three</color>", {.font = text, .size = 38, .colour = loud.ink}, {28, 690, 500, 45});
    loud.size = 180;
    put("Victory!", loud, {28, 450, 1000, 220});
    loud.size = 40;
    loud.horizontal = HorizontalAlignment::Centre;
    loud.vertical = VerticalAlignment::Middle;
    picture.fill({600, 850, 226, 104}, {1, 0xC5 / 255.f, 0x3A / 255.f});
    put("Battle", loud, {600, 850, 226, 104});
    picture.fill({840, 850, 226, 104}, {1, 0xC5 / 255.f, 0x3A / 255.f});
    put("К бою 12", loud, {840, 850, 226, 104});
    picture.fill({600, 700, 400, 120}, {1, 0xF0 / 255.f, 0xD2 / 255.f});
    put("You keep the <color=#C2341F>840 coins</color> won so far.",
        {.font = text, .size = 36, .horizontal = HorizontalAlignment::Centre, .vertical = VerticalAlignment::Middle, .colour = loud.ink}, {600, 700, 400, 120});
    put("Ärger, Łódź, Çà, Ελλάδα, Привет, \"ما هذا 123 السلام\" (שלום) ĄĘŲ ffi", {.font = text, .size = 38, .colour = loud.ink}, {28, 300, 1000, 150});
    put("Small 28 7,820 <b>bold</b> <size=20>tiny twenty WAVE</size>", {.font = title, .size = 28, .colour = Cream, .outline = 0.1f, .drop = 0.07f}, {28, 250, 1000, 40});
    put("Small 28 text of Lato <b>bold</b> <size=18>tiny twenty WAVE</size>", {.font = text, .size = 28, .colour = Night}, {28, 200, 1000, 40});
    put("AVMWNZ147kKxyz", {.font = title, .size = 120, .colour = Cream, .outline = 0.1f, .drop = 0.07f}, {28, 50, 1000, 150});
    printf("%f ms\n", std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    picture.draw(list);
    picture.show("type");
}
