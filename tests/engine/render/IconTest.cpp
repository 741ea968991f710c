/*
 * Reads icons straight through the asset kind for sprites and checks one of them by size and
 * pixels, then registers two pictures that show the icons in rows. drawIcons gathers one textured
 * square per icon in a single PaintList, placed on a canvas 1080 units wide and scaled to the
 * window. The list is drawn and saved once, after the last row.
 */
#include "Pictures.h"
#include "engine/assets/AssetLoader.h"
#include "engine/data/Files.h"
#include "engine/objects/Scene.h"
#include "engine/render/Device.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

#include <gtest/gtest.h>

namespace {

using namespace eng;

// Takes the address without its ending. The cast is sound because the kind's type has just been
// compared; without a kind for Sprite the result is null.
std::shared_ptr<Sprite> readIcon(const std::string& address)
{
    for (const AssetKind& kind : AssetKind::all()) {
        AssetFile file(address, address + ".svg");
        if (kind.type == typeid(Sprite))
            return std::static_pointer_cast<Sprite>(kind.read(file));
    }
    return nullptr;
}

TEST(Icons, AreDrawnByTheBuild)
{
    const std::shared_ptr<Sprite> coin = readIcon("icons/coin");
    ASSERT_TRUE(coin);
    EXPECT_EQ(coin->size, Vec2(256, 256));
    const Picture picture{coin->texture->size(), coin->texture->pixels()};
    EXPECT_EQ(picture.at(0, 0).a, 0);
    EXPECT_EQ(picture.at(128, 62).toText(), "#FFC53AFF") << "its gold face";
}

/// All icons as a window of this size shows them: rows of 260, 130, 64 and 32 units on a canvas 1080 wide.
void drawIcons(const std::filesystem::path& file, Int2 window)
{
    Files files{{}};
    Scenes scenes;
    Device device({"", window});
    Renderer renderer(device);
    PaintList list;
    const float scale = static_cast<float>(window.x) / 1080;
    Vec2 at(0, 1920);
    const auto paint = [&](const std::string& name, float size) {
        // Breaks the row before an icon would cross the right edge: at 260 four icons reach 1040,
        // and the fifth would end at 1300.
        if (at.x + size > 1080)
            at = {0, at.y - size};
        const Vec2 from = Vec2(at.x, at.y - size) * scale, to = Vec2(at.x + size, at.y) * scale;
        // Texture rows run downwards while y runs upwards, so the lower corners take v = 1.
        const PaintVertex corners[] = {
            {{from, 0}, {0, 1}}, {{to.x, from.y, 0}, {1, 1}}, {{to, 0}, {1, 0}}, {{from.x, to.y, 0}, {0, 0}}};
        list.add(corners, std::vector<uint32_t>{0, 1, 2, 0, 2, 3}, readIcon(name)->texture, {}, {});
        at.x += size;
    };
    const std::vector<std::string> names = files.assets().list("icons/*.svg");
    // The counts are upper limits which fill whole rows at the larger sizes: 8 of 260 make two
    // rows, 32 of 130 four, and 96 of 64 six.
    for (const auto& [size, count] : {std::pair(260.f, 8u), {130.f, 32u}, {64.f, 96u}, {32.f, 206u}}) {
        for (size_t i = 0; i < std::min<size_t>(count, names.size()); ++i)
            paint(names[i].substr(0, names[i].find('.')), size);
        at = {0, at.y - size};
    }
    PaintPart part;
    part.list = &list;
    renderer.draw({}, std::span(&part, 1));
    device.savePicture(file);
}

const pictures::Register All{
    {"icons-1080", [](const std::filesystem::path& file) { drawIcons(file, {1080, 1920}); }},
    {"icons-540", [](const std::filesystem::path& file) { drawIcons(file, {540, 960}); }},
};

} // namespace
