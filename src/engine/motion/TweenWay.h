#pragma once

#include "engine/base/Maths.h"

#include <memory>
#include <vector>

namespace eng {

/// How a tween gets from its start to its end, where that isn't the straight line.
class TweenWay {
public:
    virtual ~TweenWay() = default;
    virtual void begin(const Vec4& from, double seconds)
    {
        static_cast<void>(from);
        static_cast<void>(seconds);
    }
    /// `share` of the way, eased; 0 and 1 are asked for too.
    virtual Vec4 at(const Vec4& from, const Vec4& to, float share) const = 0;
};

/// Between two rotations, the short way round.
std::shared_ptr<TweenWay> shortTurn();

/// Out by `strength` and back, swinging `vibrations` times a second, though at least once. Elasticity is the
/// share of the strength that it swings to the other side.
std::shared_ptr<TweenWay> punch(Vec3 strength, float vibrations, float elasticity);

struct ShakeStyle {
    float vibrations = 10; // a second
    float randomness = 90; // degrees by which each swing may leave the line of the one before
    bool fades = true;
};
std::shared_ptr<TweenWay> shake(Vec3 strength, const ShakeStyle& style);

/// A smooth curve from the start through all points, at even speed.
std::shared_ptr<TweenWay> pathThrough(std::vector<Vec3> points);

} // namespace eng
