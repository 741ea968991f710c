#pragma once

#include "engine/base/Maths.h"

namespace Corvane {

/// Shots fly low over the field, where they hit, but leave a muzzle high on the wall. What one sees of them
/// glides down from there in a straight line.
struct MuzzleGlide {
    static constexpr float Free = 25; // units of flight, for shots without a target

    eng::Vec3 Start{0}; // from the shot's first place to the muzzle
    float Length = 0; // units of flight until it is seen where it is

    eng::Vec3 At(float flown) const { return flown < Length ? Start * (1 - flown / Length) : eng::Vec3(0); }
    /// Where it seems to fly, for each unit of its true way.
    eng::Vec3 Slope(float flown) const { return flown < Length ? Start / -Length : eng::Vec3(0); }
};

} // namespace Corvane
