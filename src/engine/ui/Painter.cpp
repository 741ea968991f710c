/*
 * Turns an element's rectangles, sprites, blocks, texts and meshes into vertices of the canvas'
 * paint list. The flat shapes all end in shape(), which applies the brush's matrix, alpha,
 * material and clip; text() hands an adjusted brush to the layout, and mesh() corrects its
 * vertices after they are added. What tells a sprite from a block is the Look stored in each
 * vertex, along with what its uv measures.
 */
#include "engine/ui/Painter.h"

#include "engine/render/Texture.h"

namespace eng {

namespace {

constexpr float SoftEdge = 1; // room around a block for its smoothed outline, in canvas units
// Triangles around corner 0, which suits convex outlines of up to 8 corners; n corners use the
// first (n - 2) * 3 indices, so a rectangle uses 6.
constexpr uint32_t Fan[] = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6, 0, 6, 7};

} // namespace

void Painter::shape(const FilledShape& shape, const Rect& place, Vec2 uvLow, Vec2 uvHigh, const Look& look,
    const std::shared_ptr<const Texture>& texture)
{
    const std::span<const Vec2> corners = shape.corners();
    if (corners.size() < 3)
        return;
    std::array<PaintVertex, 8> vertices;
    const uint32_t colour = packColour(look.colour.withAlpha(look.colour.a * m_brush.alpha));
    // The uv follows from a corner's position in `place`, which must have an area. Corners outside
    // it get uv beyond the two limits, and block() depends on that for its margin.
    const Vec2 step = (uvHigh - uvLow) / place.size();
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vec2 uv = uvLow + (corners[i] - Vec2(place.x, place.y)) * step;
        vertices[i] = {toCanvas(corners[i]), uv, colour, look.kind, look.detail};
    }
    m_list.add({vertices.data(), corners.size()}, {Fan, (corners.size() - 2) * 3}, texture, m_brush.material,
        m_brush.clip);
}

void Painter::rectangle(const Rect& place, Colour colour, const Fill& fill)
{
    if (place.width > 0 && place.height > 0)
        shape(FilledShape(place, place, fill), place, Vec2(0), Vec2(1), {colour}, {});
}

void Painter::sprite(const Rect& place, const Sprite& sprite, Colour colour, const Fill& fill)
{
    this->sprite(place, sprite, Look{colour}, fill);
}

void Painter::silhouette(const Rect& place, const Sprite& sprite, Colour colour, const Fill& fill)
{
    this->sprite(place, sprite, Look{colour, PaintKind::Sprite, Vec4(1, 0, 0, 0)}, fill);
}

void Painter::sprite(const Rect& place, const Sprite& sprite, const Look& look, const Fill& fill)
{
    if (place.width <= 0 || place.height <= 0)
        return;
    const Rect& uv = sprite.uv;
    const Vec2 uvLow(uv.x, uv.top()), uvHigh(uv.right(), uv.y); // rows run down
    if (sprite.borders == Vec4(0) || fill.kind == FillKind::Round)
        return shape(FilledShape(place, place, fill), place, uvLow, uvHigh, look, sprite.texture);

    // Nine slices: the borders keep their size, unless the place is too small for them.
    const Vec2 low(sprite.borders.x, sprite.borders.y), high(sprite.borders.z, sprite.borders.w);
    // Borders of 20 and 20 in a place 30 wide shrink by 0.75 to 15 each, and the middle vanishes.
    // The uv below use the full borders, so these are squeezed and not cut off.
    const Vec2 shrink = glm::min(place.size() / glm::max(low + high, Vec2(0.001f)), Vec2(1));
    const Vec2 placeAt[] = {{place.x, place.y}, Vec2(place.x, place.y) + low * shrink,
        Vec2(place.right(), place.top()) - high * shrink, {place.right(), place.top()}};
    const Vec2 texel = (uvHigh - uvLow) / sprite.size;
    const Vec2 uvAt[] = {uvLow, uvLow + low * texel, uvHigh - high * texel, uvHigh};
    const FilledShape left(place, place, fill); // one rectangle, as the fill isn't round
    if (left.corners().empty())
        return;
    // Corners 0 and 2 lie opposite each other and bound what the fill leaves.
    const Vec2 leftLow = left.corners()[0], leftHigh = left.corners()[2];
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x) {
            const Rect slice{
                placeAt[x].x, placeAt[y].y, placeAt[x + 1].x - placeAt[x].x, placeAt[y + 1].y - placeAt[y].y};
            const Vec2 from = glm::max(Vec2(slice.x, slice.y), leftLow);
            const Vec2 to = glm::min(Vec2(slice.right(), slice.top()), leftHigh);
            if (to.x <= from.x || to.y <= from.y)
                continue;
            const Rect shown{from.x, from.y, to.x - from.x, to.y - from.y};
            // The uv still span the whole slice, so a partial fill crops the picture instead of
            // squeezing it.
            shape(FilledShape(shown, shown, {}), slice, {uvAt[x].x, uvAt[y].y},
                {uvAt[x + 1].x, uvAt[y + 1].y}, look, sprite.texture);
        }
}

Painter::Look Painter::lookOf(const Rect& place, float radius, const BlockStyle& style, Colour tint)
{
    const Vec2 half = place.size() / 2.f;
    const auto index = static_cast<float>(m_list.style(style));
    // A radius of 15 on a block of 40 by 20 becomes 10, half the shorter side. The style's index
    // travels as a float, which PictureMerger reads back.
    return {tint, PaintKind::Block, {half, std::min(radius, std::min(half.x, half.y)), index}};
}

void Painter::block(const Rect& place, float radius, const BlockStyle& style, Colour tint, const Fill& fill)
{
    if (place.width <= 0 || place.height <= 0)
        return;
    const Vec2 half = place.size() / 2.f;
    const float below = SoftEdge + style.shadow;
    // With a shadow of 8 the drawn area reaches 9 below the block and 1 beyond its other sides.
    // The uv are distances from the block's centre, so they run on past `half` there.
    const Rect drawn{
        place.x - SoftEdge, place.y - below, place.width + 2 * SoftEdge, place.height + SoftEdge + below};
    shape(FilledShape(place, drawn, fill), place, -half, half, lookOf(place, radius, style, tint), {});
}

void Painter::blockPart(
    const Rect& place, float radius, const BlockStyle& style, Colour tint, const Rect& part)
{
    const Vec2 half = place.size() / 2.f;
    // Since the uv refer to the whole block, parts drawn separately fit together.
    shape(FilledShape(part, part, {}), place, -half, half, lookOf(place, radius, style, tint), {});
}

void Painter::text(const TextLayout& layout, Vec2 lowerLeft, std::span<const float> characterAlphas)
{
    TextBrush brush = m_brush;
    // Moves only the origin; the matrix keeps its rotation and scale, and the shared brush stays
    // as it is.
    brush.place[3] = m_brush.place * Vec4(lowerLeft, 0, 1);
    brush.characterAlphas = characterAlphas;
    layout.paint(m_list, brush);
}

void Painter::mesh(std::span<const PaintVertex> corners, std::span<const uint32_t> triangles,
    const std::shared_ptr<const Texture>& texture)
{
    m_list.add(corners, triangles, texture, m_brush.material, m_brush.clip);
    // Relies on add() having appended these corners at the end. Alpha is the top byte and is
    // rounded: 255 * 0.5 becomes 128. A brush alpha above 1 could overflow that byte.
    for (PaintVertex& corner : std::span(m_list.vertices).last(corners.size())) {
        corner.position = Vec3(m_brush.place * Vec4(corner.position, 1));
        const float alpha = static_cast<float>(corner.colour >> 24) * m_brush.alpha;
        corner.colour = (corner.colour & 0xFFFFFF) | static_cast<uint32_t>(alpha + 0.5f) << 24;
    }
}

} // namespace eng
