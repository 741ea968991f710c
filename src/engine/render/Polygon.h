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

/// Writes the polygon with each edge moved outwards; sharp corners move twice as far at most.
void grow(std::span<const Vec2> outline, float growth, std::span<Vec2> grown);

} // namespace eng
