#pragma once

#include "engine/collision/Balls.h"
#include "engine/collision/Shape.h"
#include "engine/collision/Strips.h"
#include "engine/types/Single.h"

#include <span>

namespace eng {

class Collider;

struct Hit {
    Collider* collider = nullptr; // stands at least until the end of the frame
    Vec3 point{0}, normal{0}; // on the collider, and away from it
    float distance = 0;
};

/// Answers what is where on the field. All queries see the colliders as they were at the last `sync`, so that
/// everyone in a frame judges the same field; only switching on and off counts at once.
///
/// Answers go into the caller's buffer, one entry for each collider, and their number is returned: if the
/// buffer is full, there may be more. Hits come nearest first, and the nearest are kept; overlaps come in the
/// order of the colliders' ids. Nothing is allocated.
class Colliders : public Single<Colliders> {
public:
    void sync();

    /// Doesn't hit what it starts in.
    int ray(const Ray& ray, float length, LayerMask layers, std::span<Hit> hits);
    bool blocked(Vec3 from, Vec3 to, LayerMask layers);

    /// What overlaps at the start is hit at distance 0, without a usable point. No direction or length: only
    /// that.
    int sweepSphere(
        Vec3 centre, float radius, Vec3 direction, float length, LayerMask layers, std::span<Hit> hits);
    /// From `a` to `b`, the centres of its round ends.
    int sweepCapsule(
        Vec3 a, Vec3 b, float radius, Vec3 direction, float length, LayerMask layers, std::span<Hit> hits);

    int overlapSphere(Vec3 centre, float radius, LayerMask layers, std::span<Collider*> found) const;
    int overlapCapsule(Vec3 a, Vec3 b, float radius, LayerMask layers, std::span<Collider*> found) const;
    int overlapBox(const Box& box, LayerMask layers, std::span<Collider*> found,
        const Quat& turn = Quat(1, 0, 0, 0)) const;
    /// What that collider overlaps; itself too, unless it is switched off.
    int overlap(const Collider& volume, LayerMask layers, std::span<Collider*> found) const;

private:
    friend class Collider;
    struct Entry {
        Shape shape;
        Collider* collider = nullptr; // none: it has left
        uint64_t id = 0;
        Strips::Cover cover; // none while switched off
        size_t ball = 0; // its place among them, while switched on
    };

    void join(Collider& collider);
    void leave(Collider& collider);
    void switchOn(Collider& collider);
    void switchOff(Collider& collider);
    const Shape& shapeOf(const Collider& collider) const;
    void place(size_t number);
    void renumber();

    template <class Test>
    int cast(const Shape& moving, Vec3 direction, float length, LayerMask layers, std::span<Hit> hits,
        Test&& test);
    int sweep(const Shape& moving, Vec3 direction, float length, LayerMask layers, std::span<Hit> hits);
    int overlap(const Shape& shape, LayerMask layers, std::span<Collider*> found) const;

    std::vector<Entry> m_entries; // in the order of ids
    Balls m_balls; // round their shapes
    size_t m_gone = 0; // how many of them have left
    Strips m_strips;
};

} // namespace eng
