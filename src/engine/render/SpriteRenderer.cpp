/*
 * Turns a sprite into one coloured quad around its object's origin and adds it to the paint list;
 * without a sprite it adds nothing.
 */
#include "engine/render/SpriteRenderer.h"

namespace eng {

namespace {

constexpr float PixelsPerUnit = 100;

} // namespace

void SpriteRenderer::paint(PaintList& list, const FlatView&) const
{
    if (!m_sprite)
        return;
    // Half the size in world units: 200 pixels give 200 / (2 * 100) = 1, so x runs from -1 to 1.
    const Vec2 half = m_sprite->size / (2 * PixelsPerUnit);
    const Rect& uv = m_sprite->uv;
    const uint32_t paint = packColour(colour());
    const auto corner = [&](float x, float y, float u, float v) {
        return PaintVertex{object().toWorld({x, y, 0}), {u, v}, paint};
    };
    // The lower corners take uv.top(), since v grows downwards while y grows upwards.
    const PaintVertex corners[]
        = {corner(-half.x, -half.y, uv.x, uv.top()), corner(half.x, -half.y, uv.right(), uv.top()),
            corner(half.x, half.y, uv.right(), uv.y), corner(-half.x, half.y, uv.x, uv.y)};
    addPolygon(list, corners, m_sprite->texture);
}

} // namespace eng
