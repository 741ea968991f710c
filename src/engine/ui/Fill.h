#pragma once

#include "engine/base/Values.h"
#include "engine/types/Described.h"

#include <array>
#include <span>

namespace eng {

ENUMERATION(FillKind, Whole,
    Across, // from the left
    Up, // from the bottom
    Round) // clockwise from the top

/// How much of a picture is shown: progress bars, cooldowns.
struct Fill {
    FillKind kind = FillKind::Whole;
    float amount = 1; // 0..1
    bool isReversed = false; // from the right, from the top, anticlockwise
};

/// What a fill leaves of a rectangle: a fan of triangles round the first corner.
class FilledShape {
public:
    /// `drawn` may be larger than `area`, which the amount refers to: shadows lie outside.
    FilledShape(const Rect& area, const Rect& drawn, const Fill& fill);

    std::span<const Vec2> corners() const { return {m_corners.data(), m_count}; }

private:
    void add(Vec2 corner) { m_corners[m_count++] = corner; }
    void addRectangle(const Rect& rectangle);
    void addPart(const Rect& area, const Rect& drawn, const Fill& fill);
    void addRound(Vec2 centre, const Rect& drawn, const Fill& fill);

    std::array<Vec2, 8> m_corners;
    size_t m_count = 0;
};

} // namespace eng
