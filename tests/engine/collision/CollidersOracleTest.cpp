/*
 * Compares the overlap and cast queries of Colliders with slow reckonings on SlowShape. Field
 * makes both from one seed: twelve colliders, and for each its shape in world space. The tests put
 * the same question to both sides, and checkOverlap and checkCast judge the answers. They demand a
 * hit or a miss just where the bounds from distanceOf leave no doubt, and accept either answer in
 * the narrow band between. A failure names its seed, with which the same field can be built again.
 */
#include "engine/collision/Collider.h"
#include "engine/collision/Colliders.h"
#include "engine/objects/Scene.h"

#include <gtest/gtest.h>

#include <random>

// Random fields, asked through the queries and along a slow second road: everything is known only by the
// nearest point that it has to another, and distances come from going back and forth between two shapes.
namespace {

using namespace eng;
using Point = glm::dvec3;

/// A box with edges of any direction (a line or a point if some are zero), rounded by a radius.
struct SlowShape {
    Point centre;
    std::array<Point, 3> edges{}; // from the centre to the middle of each side
    double radius = 0;

    // Finds the nearest point of the core, one edge at a time, and goes from there towards `to` by
    // at most the radius. That is right only while the edges are perpendicular to each other. With
    // an edge of length 2, a radius of 0.5 and a point 3 along the edge, the share 6 / 4 is
    // clamped to 1, and the answer lies at 2.5. A point inside is its own answer.
    Point nearest(Point to) const
    {
        Point core = centre;
        for (const Point edge : edges)
            if (const double size = glm::dot(edge, edge); size > 0)
                core += edge * std::clamp(glm::dot(to - centre, edge) / size, -1.0, 1.0);
        const double distance = glm::distance(core, to);
        return distance <= radius ? to : core + (to - core) * (radius / distance);
    }

    double farthest(Point way) const // along it, from the origin; its length is 1
    {
        double reach = glm::dot(centre, way) + radius;
        // The absolute value picks whichever end of the edge lies farther along the way.
        for (const Point edge : edges)
            reach += std::abs(glm::dot(edge, way));
        return reach;
    }

    SlowShape movedBy(Point way) const { return {centre + way, edges, radius}; }
    /// Every point of the answer lies at least `depth` inside.
    SlowShape shrunkBy(double depth) const
    {
        // A rounded shape loses depth from its radius, a box from each edge: 0.5 less 0.004 is
        // 0.496. Radius or edges must be longer than the depth. The smallest that addCollider
        // makes is 0.1 * 0.5 * 0.2 = 0.01, which is enough for Doubt.
        SlowShape inner = *this;
        if (radius > 0)
            inner.radius -= depth;
        else
            for (Point& edge : inner.edges)
                edge *= 1 - depth / glm::length(edge);
        return inner;
    }
};

constexpr double Doubt = 0.004; // nearer decisions than this are left open
constexpr double RoundingError = 0.0001;
constexpr uint32_t Fields = 300;

struct Distance {
    double least, most; // what is certain after some steps
};

// Goes back and forth between the nearest points of both shapes. `most` is the distance of two
// real points, so the shapes can't be farther apart. `least` is the gap between two planes across
// the line that joins them, so they can't be nearer. For spheres of radius 1 at 0 and 5 the points
// are 1 and 4, and both bounds are 3.
Distance distanceOf(const SlowShape& a, const SlowShape& b)
{
    Distance distance{0, 0};
    Point onB = b.nearest(a.centre);
    // If the steps run out both bounds still hold, only with a wider gap between them.
    for (int i = 0; i < 200; ++i) {
        const Point onA = a.nearest(onB);
        onB = b.nearest(onA);
        distance.most = glm::distance(onA, onB);
        // The shapes as good as touch. Leaving here keeps `least` as it is and avoids a division
        // by zero below.
        if (distance.most < Doubt / 8)
            break;
        const Point way = (onB - onA) / distance.most;
        distance.least = std::max(distance.least, -b.farthest(-way) - a.farthest(way));
        if (distance.most - distance.least < RoundingError)
            break;
    }
    return distance;
}

/// Where it may touch first; no step is longer than the distance left.
std::optional<double> wayTo(SlowShape moving, Point direction, double length, const SlowShape& target)
{
    // Moves on by the least distance, so it can't jump over a contact, and stops within 0.001 of
    // one. Each step is at least that long, so the loop ends. With a direction of zero the shape
    // stays where it is, and only a contact at the start is found.
    for (double moved = 0; moved <= length;) {
        const double distance = distanceOf(moving, target).least;
        if (distance < Doubt / 4)
            return moved;
        moved += distance;
        moving.centre += direction * distance;
    }
    return {};
}

struct Field {
    explicit Field(uint32_t seed)
        : random(seed)
    {
        for (int i = 0; i < 12; ++i)
            addCollider();
        colliders.sync();
        // Their SlowShape stays behind on purpose. No sync follows, so the queries and
        // closestPoint must still answer for the old place.
        for (const Known& known : all)
            if (chance(0.3))
                known.collider->object().setPosition(place()); // seen only at the next sync
    }

    float number(float low, float high)
    {
        // The generator gives 32 bits, and dividing by 2^32 turns them into a share: half of them
        // makes 1.5 of number(0, 3), which as a kind is 1, the capsule.
        return low + (high - low) * static_cast<float>(random() / 4294967296.0);
    }
    bool chance(double share) { return number(0, 1) < share; }
    Vec3 place() { return {number(-5, 5), number(-1, 2), number(-5, 9)}; }
    Vec3 size(float most) { return {number(0.2f, most), number(0.2f, most), number(0.2f, most)}; }
    Vec3 angles() { return chance(0.3) ? Vec3(0) : Vec3(number(0, 360), number(0, 360), number(0, 360)); }
    Vec3 direction()
    {
        // Half of the directions are level, and one in twenty is zero, so that queries without a
        // direction are tried too.
        const Vec3 any(number(-1, 1), chance(0.5) ? 0 : number(-1, 1), number(-1, 1));
        return chance(0.05) ? Vec3(0) : normalise(any);
    }

    void addCollider()
    {
        Object& parent = create("parent");
        parent.setPosition(place());
        parent.setAngles(angles());
        // The same on all axes. Uneven scales above a turned child would skew it, and the edges of
        // a SlowShape must stay perpendicular.
        parent.setLocalScale(Vec3(number(0.5f, 2)));
        Object& object = create("object", &parent);
        object.setLocalPosition(size(1));
        object.setLocalAngles(angles());
        object.setLocalScale(chance(0.5) ? Vec3(1) : size(2) * Vec3(chance(0.2) ? -1.f : 1.f, 1, 1));
        const Vec3 scale = object.scale(), centre = chance(0.5) ? Vec3(0) : size(1);

        SlowShape slow{object.toWorld(centre)};
        // Measures the edge in world space as the difference of two points, so that turns, scales
        // and mirroring of object and parent are all in it.
        const auto edge = [&](int axis, float length) {
            Vec3 local(0);
            local[axis] = length;
            slow.edges[static_cast<size_t>(axis)] = Point(object.toWorld(centre + local)) - slow.centre;
        };
        Collider* collider = nullptr;
        const int kind = static_cast<int>(number(0, 3));
        if (kind == 0) {
            auto& sphere = object.add<SphereCollider>();
            sphere.radius = number(0.1f, 1);
            // A sphere stays round under uneven scales and grows with the largest: radius 0.5 at
            // scales 1, 2, 1 becomes 1.
            slow.radius = sphere.radius * std::max({scale.x, scale.y, scale.z});
            collider = &sphere;
        } else if (kind == 1) {
            auto& capsule = object.add<CapsuleCollider>();
            capsule.radius = number(0.1f, 0.6f);
            capsule.height = number(0.1f, 3);
            slow.radius = capsule.radius * std::max(scale.x, scale.z);
            // The height includes both round ends, so the straight half is half the height less
            // the radius, which is brought back to local size first. At scale 1, height 3 and
            // radius 0.5 leave 1. A height below two radii leaves 0, and the capsule is a sphere.
            edge(1, std::max(0.f, capsule.height / 2 - static_cast<float>(slow.radius) / scale.y));
            collider = &capsule;
        } else {
            auto& box = object.add<BoxCollider>();
            box.size = size(3);
            for (int axis = 0; axis < 3; ++axis)
                edge(axis, box.size[axis] / 2);
            collider = &box;
        }
        collider->centre = centre;
        object.setLayer(static_cast<int>(number(0, 4)));
        all.push_back({collider, slow});
    }

    template <class Find> void checkOverlap(const SlowShape& asked, Find&& find)
    {
        // Either all layers or those of bits 0 and 2.
        const LayerMask layers{chance(0.5) ? ~0u : 5u};
        // More places than the field has colliders, so that this answer isn't cut short.
        std::array<Collider*, 16> found{};
        const size_t count = static_cast<size_t>(find(layers, std::span(found)));
        size_t next = 0;
        for (const Known& known : all) {
            // Walks through both lists at once, as the answer must have the order in which the
            // colliders were added. One out of order or named twice stops `next`, and the count
            // after the loop shows it.
            const bool isFound = next < count && found[next] == known.collider;
            next += isFound;
            // Wrong layer or certainly apart: it must be missing. If even the shape shrunk by
            // Doubt comes nearer than Doubt, the full one is certainly met and must be there.
            // Between the two, both answers pass.
            if (!layers.contains(known.collider->object().layer())
                || distanceOf(asked, known.shape).least > RoundingError)
                EXPECT_FALSE(isFound);
            else if (distanceOf(asked, known.shape.shrunkBy(Doubt)).most < Doubt)
                EXPECT_TRUE(isFound);
        }
        EXPECT_EQ(next, count) << "out of order, or twice";
        std::array<Collider*, 2> first{};
        // With room for two, the same first two must come back, and the number returned is what
        // was written.
        EXPECT_EQ(find(layers, std::span(first)), std::min<int>(2, static_cast<int>(count)));
        EXPECT_TRUE(std::equal(first.begin(), first.end(), found.begin()));
    }

    template <class Find> void checkCast(const SlowShape& moving, Vec3 direction, float length, Find&& find)
    {
        std::array<Hit, 16> hits{};
        const auto end = hits.begin() + find(std::span(hits));
        // Sorted by distance, and by id where distances are equal, so that the order is settled.
        EXPECT_TRUE(std::is_sorted(hits.begin(), end, [](const Hit& a, const Hit& b) {
            return std::pair(a.distance, a.collider->id()) < std::pair(b.distance, b.collider->id());
        }));
        const bool isRay = moving.radius == 0;
        for (const Known& known : all) {
            const auto hit
                = std::find_if(hits.begin(), end, [&](const Hit& h) { return h.collider == known.collider; });
            const SlowShape inner = known.shape.shrunkBy(Doubt);
            // `early` is a distance before which no hit is possible. `late` is where the mover
            // reaches the shrunk shape and so must have hit the full one.
            const std::optional<double> early = wayTo(moving, direction, length, known.shape);
            const std::optional<double> late = wayTo(moving, direction, length, inner);
            // wayTo stops on a lower bound, which alone doesn't prove a contact. The upper bound
            // at that place does.
            const bool isCertain
                = late && distanceOf(moving.movedBy(Point(direction) * *late), inner).most < Doubt;
            const bool startsInside = isCertain && *late == 0;
            if (hit == end) {
                // A miss is right if the contact is uncertain, or if a ray starts inside or at the
                // surface.
                EXPECT_TRUE(!isCertain || (isRay && *early == 0)) << "missed at " << *late;
                continue;
            }
            // A hit needs a possible contact, and a ray must not report what it starts well inside
            // of. A sweep may, with distance 0.
            ASSERT_TRUE(early && !(isRay && startsInside)) << "hit at " << hit->distance;
            EXPECT_GE(hit->distance, *early - RoundingError);
            if (isCertain)
                EXPECT_LE(hit->distance, *late + RoundingError);
            // The point and normal are checked only for hits after some way.
            if (hit->distance == 0)
                continue;
            EXPECT_LT(glm::distance(known.shape.nearest(hit->point), Point(hit->point)), Doubt);
            // Moved up to the hit, the mover has to contain the point as well, so it lies where
            // the two shapes meet.
            const SlowShape touching = moving.movedBy(Point(direction) * double(hit->distance));
            EXPECT_LT(glm::distance(touching.nearest(hit->point), Point(hit->point)), Doubt);
            EXPECT_NEAR(glm::length(hit->normal), 1, 0.001f);
            // The normal points against the movement, or at most across it.
            EXPECT_LE(glm::dot(hit->normal, direction), 0.001f);
        }
        // Too little room must leave the nearest two, not just any two.
        std::array<Hit, 2> nearest{};
        const int few = find(std::span(nearest));
        EXPECT_EQ(few, std::min<int>(2, static_cast<int>(end - hits.begin())));
        for (size_t i = 0; i < static_cast<size_t>(few); ++i)
            EXPECT_EQ(nearest[i].collider, hits[i].collider);
    }

    struct Known {
        Collider* collider;
        SlowShape shape;
    };
    std::mt19937 random;
    Colliders colliders;
    Scenes scenes;
    std::vector<Known> all;
};

TEST(CollidersOracle, OverlapsAgree)
{
    for (uint32_t seed = 0; seed < Fields; ++seed) {
        SCOPED_TRACE(seed);
        Field field(seed);
        // `half` is zero when the direction is, and the capsule below then has both ends at one
        // point, as a sphere has.
        const Vec3 at = field.place(), half = field.direction() * field.number(0, 3), size = field.size(4);
        const Vec3 angles = field.angles();
        const float radius = field.number(0, 3);
        for (const auto& [collider, shape] : field.all)
            EXPECT_LT(glm::distance(Point(collider->closestPoint(at)), shape.nearest(at)), RoundingError);
        field.checkOverlap({at, {}, radius}, [&](LayerMask layers, std::span<Collider*> found) {
            return field.colliders.overlapSphere(at, radius, layers, found);
        });
        field.checkOverlap({at, {half}, radius}, [&](LayerMask layers, std::span<Collider*> found) {
            return field.colliders.overlapCapsule(at - half, at + half, radius, layers, found);
        });
        const Quat turn = fromAngles(angles);
        // Here `size` goes from the centre to the sides, for the SlowShape as for overlapBox,
        // whereas BoxCollider::size is measured from side to side.
        const SlowShape box{
            at, {turn * Vec3(size.x, 0, 0), turn * Vec3(0, size.y, 0), turn * Vec3(0, 0, size.z)}};
        field.checkOverlap(box, [&](LayerMask layers, std::span<Collider*> found) {
            return field.colliders.overlapBox({at, size}, layers, found, turn);
        });
    }
}

TEST(CollidersOracle, CastsAgree)
{
    for (uint32_t seed = 0; seed < Fields; ++seed) {
        SCOPED_TRACE(seed);
        Field field(seed);
        const Vec3 at = field.place(), half = field.direction() * field.number(0, 2), way = field.direction();
        const float radius = field.number(0.05f, 1), length = field.number(0, 20);
        field.checkCast({at, {}, 0}, way, length, [&](std::span<Hit> hits) {
            // The ray's direction is three times as long as a unit, but distances must still come
            // out in units of the world.
            return field.colliders.ray({at, way * 3.f}, length, LayerMask::all(), hits);
        });
        field.checkCast({at, {}, radius}, way, length, [&](std::span<Hit> hits) {
            return field.colliders.sweepSphere(at, radius, way, length, LayerMask::all(), hits);
        });
        field.checkCast({at, {half}, radius}, way, length, [&](std::span<Hit> hits) {
            return field.colliders.sweepCapsule(
                at - half, at + half, radius, way, length, LayerMask::all(), hits);
        });
    }
}

} // namespace
