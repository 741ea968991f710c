#pragma once

#include "engine/base/Maths.h"

namespace Corvane {

/// Shots fly low over the field, where they hit, but leave a muzzle high on the wall. What one sees of them
/// glides down from there in a straight line, or falls in a bow; that of enemies climbs to what the wall
/// doesn't hide.
struct MuzzleGlide {
    static constexpr float Free = 25; // units of flight, for shots without a target

    eng::Vec3 Start{0}; // from the shot's first place to the muzzle
    float Length = 0; // units of flight until it is seen at its end
    float Bend = 0; // of what is thrown: how fast its way bends down
    eng::Vec3 End{0}; // from the shot to where it is seen from then on

    eng::Vec3 At(float flown) const
    {
        if (flown >= Length)
            return End;
        return eng::mix(Start, End, flown / Length) + eng::Vec3(0, Bend * flown * (Length - flown), 0);
    }
    /// Where it seems to fly, for each unit of its true way.
    eng::Vec3 Slope(float flown) const
    {
        if (flown >= Length)
            return eng::Vec3(0);
        return (End - Start) / Length + eng::Vec3(0, Bend * (Length - 2 * flown), 0);
    }
};

} // namespace Corvane
