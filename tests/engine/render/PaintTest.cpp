/*
 * Paints small lists without a window and compares single pixels with the colours expected. Canvas
 * owns the whole chain: its helpers add corners to the list, and draw hands that list to the
 * renderer and reads the picture back. The list keeps what was added, so a second draw shows the
 * same again until it is cleared. One more picture of blocks in several styles is registered for
 * saving to a file.
 */
#include "engine/render/Renderer.h"

#include "Pictures.h"
#include "engine/data/Files.h"
#include "engine/objects/Scene.h"
#include "engine/render/Device.h"
#include "engine/render/Texture.h"

#include <gtest/gtest.h>

namespace {

using namespace eng;

// The text must be a valid colour, as the result of parse is used unchecked.
Colour rgb(const char* text)
{
    return *Colour::parse(text);
}

/// A frame without a window, and one picture over it.
struct Canvas {
    Files files{{}};
    Scenes scenes;
    // Stands before the renderer, which is built from it and must be destroyed first.
    Device device;
    Renderer renderer{device};
    PaintList list;

    explicit Canvas(Int2 size, int samples = 1)
        : device({"", size, samples})
    {
    }

    void block(const Rect& place, float radius, const BlockStyle& style)
    {
        // Nothing can be painted outside the square, so it reaches past the block by the shadow's
        // length and 2 more on each side.
        const float room = 2 + style.shadow;
        const Vec2 half = place.size() / 2.f, centre = place.centre();
        // The radius is held to half the shorter side. The style goes along as the number the list
        // gave it, turned into a float to fit the vector.
        const Vec4 detail(half, std::min({radius, half.x, half.y}), static_cast<float>(list.style(style)));
        std::vector<PaintVertex> corners;
        for (const Vec2 side : {Vec2(-1, -1), Vec2(1, -1), Vec2(1, 1), Vec2(-1, 1)}) {
            // The offset from the centre takes the place of texture coordinates; blended across
            // the square, it tells each pixel where in the block it lies. The detail is the same
            // at the four corners and so stays constant.
            const Vec2 away = side * (half + room);
            corners.push_back({Vec3(centre + away, 0), away, 0xFFFFFFFF, PaintKind::Block, detail});
        }
        list.add(corners, std::vector<uint32_t>{0, 1, 2, 0, 2, 3}, {}, {}, {});
    }

    // The colour is packed with red in the lowest byte: 0xFF0000FF is opaque red and 0xFFFF0000
    // opaque blue.
    void rectangle(const Rect& place, uint32_t colour, const std::optional<Rect>& clip = {},
        const std::shared_ptr<const Texture>& texture = {})
    {
        const std::vector<PaintVertex> corners{{{place.x, place.y, 0}, {0, 1}, colour},
            {{place.right(), place.y, 0}, {1, 1}, colour}, {{place.right(), place.top(), 0}, {1, 0}, colour},
            {{place.x, place.top(), 0}, {0, 0}, colour}};
        list.add(corners, std::vector<uint32_t>{0, 1, 2, 0, 2, 3}, texture, {}, clip);
    }

    // Clip and alpha come from the given part, but its list is replaced by the canvas's own.
    Picture draw(const PaintPart& how = {})
    {
        PaintPart part = how;
        part.list = &list;
        renderer.draw({}, std::span(&part, 1));
        return device.picture();
    }
};

const BlockStyle Gold{.light = rgb("#FFE58F"),
    .base = rgb("#FFC53A"),
    .dark = rgb("#E9921C"),
    .ink = rgb("#2A1A3E"),
    .shadow = 7,
    .split = BlockSplit::Lean};

// Pictures count rows from the top, the tests from below: in a picture 120 high, 97 from below is
// row 22. Cutting the text to seven characters drops the alpha.
std::string at(const Picture& picture, int x, int fromBelow)
{
    return picture.at(x, picture.size.y - 1 - fromBelow).toText().substr(0, 7);
}

TEST(Paint, BlocksShowEveryBandOfTheirStyle)
{
    Canvas canvas({200, 120});
    canvas.rectangle({0, 0, 200, 120}, 0xFFFFFFFF);
    canvas.block({20, 20, 160, 80}, 26, Gold);
    const Picture picture = canvas.draw();
    struct Case {
        const char* what;
        int x, y;
        const char* colour;
    };
    // The block spans 20 to 100 in height, so 97 is 3 inside its upper edge and 15 is 5 below it,
    // within the shadow of 7. The left half of the face mixes light into base: green is 197 + 0.42
    // * 32 = 210, or D2.
    const Case cases[] = {
        {"ink above", 100, 97, "#2A1A3E"},
        {"the light edge", 100, 91, "#FFE58F"},
        {"the face, left half", 60, 60, "#FFD25E"}, // 42 % light
        {"the face, right half", 140, 60, "#FFC53A"},
        {"the lip", 100, 30, "#E9921C"},
        {"ink below", 100, 22, "#2A1A3E"},
        {"the shadow on white", 100, 15, "#B5AFBC"}, // 35 % ink
        {"nothing in the cut corner", 22, 98, "#FFFFFF"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(at(picture, c.x, c.y), c.colour) << c.what;
}

TEST(Paint, UploadsAgainWhenTheListChangesAndKeepsToItsClips)
{
    Canvas canvas({8, 8});
    canvas.rectangle({0, 0, 8, 8}, 0xFF0000FF, Rect{0, 0, 4, 8}); // red
    EXPECT_EQ(at(canvas.draw(), 2, 2), "#FF0000");
    EXPECT_EQ(at(canvas.draw(), 6, 2), "#000000");
    canvas.list.clear();
    // Again four corners, as many as before: a renderer that went by the count alone would still
    // show red.
    canvas.rectangle({0, 0, 8, 8}, 0xFFFF0000); // blue
    PaintPart above;
    // The upper half, so the pixel at height 2 stays black; at height 6 half of 255 gives 80 in
    // hex.
    above.clip = Rect{0, 4, 8, 4};
    above.alpha = 0.5f;
    const Picture picture = canvas.draw(above);
    EXPECT_EQ(at(picture, 2, 2), "#000000");
    EXPECT_EQ(at(picture, 2, 6), "#000080");
}

TEST(Paint, ComesBackWhenTheCardHasLostEverything)
{
    Canvas canvas({64, 64});
    canvas.block({10, 10, 40, 40}, 8, Gold);
    canvas.rectangle({50, 0, 14, 64}, 0xFFFFFFFF, {},
        std::make_shared<Texture>(
            Int2(2, 1), Texture::Format::Colours, std::vector<uint8_t>{255, 0, 0, 255, 0, 0, 255, 255}));
    const Picture before = canvas.draw();
    // The list isn't filled again, so its corners, the block's style and the texture, which the
    // test itself doesn't hold, must all reach the renewed device from memory.
    canvas.device.renew();
    EXPECT_EQ(canvas.draw().pixels, before.pixels);
}

TEST(Paint, SmallLettersWithWideInkHaveNoBoxesAroundThem)
{
    Canvas canvas({8, 8});
    const auto field = std::make_shared<const Texture>(
        Int2(2, 1), Texture::Format::Distances, std::vector<uint8_t>{0, 255}); // far outside, and deep inside
    const Vec4 detail(0.15f, 0.5f, 0, 0); // a pixel is half as wide as the field
    std::vector<PaintVertex> corners;
    for (const Vec2 side : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)})
        corners.push_back({Vec3(side * 8.f, 0), side, 0xFFFFFFFF, PaintKind::Glyph, detail});
    canvas.list.add(corners, std::vector<uint32_t>{0, 1, 2, 0, 2, 3}, field, {}, {});
    const Picture picture = canvas.draw();
    // The texels' centres lie at x = 2 and 6, those of the two pixels at 1.5 and 6.5. Both are
    // outside the stretch between the texels, so they read plain 0 and plain 255.
    EXPECT_EQ(at(picture, 1, 4), "#000000");
    EXPECT_EQ(at(picture, 6, 4), "#FFFFFF");
}

TEST(Paint, ClearPixelsDontDarkenTheEdgesOfSprites)
{
    Canvas canvas({64, 64});
    // The left half white, the right half clear black.
    const std::vector<uint8_t> pixels{255, 255, 255, 255, 0, 0, 0, 0};
    canvas.rectangle({0, 0, 64, 64}, 0xFFFFFFFF);
    // Halfway between the texels both colour and alpha are one half. Weighted by alpha twice, the
    // result over white would be 0.25 + 0.5 = 0.75, a grey seam; weighted once, it is 0.5 + 0.5 =
    // 1.
    canvas.rectangle({0, 0, 64, 64}, 0xFFFFFFFF, {},
        std::make_shared<Texture>(Int2(2, 1), Texture::Format::Colours, pixels));
    const Picture picture = canvas.draw();
    for (int x = 0; x < 64; ++x)
        EXPECT_EQ(at(picture, x, 32), "#FFFFFF") << x;
}

void drawBlocks(const std::filesystem::path& file)
{
    Canvas canvas({1080, 480}, 4);
    canvas.rectangle({0, 0, 1080, 480}, packColour(rgb("#EBD9B6")));
    const BlockStyle slot{.light = rgb("#FFE58F"),
        .base = rgb("#FFB52E"),
        .dark = rgb("#DB7D14"),
        .ink = rgb("#2A1A3E"),
        .edge = 0,
        .ring = 6,
        .lip = 0,
        .split = BlockSplit::Diagonal};
    const BlockStyle panel{.light = rgb("#7A66A3"),
        .base = rgb("#4B3A6B"),
        .dark = rgb("#33264D"),
        .ink = rgb("#2A1A3E"),
        .edge = 5,
        .lip = 10,
        .shadow = 10};
    const BlockStyle bar{.light = rgb("#CDF28C"),
        .base = rgb("#7CCB4A"),
        .dark = rgb("#3E9146"),
        .ink = rgb("#2A1A3E"),
        .edge = 0,
        .lip = 0,
        .split = BlockSplit::Bands};
    canvas.block({24, 340, 226, 104}, 26, Gold);
    canvas.block({24, 200, 106, 106}, 24, slot);
    // A radius of 31 is half the height of 62, which makes the ends of the bar round.
    canvas.block({24, 100, 280, 62}, 31, bar);
    canvas.block({548, 30, 492, 420}, 32, panel);
    // The returned picture isn't needed, but the drawing must come before savePicture, which
    // writes what the device has drawn.
    canvas.draw();
    canvas.device.savePicture(file);
}

const pictures::Register All{{"render-blocks", drawBlocks}};

} // namespace
