#pragma once

#include "engine/base/Maths.h"

#include <cstdint>
#include <vector>

namespace eng {

struct GlyphBounds {
    Vec2 low, high;
};

/// The closed contours of a glyph as straight pieces, in pixels of its future picture, y downwards.
struct GlyphOutline {
    std::vector<Vec2> points;
    std::vector<uint32_t> ends; // of each contour: one past its last point

    void moveTo(Vec2 point);
    void lineTo(Vec2 point);
    void curveTo(Vec2 control, Vec2 end);
    void curveTo(Vec2 control1, Vec2 control2, Vec2 end);
    void close();

    /// What the glyph takes up with an ink outline of that width.
    GlyphBounds bounds(float width) const;
};

/// Each pixel tells how far its centre lies inside the glyph: 0.5 on the edge, 0 and 1 `reach` pixels away.
/// Corners stay corners at every distance, so that outlines get them too.
std::vector<uint8_t> drawGlyphField(const GlyphOutline& outline, Int2 size, float reach);

} // namespace eng
