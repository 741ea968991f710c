#pragma once

#include "engine/base/Maths.h"

#include <vector>

/// Where the shots of a volley start and fly to. Angles turn about the vertical axis.
namespace Corvane::VolleyGeometry {

/// The line in front of the wall, from its left end to its right one.
struct StartLine {
    eng::Vec3 Left, Right;
};

/// Where a shot meets a target that goes on as it does now. A shot without speed aims at where it is.
eng::Vec3 PredictedTargetHitPosition(
    eng::Vec3 from, eng::Vec3 target, eng::Vec3 targetVelocity, float projectileSpeed);

/// Around the aim, by turns to its left and right and each second one a step wider. The first of them lies
/// towards the far end of the field.
struct Fan {
    eng::Vec3 Aim, FarTarget;
    int Count;
    eng::Vec2 AngleSpan; // degrees; each step is drawn from it
    bool SkipCenter;
};
void AddDirections(const Fan& fan, std::vector<eng::Vec3>& directions);

/// In the middles of equal parts of the line.
void AddStartLineRow(const StartLine& line, int count, float height, std::vector<eng::Vec3>& positions);
/// From the shooter on towards `end`. `row`: the size of an element, and how far away the first one lies.
void AddDirectionRow(eng::Vec3 start, eng::Vec3 end, int count, eng::Vec2 row, float height,
    std::vector<eng::Vec3>& positions);
/// On the line, beside the target, but not too near to its ends.
eng::Vec3 StartLinePoint(const StartLine& line, eng::Vec3 target, float height);

} // namespace Corvane::VolleyGeometry
