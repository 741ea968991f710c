#pragma once

#include "engine/base/Values.h"

#include <array>
#include <span>
#include <vector>

namespace eng {

/// Positive when the points run counter-clockwise.
float signedArea(std::span<const Vec2> outline);

/// Cuts a simple polygon that runs counter-clockwise into triangles that do the same; answers indices of its
/// points. Throws for edges that cross.
std::vector<std::array<size_t, 3>> triangulate(std::span<const Vec2> outline);

} // namespace eng
