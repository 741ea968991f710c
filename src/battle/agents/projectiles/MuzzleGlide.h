#pragma once

#include "engine/base/Maths.h"

namespace Corvane {

/// Shots fly low over the field, where they hit, but leave a muzzle high on the wall. What one sees of them
/// glides down from there in a straight line, or falls in a bow.
struct MuzzleGlide {
    static constexpr float Free = 25; // units of flight, for shots without a target

    eng::Vec3 Start{0}; // from the shot's first place to the muzzle
    float Length = 0; // units of flight until it is seen where it is
    float Bend = 0; // of what is thrown: how fast its way bends down

    eng::Vec3 At(float flown) const
    {
        if (flown >= Length)
            return eng::Vec3(0);
        return Start * (1 - flown / Length) + eng::Vec3(0, Bend * flown * (Length - flown), 0);
    }
    /// Where it seems to fly, for each unit of its true way.
    eng::Vec3 Slope(float flown) const
    {
        if (flown >= Length)
            return eng::Vec3(0);
        return Start / -Length + eng::Vec3(0, Bend * (Length - 2 * flown), 0);
    }
};

} // namespace Corvane
