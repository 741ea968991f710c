#pragma once

#include "engine/base/Values.h"

#include <array>
#include <vector>

namespace eng {

/// A simple body about its own centre: what models are put together from.
struct Solid {
    enum class Shape {
        Box,
        Cylinder, // upright
        Cone,
        Sphere, // with 80 facets
        Wedge, // a gable roof, its ridge along z
        Polygon, // `outline`, pushed out along z
    };
    using Triangle = std::array<Vec3, 3>; // clockwise, seen from outside

    Shape shape = Shape::Box;
    Vec3 size{1};
    Vec2 taper{1}; // the top's width and depth as shares of the bottom's; boxes and cylinders
    int sides = 8; // of cylinders and cones; a flat one faces z
    std::vector<Vec2> outline; // in either direction, no crossing edges

    /// The body with `growth` more on every side. Whatever the growth, it has the same triangles in the same
    /// order.
    std::vector<Triangle> triangles(float growth) const;
};

} // namespace eng
