/*
 * Turns placed glyphs into coloured quads in up to four passes: drop, outline, faces and the dots
 * of links. One batcher serves all passes and hands its quads on whenever the texture changes, so
 * what is added later is also handed to the paint list later.
 */
#include "engine/text/TextPainter.h"

#include "engine/render/PaintList.h"
#include "engine/text/Font.h"

#include <hb.h>

namespace eng {

namespace {

constexpr float BoldWidening = 0.02f; // in em, to each side: the fonts are the boldest of their families
constexpr float DotSize = 0.5f, DotDistance = 0.16f, DotDepth = 0.24f; // in em of the letters above
constexpr float WidestInk = Font::Reach * 0.95f; // beyond it the distance fields know nothing

/// Collects the quads of one pass over a text, those of each texture together.
class QuadBatches {
public:
    // Keeps references to the brush and the list, which must outlive it. `m_scale` is the length
    // of one unit of the box on the canvas.
    QuadBatches(const TextBrush& brush, PaintList& list)
        : m_origin(brush.place[3])
        , m_right(brush.place[0])
        , m_up(brush.place[1])
        , m_scale(glm::length(m_right))
        , m_brush(brush)
        , m_list(list)
    {
    }

    void add(const PlacedGlyph& placed, Vec2 shift, float widening, uint32_t colour)
    {
        const Glyph& glyph = placed.font->glyph(placed.index);
        if (!glyph.texture)
            return;
        // A batch has one texture; the quads so far must go out before the new one is noted.
        if (glyph.texture != m_texture) {
            flush();
            m_texture = glyph.texture;
        }
        const Vec2 low = placed.pen + shift + Vec2(glyph.box.x, glyph.box.y) * placed.size;
        const Vec2 high = low + glyph.box.size() * placed.size;
        const Rect& uv = glyph.uv;
        // The second number is one canvas unit as a share of 2 * Reach em, so it halves when
        // letters are drawn twice as large.
        const Vec4 detail(Font::threshold(std::min(widening, WidestInk)),
            1 / (2 * Font::Reach * placed.size * m_scale), 0, 0);
        const auto corner = [&](float x, float y, float u, float v) {
            s_corners.push_back(
                {m_origin + m_right * x + m_up * y, {u, v}, colour, PaintKind::Glyph, detail});
        };
        // Indices count from the start of the batch, since `flush` empties the corners. The two
        // triangles share corners 0 and 2.
        const auto first = static_cast<uint32_t>(s_corners.size());
        corner(low.x, low.y, uv.x, uv.top());
        corner(high.x, low.y, uv.right(), uv.top());
        corner(high.x, high.y, uv.right(), uv.y);
        corner(low.x, high.y, uv.x, uv.y);
        for (const uint32_t index : {0u, 1u, 2u, 0u, 2u, 3u})
            s_triangles.push_back(first + index);
    }

    void flush()
    {
        // The first glyph's change of texture flushes too, when nothing has been collected.
        if (!s_corners.empty())
            m_list.add(s_corners, s_triangles, m_texture, m_brush.material, m_brush.clip);
        s_corners.clear();
        s_triangles.clear();
    }

private:
    // Shared by a thread's batchers, so only one may be at work at a time, and it must be flushed
    // before the next begins.
    static inline thread_local std::vector<PaintVertex> s_corners; // kept, so that painting allocates nothing
    static inline thread_local std::vector<uint32_t> s_triangles;

    Vec3 m_origin, m_right, m_up;
    float m_scale;
    const TextBrush& m_brush;
    PaintList& m_list;
    std::shared_ptr<const Texture> m_texture;
};

/// What lies below a glyph of a link. The dots of a whole line stand on one grid.
void addDots(QuadBatches& batches, const PlacedGlyph& glyph, uint32_t colour)
{
    PlacedGlyph dot = glyph;
    // A font without a full stop gives its links no dots.
    if (!hb_font_get_nominal_glyph(glyph.font->shaping(), '.', &dot.index))
        return;
    dot.size *= DotSize;
    const float step = DotDistance * glyph.size;
    // Dots stand on multiples of the step, not at each glyph's start. At size 50 the step is 8: a
    // glyph from 21 to 41 gets 24, 32 and 40, and the next one goes on at 48.
    for (dot.pen.x = std::ceil(glyph.pen.x / step) * step; dot.pen.x < glyph.pen.x + glyph.advance;
        dot.pen.x += step)
        batches.add(dot, {0, -DotDepth * glyph.size}, 0, colour);
}

} // namespace

void paintText(std::span<const PlacedGlyph> glyphs, const MarkedText& text, const TextStyle& style,
    const TextBrush& brush, PaintList& list)
{
    const std::vector<TextSpan>& spans = text.spans();
    QuadBatches batches(brush, list);
    const auto boldness
        = [&](const PlacedGlyph& glyph) { return spans[glyph.span].isBold ? BoldWidening : 0; };
    const auto fade = [&](uint32_t colour, const PlacedGlyph& glyph) {
        if (glyph.character >= brush.characterAlphas.size())
            return colour;
        // The alpha is the top byte. 255 at 0.5 gives 127.5, which is rounded to 128.
        const float alpha = static_cast<float>(colour >> 24) * brush.characterAlphas[glyph.character];
        return (colour & 0xFFFFFF) | static_cast<uint32_t>(std::clamp(alpha, 0.f, 255.f) + 0.5f) << 24;
    };
    const uint32_t ink = packColour(style.ink.withAlpha(style.ink.a * style.colour.a * brush.alpha));
    // The drop isn't widened by the outline, so a shorter one would not show below it.
    if (style.drop > style.outline) {
        for (const PlacedGlyph& glyph : glyphs)
            batches.add(glyph, {0, -style.drop * glyph.size}, boldness(glyph), fade(ink, glyph));
    }
    if (style.outline > 0) {
        for (const PlacedGlyph& glyph : glyphs)
            batches.add(glyph, {0, 0}, style.outline + boldness(glyph), fade(ink, glyph));
    }
    const auto face = [&](const PlacedGlyph& glyph) {
        const Colour& own = spans[glyph.span].colour.value_or(style.colour);
        // A tag's colour still fades with the text's own alpha. Without a tag `own` is the text's
        // colour, whose alpha must not count twice.
        const float alpha = spans[glyph.span].colour ? own.a * style.colour.a : own.a;
        return fade(packColour(own.withAlpha(alpha * brush.alpha)), glyph);
    };
    for (const PlacedGlyph& glyph : glyphs)
        batches.add(glyph, {0, 0}, boldness(glyph), face(glyph));
    // The subtraction is unsigned: for a link of 3 characters from 5 on, 5 to 7 pass, while 4
    // wraps round to a huge number and fails.
    for (const TextLink& link : text.links())
        for (const PlacedGlyph& glyph : glyphs)
            if (glyph.character - link.firstCharacter < link.characterCount)
                addDots(batches, glyph, face(glyph));
    batches.flush();
}

} // namespace eng
