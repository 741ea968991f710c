#pragma once

#include "engine/base/Values.h"

#include <optional>

namespace eng {

/// A solid in the world, convex: the line from `centre - half` to `centre + half` (for a sphere just a
/// point), or a box, and around that everything within `radius`.
struct Shape {
    Vec3 centre{0};
    float radius = 0; // a box has none
    Vec3 half{0}; // box: half its size along its own axes
    float reach = 0; // from the centre to the farthest point
    Quat turn{1, 0, 0, 0}; // of a box
    bool isBox = false;

    static Shape sphere(Vec3 centre, float radius);
    static Shape capsule(Vec3 centre, Vec3 half, float radius);
    static Shape box(Vec3 centre, Vec3 half, const Quat& turn);

    bool operator==(const Shape&) const = default;
    Vec3 extents() const; // of the upright box around it
    Vec3 closestPoint(Vec3 point) const; // the point itself when inside
};

/// Touching counts.
bool overlap(const Shape& a, const Shape& b);

struct Contact {
    float distance = 0;
    Vec3 point{0}, normal{0}; // on the solid that was hit, and away from it
};

/// Where a ray enters; none when it starts inside. The direction has length 1.
std::optional<Contact> enter(const Ray& ray, float length, const Shape& target);

/// Where a moving sphere or capsule first touches. At distance 0 the point is of no use: it overlaps at once.
std::optional<Contact> sweep(const Shape& moving, Vec3 direction, float length, const Shape& target);

} // namespace eng
