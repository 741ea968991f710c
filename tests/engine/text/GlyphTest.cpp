#include "engine/text/TestFonts.h"

#include "engine/render/Texture.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

using namespace eng;

namespace {

/// Draws glyphs with FreeType, without hints and as large as the font's fields.
class Reference {
public:
    Reference(const char* path, int pixelsPerEm)
    {
        FT_Init_FreeType(&m_library);
        FT_New_Face(m_library, path, 0, &m_face);
        FT_Set_Pixel_Sizes(m_face, 0, static_cast<FT_UInt>(pixelsPerEm));
    }
    ~Reference() { FT_Done_FreeType(m_library); }

    void draw(uint32_t character) { FT_Load_Char(m_face, character, FT_LOAD_RENDER | FT_LOAD_NO_HINTING); }
    /// How much of a pixel the ink covers; x to the right of the pen, y down from the baseline.
    float coverage(int x, int y) const
    {
        const FT_GlyphSlot slot = m_face->glyph;
        x -= slot->bitmap_left;
        y += slot->bitmap_top;
        const bool isInside = x >= 0 && y >= 0 && x < static_cast<int>(slot->bitmap.width)
            && y < static_cast<int>(slot->bitmap.rows);
        return isInside ? static_cast<float>(slot->bitmap.buffer[y * slot->bitmap.pitch + x]) / 255 : 0;
    }

private:
    FT_Library m_library = nullptr;
    FT_Face m_face = nullptr;
};

constexpr int PixelsPerEm = 96;

const Glyph& glyphOf(Font& font, uint32_t character)
{
    uint32_t index = 0;
    hb_font_get_nominal_glyph(font.shaping(), character, &index);
    return font.glyph(index);
}

/// How far the field says that a point lies inside the glyph, in em; x, y in em from the pen, y upwards.
float inside(const Glyph& glyph, float x, float y)
{
    const Vec2 size(glyph.texture->size());
    const Vec2 share((x - glyph.box.x) / glyph.box.width, (glyph.box.top() - y) / glyph.box.height);
    const Int2 pixel(glm::floor((Vec2(glyph.uv.x, glyph.uv.y) + share * glyph.uv.size()) * size));
    const uint8_t value
        = glyph.texture->pixels()[static_cast<size_t>(pixel.y * glyph.texture->size().x + pixel.x)];
    return (static_cast<float>(value) / 255 - 0.5f) * 2 * Font::Reach;
}

} // namespace

TEST(Glyph, FieldsHoldTheShapesThatFreeTypeDraws)
{
    struct Case {
        const char* file;
        std::shared_ptr<Font> font;
        std::u32string characters;
    };
    const Case cases[] = {
        {"data/fonts/LeagueSpartan-Black.otf", titleFont(), U"AGRX8&@%\u00C7"},
        {"data/fonts/Lato-Black.ttf", textFont(), U"Qgks4?\u0416\u03A9\u00E5"},
    };
    for (const Case& c : cases) {
        Reference reference(c.file, PixelsPerEm);
        for (const char32_t character : c.characters) {
            SCOPED_TRACE(static_cast<uint32_t>(character));
            const Glyph& glyph = glyphOf(*c.font, character);
            reference.draw(character);
            const Int2 low(glm::round(Vec2(glyph.box.x, -glyph.box.top()) * float(PixelsPerEm)));
            const Int2 size(glm::round(glyph.box.size() * float(PixelsPerEm)));
            float worst = 0;
            for (int y = low.y; y < low.y + size.y; ++y) {
                for (int x = low.x; x < low.x + size.x; ++x) {
                    const float distance = inside(glyph, (static_cast<float>(x) + 0.5f) / PixelsPerEm,
                        (-static_cast<float>(y) - 0.5f) / PixelsPerEm);
                    const float coverage = std::clamp(distance * PixelsPerEm + 0.5f, 0.f, 1.f);
                    worst = std::max(worst, std::abs(coverage - reference.coverage(x, y)));
                }
            }
            EXPECT_LT(worst, 0.4f); // of a pixel, at the sharpest tips
        }
    }
}

TEST(Glyph, OutlinesHaveTheCornersOfTheirLetter)
{
    const Glyph& bar = glyphOf(*textFont(), '|');
    // The room around the bar is the same on all sides, so its corner lies that far from the box's.
    float room = 0;
    while (inside(bar, bar.box.centre().x, bar.box.top() - room - 0.005f) < 0)
        room += 0.005f;
    const Vec2 corner = Vec2(bar.box.x, bar.box.top()) + Vec2(room, -room);
    struct Case {
        const char* why;
        Vec2 offset;
        float distance;
    };
    const Case cases[] = {
        {"above the edge", {0.03f, 0.08f}, 0.08f},
        {"beyond the corner as far as beside it, though the way is longer", {-0.08f, 0.08f}, 0.08f},
        {"nearer to one side", {-0.02f, 0.06f}, 0.06f},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        EXPECT_NEAR(inside(bar, corner.x + c.offset.x, corner.y + c.offset.y), -c.distance, 0.012f);
    }
}
