#pragma once

#include "engine/base/Maths.h"

namespace Corvane {

/// Where a unit stands on the field.
struct SpawnPointData {
    eng::Vec3 Position{0};
    eng::Quat Rotation{1, 0, 0, 0};
    eng::Vec2 TargetingAngle{-95, 95}; // degrees that it covers, about its forward
};

} // namespace Corvane
