/*
 * Loads fonts from JSON descriptions and draws their glyphs as distance fields with the help of
 * HarfBuzz. readFont checks the font file and makes the Font, whose constructor sets up the
 * HarfBuzz font and measures it. glyph then draws a shape on its first request: OutlineReader
 * collects the outline in pixels, drawGlyphField turns it into a picture, and the shared atlas
 * stores that and answers where it lies. Later requests get the kept result.
 */
#include "engine/text/Font.h"

#include "engine/assets/AssetLoader.h"
#include "engine/base/Error.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/GlyphField.h"

#include <hb-ot.h>
#include <hb.h>

namespace eng {

namespace {

constexpr int UnitsPerEm = 65536;
constexpr float PixelsPerEm = 96; // of the distance fields; corners of titles stay sharp
constexpr float Room = 0.12f; // in em, round the glyphs: an outline and its soft edge

hb_face_t* openFace(const Bytes& file)
{
    // The blob points into the file's bytes without copying them, so they must outlive the face
    // and every font made from it.
    hb_blob_t* const blob = hb_blob_create(reinterpret_cast<const char*>(file.data()),
        static_cast<unsigned>(file.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    hb_face_t* const face = hb_face_create(blob, 0);
    // The face holds its own reference to the blob, so this only gives up ours.
    hb_blob_destroy(blob);
    return face;
}

bool isFont(const Bytes& file)
{
    hb_face_t* const face = openFace(file);
    // HarfBuzz answers an empty face, not null, for bytes it can't read, so the glyph count is
    // what tells.
    const bool hasGlyphs = hb_face_get_glyph_count(face) > 0;
    hb_face_destroy(face);
    return hasGlyphs;
}

std::shared_ptr<Font> readFont(AssetFile& file)
{
    const Json description = Json::parseAuthored(file.text(), file.path());
    const Json* const fallback = description.find("fallback");
    const std::string path = "fonts/" + std::as_const(description)["file"].asText();
    Bytes outlines = assetFiles().readBytes(path);
    if (!isFont(outlines))
        throw Error(ErrorKind::InvalidData, path + " is no font file");
    const auto font
        = std::make_shared<Font>(std::move(outlines), AssetRef<Font>(fallback ? fallback->asText() : ""));
    file.need(font->fallback());
    return font;
}

const AssetLoader<Font> Loader({{"fonts/", ".json"}}, readFont);

/// Collects an outline in pixels, y downwards, the pen at 0, 0.
struct OutlineReader {
    GlyphOutline outline;

    // Font units grow upwards and pixels downwards, hence the minus: 32768, 65536 becomes 48, -96.
    static Vec2 toPixels(float x, float y) { return Vec2(x, -y) * (PixelsPerEm / UnitsPerEm); }
    static GlyphOutline& of(void* reader) { return static_cast<OutlineReader*>(reader)->outline; }

    static hb_draw_funcs_t* functions()
    {
        static hb_draw_funcs_t* const functions = [] {
            hb_draw_funcs_t* const made = hb_draw_funcs_create();
            hb_draw_funcs_set_move_to_func(
                made,
                [](auto, void* reader, auto, float x, float y, void*) { of(reader).moveTo(toPixels(x, y)); },
                nullptr, nullptr);
            hb_draw_funcs_set_line_to_func(
                made,
                [](auto, void* reader, auto, float x, float y, void*) { of(reader).lineTo(toPixels(x, y)); },
                nullptr, nullptr);
            hb_draw_funcs_set_quadratic_to_func(
                made,
                [](auto, void* reader, auto, float x1, float y1, float x, float y, void*) {
                    of(reader).curveTo(toPixels(x1, y1), toPixels(x, y));
                },
                nullptr, nullptr);
            hb_draw_funcs_set_cubic_to_func(
                made,
                [](auto, void* reader, auto, float x1, float y1, float x2, float y2, float x, float y,
                    void*) { of(reader).curveTo(toPixels(x1, y1), toPixels(x2, y2), toPixels(x, y)); },
                nullptr, nullptr);
            hb_draw_funcs_set_close_path_func(
                made, [](auto, void* reader, auto, void*) { of(reader).close(); }, nullptr, nullptr);
            hb_draw_funcs_make_immutable(made);
            return made;
        }();
        return functions;
    }
};

} // namespace

void Font::Release::operator()(hb_font_t* font) const
{
    hb_font_destroy(font);
}

Font::Font(Bytes file, AssetRef<Font> fallback)
    : m_file(std::move(file))
    , m_fallback(std::move(fallback))
{
    // This must read from the member, not the parameter, which has been moved from by now.
    hb_face_t* const face = openFace(m_file);
    m_glyphs.resize(hb_face_get_glyph_count(face));
    m_shaping.reset(hb_font_create(face));
    hb_face_destroy(face);
    // At this scale one em is 65536 units, so the divisions below give em.
    hb_font_set_scale(m_shaping.get(), UnitsPerEm, UnitsPerEm);

    // Without an H, capital stays 0 and the height is that of glyph 0.
    hb_codepoint_t capital = 0;
    hb_glyph_extents_t extents{};
    hb_font_get_nominal_glyph(m_shaping.get(), 'H', &capital);
    hb_font_get_glyph_extents(m_shaping.get(), capital, &extents);
    m_capHeight = static_cast<float>(extents.y_bearing) / UnitsPerEm;
    hb_font_extents_t line{};
    hb_font_get_h_extents(m_shaping.get(), &line);
    m_ascender = static_cast<float>(line.ascender) / UnitsPerEm;
    m_descender = static_cast<float>(line.descender) / UnitsPerEm;
}

Font::~Font() = default;

bool Font::has(char32_t character) const
{
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(m_shaping.get(), character, &glyph);
}

Font& Font::fontFor(char32_t character)
{
    for (Font* font = this; font; font = font->m_fallback.get()) {
        if (font->has(character))
            return *font;
    }
    return *this;
}

const Glyph& Font::glyph(uint32_t index)
{
    // Throws for an index beyond the font's glyphs. The vector keeps its size after the
    // constructor and holds pointers, so returned references last as long as the font.
    std::unique_ptr<Glyph>& glyph = m_glyphs.at(index);
    if (glyph)
        return *glyph;
    // Stored before drawing, so a blank glyph keeps this empty entry, without a texture, and isn't
    // drawn again.
    glyph = std::make_unique<Glyph>();
    OutlineReader reader;
#if HB_VERSION_ATLEAST(7, 0, 0)
    hb_font_draw_glyph(m_shaping.get(), index, OutlineReader::functions(), &reader);
#else
    hb_font_get_glyph_shape(m_shaping.get(), index, OutlineReader::functions(), &reader);
#endif
    GlyphOutline& outline = reader.outline;
    // Ends a contour that is still open; after a closed one it changes nothing.
    outline.close();
    if (outline.points.empty())
        return *glyph;

    const GlyphBounds bounds = outline.bounds(Room * PixelsPerEm);
    // Rounded outwards to whole pixels, so the picture holds all of the bounds: from -11.52 to
    // 61.52 across, low is -12 and the width 62 + 12 = 74. Moving the points by low then puts the
    // picture's corner at 0, 0.
    const Vec2 low = glm::floor(bounds.low);
    const Int2 size(glm::ceil(bounds.high) - low);
    for (Vec2& point : outline.points)
        point -= low;

    if (!m_atlas)
        m_atlas = GlyphAtlas::shared();
    const GlyphAtlas::Place place = m_atlas->add(size, drawGlyphField(outline, size, Reach * PixelsPerEm));
    // Back to em with y upwards. low.y is the picture's top, so the box begins one height below
    // it: with low.y -72 and 96 rows, the top is at 0.75, the extent 1 and the box's y -0.25.
    const Vec2 extent = Vec2(size) / PixelsPerEm;
    *glyph = {
        place.texture, {low.x / PixelsPerEm, -low.y / PixelsPerEm - extent.y, extent.x, extent.y}, place.uv};
    return *glyph;
}

} // namespace eng
