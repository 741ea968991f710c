/*
 * Builds the triangles of simple bodies, widened by a growth. Boxes, cylinders, cones and wedges
 * are hulls between two rings of corners, whose triangles are turned outwards afterwards; spheres
 * and pushed-out polygons are made in the right direction from the start. Growth moves the corners
 * but doesn't change how they are joined, so a plain body and a grown one match triangle by
 * triangle.
 */
#include "engine/render/Solid.h"

#include "engine/render/Polygon.h"

namespace eng {

namespace {

using Ring = std::vector<Vec3>;
using Triangles = std::vector<Solid::Triangle>;

Ring rectangle(float halfWidth, float halfDepth, float y)
{
    return {{-halfWidth, y, -halfDepth}, {halfWidth, y, -halfDepth}, {halfWidth, y, halfDepth},
        {-halfWidth, y, halfDepth}};
}

Ring circle(int sides, float halfWidth, float halfDepth, float y)
{
    Ring ring;
    for (int i = 0; i < sides; ++i) {
        // The half step turns a flat side to z: with 4 sides the corners lie at 45, 135, 225 and
        // 315 degrees.
        const float angle = (static_cast<float>(i) + 0.5f) * 2 * Pi / static_cast<float>(sides);
        ring.emplace_back(std::sin(angle) * halfWidth, y, std::cos(angle) * halfDepth);
    }
    return ring;
}

/// The convex body between two rings.
Triangles hull(const Ring& bottom, const Ring& top)
{
    Triangles triangles;
    // Both rings need the same number of corners, as they are joined by index. Four corners give 8
    // triangles around and 2 on each cap, 12 for a box.
    const size_t count = bottom.size();
    for (size_t i = 0; i < count; ++i) {
        const size_t next = (i + 1) % count;
        triangles.push_back({bottom[i], bottom[next], top[next]});
        triangles.push_back({bottom[i], top[next], top[i]});
    }
    for (const Ring& cap : {bottom, top})
        for (size_t i = 1; i + 1 < count; ++i)
            triangles.push_back({cap[0], cap[i], cap[i + 1]});
    return triangles;
}

/// An icosahedron, each face split into four and pushed out to the unit sphere.
Triangles makeUnitSphere()
{
    const float t = (1 + std::sqrt(5.f)) / 2;
    const Vec3 corners[] = {{-1, t, 0}, {1, t, 0}, {-1, -t, 0}, {1, -t, 0}, {0, -1, t}, {0, 1, t},
        {0, -1, -t}, {0, 1, -t}, {t, 0, -1}, {t, 0, 1}, {-t, 0, -1}, {-t, 0, 1}};
    // Spheres don't pass through turnOutwards, so the order of the corners within a face decides
    // which side shows.
    constexpr int Faces[][3] = {{0, 11, 5}, {0, 5, 1}, {0, 1, 7}, {0, 7, 10}, {0, 10, 11}, {1, 5, 9},
        {5, 11, 4}, {11, 10, 2}, {10, 7, 6}, {7, 1, 8}, {3, 9, 4}, {3, 4, 2}, {3, 2, 6}, {3, 6, 8}, {3, 8, 9},
        {4, 9, 5}, {2, 4, 11}, {6, 2, 10}, {8, 6, 7}, {9, 8, 1}};
    Triangles triangles;
    for (const auto& face : Faces) {
        const Vec3 a = normalise(corners[face[0]]), b = normalise(corners[face[1]]),
                   c = normalise(corners[face[2]]);
        const Vec3 ab = normalise(a + b), bc = normalise(b + c), ca = normalise(c + a);
        for (const Solid::Triangle& part : {Solid::Triangle{a, ab, ca}, Solid::Triangle{ab, b, bc},
                 Solid::Triangle{ca, bc, c}, Solid::Triangle{ab, bc, ca}})
            triangles.push_back(part);
    }
    return triangles;
}

Triangles sphere(Vec3 halfSize)
{
    static const Triangles unit = makeUnitSphere();
    Triangles triangles = unit;
    for (Solid::Triangle& triangle : triangles)
        for (Vec3& corner : triangle)
            corner *= halfSize;
    return triangles;
}

Triangles pushOut(std::vector<Vec2> outline, float halfDepth, float growth)
{
    // Both triangulate and grow expect counter-clockwise points. The outline is a copy, so the
    // caller's stays as it is.
    if (signedArea(outline) < 0)
        std::reverse(outline.begin(), outline.end());
    std::vector<Vec2> edge(outline.size());
    grow(outline, growth, edge);
    Triangles triangles;
    // Cuts the outline as given, not the grown one, so the triangles are the same for any growth.
    for (const auto& [a, b, c] : triangulate(outline)) {
        triangles.push_back({Vec3(edge[a], halfDepth), Vec3(edge[b], halfDepth), Vec3(edge[c], halfDepth)});
        // The back faces the other way, hence b and c change places.
        triangles.push_back(
            {Vec3(edge[a], -halfDepth), Vec3(edge[c], -halfDepth), Vec3(edge[b], -halfDepth)});
    }
    for (size_t i = 0; i < edge.size(); ++i) {
        const Vec2 a = edge[i], b = edge[(i + 1) % edge.size()];
        triangles.push_back({Vec3(a, halfDepth), Vec3(a, -halfDepth), Vec3(b, -halfDepth)});
        triangles.push_back({Vec3(a, halfDepth), Vec3(b, -halfDepth), Vec3(b, halfDepth)});
    }
    return triangles;
}

/// Turns the triangles of a convex body outwards.
Triangles turnOutwards(Triangles triangles)
{
    // The middle of a convex body lies behind its faces, so a normal that points towards it marks
    // a triangle to be turned.
    Vec3 centre(0);
    for (const Solid::Triangle& triangle : triangles)
        centre += (triangle[0] + triangle[1] + triangle[2]) / (3.f * static_cast<float>(triangles.size()));
    for (Solid::Triangle& triangle : triangles) {
        auto& [a, b, c] = triangle;
        if (glm::dot(glm::cross(b - a, c - a), (a + b + c) / 3.f - centre) < 0)
            std::swap(b, c);
    }
    return triangles;
}

} // namespace

std::vector<Solid::Triangle> Solid::triangles(float growth) const
{
    const Vec3 half = size / 2.f + growth;
    // With a width of 2, a taper of 0.5 and a growth of 0.1 the bottom reaches 1.1 from the middle
    // and the top 0.6.
    const Vec2 top = taper * Vec2(size.x, size.z) / 2.f + growth;
    switch (shape) {
    case Shape::Box:
        return turnOutwards(hull(rectangle(half.x, half.z, -half.y), rectangle(top.x, top.y, half.y)));
    case Shape::Cylinder:
        return turnOutwards(
            hull(circle(sides, half.x, half.z, -half.y), circle(sides, top.x, top.y, half.y)));
    case Shape::Cone: { // the outline's tip is blunt and stands a little higher, or it would look thin there
        // At size 2 and growth 0.1 the base gets a radius of 1.13 and the tip 0.081, at a height
        // of 1.12. The 0.001 keeps the tip from collapsing into a point without growth.
        const float tip = 0.001f + growth * 0.8f, more = growth * 0.3f;
        return turnOutwards(hull(circle(sides, half.x + more, half.z + more, -half.y),
            circle(sides, tip, tip, half.y + growth * 0.2f)));
    }
    case Shape::Sphere:
        return sphere(half);
    case Shape::Wedge: {
        // The base moves down by the growth, the eaves out by 1.6 times and the ridge up by 1.4
        // times as much.
        const float wide = half.x + growth * 0.6f, high = half.y + growth * 0.4f;
        const auto gable
            = [&](float z) { return Ring{{-wide, -half.y, z}, {wide, -half.y, z}, {0, high, z}}; };
        return turnOutwards(hull(gable(-half.z), gable(half.z)));
    }
    case Shape::Polygon:
        return pushOut(outline, half.z, growth);
    }
    return {};
}

} // namespace eng
