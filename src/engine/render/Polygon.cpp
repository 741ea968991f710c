/*
 * Measures the outlines of flat polygons, cuts them into triangles and widens them. Cutting and
 * widening expect counter-clockwise points, which the sign of the area tells. The last point joins
 * the first, so it isn't repeated.
 */
#include "engine/render/Polygon.h"

#include "engine/base/Error.h"

#include <numeric>

namespace eng {

namespace {

// Twice the triangle's signed area, positive when c lies left of the way from a to b: (0,0),
// (1,0), (0,1) give 1.
float turn(Vec2 a, Vec2 b, Vec2 c)
{
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

bool isWithin(Vec2 p, Vec2 a, Vec2 b, Vec2 c)
{
    return turn(a, b, p) >= 0 && turn(b, c, p) >= 0 && turn(c, a, p) >= 0;
}

} // namespace

float signedArea(std::span<const Vec2> outline)
{
    float area = 0;
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
        area += a.x * b.y - b.x * a.y;
    }
    return area / 2;
}

std::vector<std::array<size_t, 3>> triangulate(std::span<const Vec2> outline)
{
    std::vector<size_t> left(outline.size());
    std::iota(left.begin(), left.end(), 0);
    // A corner can be cut off if it doesn't bend inwards and no other point still left lies in or
    // on its triangle.
    const auto isEar = [&](size_t a, size_t b, size_t c) {
        if (turn(outline[a], outline[b], outline[c]) < 0)
            return false;
        return std::none_of(left.begin(), left.end(), [&](size_t other) {
            return other != a && other != b && other != c
                && isWithin(outline[other], outline[a], outline[b], outline[c]);
        });
    };
    std::vector<std::array<size_t, 3>> triangles;
    while (left.size() >= 3) {
        size_t ear = 0;
        const size_t count = left.size();
        while (ear < count && !isEar(left[(ear + count - 1) % count], left[ear], left[(ear + 1) % count]))
            ++ear;
        if (ear == count)
            throw Error(ErrorKind::InvalidData, "the edges of a polygon cross");
        triangles.push_back({left[(ear + count - 1) % count], left[ear], left[(ear + 1) % count]});
        left.erase(left.begin() + static_cast<ptrdiff_t>(ear));
    }
    return triangles;
}

// The two spans must not share memory: the next point still reads this one's old place.
void grow(std::span<const Vec2> outline, float growth, std::span<Vec2> grown)
{
    const size_t count = outline.size();
    for (size_t i = 0; i < count; ++i) {
        const Vec2 before = normalise(outline[i] - outline[(i + count - 1) % count]);
        const Vec2 after = normalise(outline[(i + 1) % count] - outline[i]);
        const Vec2 away(before.y, -before.x);
        const Vec2 middle = normalise(away + Vec2(after.y, -after.x));
        // At a square's corner the dot product is 0.71, so the point moves 1.41 times the growth
        // and both edges move by exactly the growth. The 0.3 keeps the divisor away from zero.
        grown[i] = outline[i] + middle * (growth * std::min(2.f, 1 / std::max(0.3f, glm::dot(middle, away))));
    }
}

} // namespace eng
