#include "engine/collision/Shape.h"

namespace eng {

namespace {

constexpr float Touching = 0.00001f;

/// The nearest points of a line and another solid's core (its line or box, without the radius).
struct Gap {
    Vec3 point; // on the core
    Vec3 way; // from there to the line; zero when they cross
};

float clampToLine(float share)
{
    return std::clamp(share, -1.f, 1.f);
}

Gap gapToLine(const Shape& a, const Shape& b)
{
    const Vec3 apart = a.centre - b.centre;
    const float aa = glm::dot(a.half, a.half), bb = glm::dot(b.half, b.half);
    float onA = 0, onB = 0; // -1 to 1, from end to end
    if (aa == 0) {
        if (bb > 0)
            onB = clampToLine(glm::dot(b.half, apart) / bb);
    } else if (bb == 0) {
        onA = clampToLine(-glm::dot(a.half, apart) / aa);
    } else {
        const float ab = glm::dot(a.half, b.half);
        const float toA = glm::dot(a.half, apart), toB = glm::dot(b.half, apart);
        const float slant = aa * bb - ab * ab; // 0 for parallel lines: any start will do
        if (slant > 0)
            onA = clampToLine((ab * toB - toA * bb) / slant);
        onB = clampToLine((ab * onA + toB) / bb);
        onA = clampToLine((ab * onB - toA) / aa);
    }
    const Vec3 point = b.half * onB;
    return {b.centre + point, apart + a.half * onA - point};
}

/// The squared distance to a box is a convex function of the place on the line, and between the places where
/// the line crosses the planes of the box's sides its slope is straight. So close in on the stretch where the
/// slope changes its sign, then cut it there.
Gap gapToBox(const Shape& line, const Shape& box)
{
    const Quat back = glm::conjugate(box.turn);
    const Vec3 centre = back * (line.centre - box.centre);
    float place = 0;
    if (line.half != Vec3(0)) {
        const Vec3 half = back * line.half;
        const auto slope = [&](float at) {
            const Vec3 point = centre + half * at;
            return glm::dot(point - glm::clamp(point, -box.half, box.half), half);
        };
        float low = -1, high = 1;
        float slopeLow = slope(low), slopeHigh = slope(high);
        for (int axis = 0; axis < 3; ++axis)
            for (const float side : {-box.half[axis], box.half[axis]}) {
                const float at = (side - centre[axis]) / half[axis];
                if (!(at > low && at < high)) // also when the line runs along the side
                    continue;
                const float slopeAt = slope(at);
                (slopeAt < 0 ? low : high) = at;
                (slopeAt < 0 ? slopeLow : slopeHigh) = slopeAt;
            }
        if (slopeLow >= 0)
            place = low;
        else if (slopeHigh <= 0)
            place = high;
        else
            place = low + (high - low) * slopeLow / (slopeLow - slopeHigh);
    }
    const Vec3 onLine = line.centre + line.half * place;
    const Vec3 inBox = back * (onLine - box.centre);
    const Vec3 nearest = glm::clamp(inBox, -box.half, box.half);
    return {box.centre + box.turn * nearest, box.turn * (inBox - nearest)};
}

Gap gap(const Shape& line, const Shape& other)
{
    return other.isBox ? gapToBox(line, other) : gapToLine(line, other);
}

bool overlapBoxes(const Shape& a, const Shape& b)
{
    const Quat back = glm::conjugate(a.turn);
    const glm::mat3 axes = glm::mat3_cast(back * b.turn); // those of b, seen from a
    const Vec3 apart = back * (b.centre - a.centre);
    const float slack = Touching * (a.reach + b.reach); // parallel edges span no axis, only rounding errors
    const auto separates = [&](Vec3 axis) {
        const float sizes = glm::dot(glm::abs(axis), a.half) + glm::dot(glm::abs(axis * axes), b.half);
        return std::abs(glm::dot(apart, axis)) > sizes + slack;
    };
    for (int i = 0; i < 3; ++i) {
        Vec3 own(0);
        own[i] = 1;
        if (separates(own) || separates(axes[i]))
            return false;
        for (int k = 0; k < 3; ++k)
            if (separates(glm::cross(own, axes[k])))
                return false;
    }
    return true;
}

/// How far a point goes until it touches a capsule, and the place on the capsule's line that it touches
/// nearest, -1 to 1. Below 0: it touched before.
struct Touch {
    float way, onLine;
};

/// None when it never comes within `radius` of the line.
std::optional<Touch> wayToLine(Vec3 start, Vec3 direction, const Shape& line, float radius)
{
    // Measured from where it passes the middle: far away, rounding errors would count.
    const float toMiddle = glm::dot(line.centre - start, direction);
    const Vec3 apart = start + direction * toMiddle - line.centre;
    const auto toEnd = [&](float onLine) -> std::optional<Touch> {
        const Vec3 from = apart - line.half * onLine;
        const float along = glm::dot(from, direction);
        const float inside = along * along - glm::dot(from, from) + radius * radius;
        if (inside < 0)
            return {};
        return Touch{toMiddle - along - std::sqrt(inside), onLine};
    };
    const float lineLine = glm::dot(line.half, line.half);
    if (lineLine == 0)
        return toEnd(0);
    const float lineWay = glm::dot(line.half, direction), lineApart = glm::dot(line.half, apart);
    const float a = lineLine - lineWay * lineWay;
    if (a <= lineLine * Touching) // along the line: the nearer end comes first
        return toEnd(lineWay > 0 ? -1 : 1);
    const float b = lineLine * glm::dot(apart, direction) - lineApart * lineWay;
    const float c = lineLine * (glm::dot(apart, apart) - radius * radius) - lineApart * lineApart;
    const float inside = b * b - a * c;
    if (inside < 0)
        return {};
    const float way = (-b - std::sqrt(inside)) / a;
    const float place = lineApart + way * lineWay; // on the line, from -lineLine to lineLine
    if (place < -lineLine)
        return toEnd(-1);
    return place > lineLine ? toEnd(1) : Touch{toMiddle + way, place / lineLine};
}

/// A moving point or sphere and a sphere or capsule that stands.
std::optional<Contact> sweepRound(Vec3 start, float radius, Vec3 direction, float length, const Shape& target)
{
    const float radii = radius + target.radius;
    const std::optional<Touch> touch = wayToLine(start, direction, target, radii);
    if (!touch || touch->way > length)
        return {};
    if (touch->way <= 0) { // it overlaps at once, or has passed
        const Vec3 way = gapToLine(Shape::sphere(start, 0), target).way;
        if (glm::dot(way, way) > radii * radii)
            return {};
        return Contact{0, start, -direction};
    }
    const Vec3 nearest = target.centre + target.half * touch->onLine;
    const Vec3 way = start + direction * touch->way - nearest;
    const Vec3 normal = way / glm::length(way);
    return Contact{touch->way, nearest + normal * target.radius, normal};
}

std::optional<Contact> enterBox(const Ray& ray, float length, const Shape& box)
{
    const Quat back = glm::conjugate(box.turn);
    const Vec3 start = back * (ray.origin - box.centre), direction = back * ray.direction;
    float in = -1, out = length;
    int side = 0;
    for (int axis = 0; axis < 3; ++axis) {
        if (direction[axis] == 0) {
            if (std::abs(start[axis]) > box.half[axis])
                return {};
            continue;
        }
        const float middle = -start[axis] / direction[axis];
        const float half = std::abs(box.half[axis] / direction[axis]);
        if (middle - half > in) {
            in = middle - half;
            side = axis;
        }
        out = std::min(out, middle + half);
    }
    if (!(in >= 0 && in <= out))
        return {};
    Vec3 normal(0);
    normal[side] = direction[side] > 0 ? -1.f : 1.f;
    return Contact{in, ray.at(in), box.turn * normal};
}

} // namespace

Shape Shape::sphere(Vec3 centre, float radius)
{
    Shape shape;
    shape.centre = centre;
    shape.radius = shape.reach = radius;
    return shape;
}

Shape Shape::capsule(Vec3 centre, Vec3 half, float radius)
{
    Shape shape = sphere(centre, radius);
    shape.half = half;
    shape.reach = radius + glm::length(half);
    return shape;
}

Shape Shape::box(Vec3 centre, Vec3 half, const Quat& turn)
{
    Shape shape;
    shape.centre = centre;
    shape.half = half;
    shape.reach = glm::length(half);
    shape.turn = turn;
    shape.isBox = true;
    return shape;
}

Vec3 Shape::extents() const
{
    if (!isBox)
        return glm::abs(half) + radius;
    const glm::mat3 axes = glm::mat3_cast(turn);
    return glm::abs(axes[0]) * half.x + glm::abs(axes[1]) * half.y + glm::abs(axes[2]) * half.z;
}

Vec3 Shape::closestPoint(Vec3 point) const
{
    const Gap to = gap(sphere(point, 0), *this);
    const float distance = glm::length(to.way);
    return distance <= radius ? point : to.point + to.way * (radius / distance);
}

bool overlap(const Shape& a, const Shape& b)
{
    if (a.isBox && b.isBox)
        return overlapBoxes(a, b);
    const Vec3 way = a.isBox ? gap(b, a).way : gap(a, b).way;
    const float radii = a.radius + b.radius;
    return glm::dot(way, way) <= radii * radii;
}

std::optional<Contact> enter(const Ray& ray, float length, const Shape& target)
{
    if (target.isBox)
        return enterBox(ray, length, target);
    const auto contact = sweepRound(ray.origin, 0, ray.direction, length, target);
    return contact && contact->distance > 0 ? contact : std::nullopt;
}

std::optional<Contact> sweep(const Shape& moving, Vec3 direction, float length, const Shape& target)
{
    if (moving.half == Vec3(0) && !target.isBox)
        return sweepRound(moving.centre, moving.radius, direction, length, target);
    // The distance of two convex solids is a convex function of the way moved. Newton's steps come from
    // outside, never pass the first touch, and end when the distance no longer shrinks.
    constexpr int MostSteps = 32; // only for a way that just grazes
    const float radii = moving.radius + target.radius;
    Shape now = moving;
    float moved = 0;
    for (int step = 0;; ++step) {
        const Gap to = gap(now, target);
        const float distance = glm::length(to.way);
        if (step == 0 && distance <= radii)
            return Contact{0, moving.centre, -direction};
        const Vec3 normal = distance > 0 ? to.way / distance : -direction;
        if (distance - radii <= Touching || step == MostSteps)
            return Contact{moved, to.point + normal * target.radius, normal};
        const float approach = -glm::dot(normal, direction);
        if (!(approach > 0))
            return {};
        moved += (distance - radii) / approach;
        if (!(moved <= length))
            return {};
        now.centre = moving.centre + direction * moved;
    }
}

} // namespace eng
