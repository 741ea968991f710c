#pragma once

#include "engine/base/Values.h"

namespace eng {

/// What two rectangles share; empty where they don't meet.
inline Rect overlap(const Rect& a, const Rect& b)
{
    const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0.f, std::min(a.right(), b.right()) - x),
        std::max(0.f, std::min(a.top(), b.top()) - y)};
}

} // namespace eng
