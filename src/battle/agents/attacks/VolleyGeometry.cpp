/*
 * Works out flight directions and start points for volleys in free functions that keep no state of
 * their own; only the fan draws from the shared random generator. Those that make several results
 * append to the caller's vector and never clear it.
 */
#include "battle/agents/attacks/VolleyGeometry.h"

#include "engine/data/Random.h"

namespace Corvane::VolleyGeometry {

using eng::Vec2;
using eng::Vec3;

namespace {

constexpr float RoomLeft = 1.5f, RoomRight = 3; // of the start line that stays free

Vec3 DirectionOf(const StartLine& line)
{
    return eng::normalise(line.Right - line.Left);
}

} // namespace

// Flight time is estimated once, from the distance to where the target is now: 20 units at speed
// 10 add 2 seconds of its movement.
Vec3 PredictedTargetHitPosition(Vec3 from, Vec3 target, Vec3 targetVelocity, float projectileSpeed)
{
    return projectileSpeed > 0 ? target + targetVelocity * (glm::distance(from, target) / projectileSpeed)
                               : target;
}

void AddDirections(const Fan& fan, std::vector<Vec3>& directions)
{
    int others = fan.Count;
    if (!fan.SkipCenter) {
        directions.push_back(fan.Aim);
        --others;
    }
    const Vec2 aim = eng::normalise(Vec2(fan.Aim.x, fan.Aim.z));
    // A quarter turn of FarTarget on the ground, so the sign of the dot product tells on which
    // side of it the aim lies.
    const Vec2 side = eng::normalise(Vec2(-fan.FarTarget.z, fan.FarTarget.x));
    const bool startsRight = glm::dot(aim, side) > 0;
    for (int i = 0; i < others; ++i) {
        const float step = eng::sharedRandom().range(fan.AngleSpan.x, fan.AngleSpan.y);
        const bool isRight = startsRight != (i % 2 == 1);
        // Shots widen by pairs: with each step drawn as 10, four of them turn by 10, 10, 20 and 20
        // degrees to alternating sides.
        const float angle = (isRight ? step : -step) * static_cast<float>(i / 2 + 1);
        directions.push_back(eng::fromAngles({0, angle, 0}) * fan.Aim);
    }
}

void AddStartLineRow(const StartLine& line, int count, float height, std::vector<Vec3>& positions)
{
    const Vec3 along = DirectionOf(line);
    const float part = glm::distance(line.Left, line.Right) / static_cast<float>(count);
    for (int i = 0; i < count; ++i) {
        const Vec3 point = line.Left + along * (part * (static_cast<float>(i) + 0.5f));
        positions.emplace_back(point.x, height, point.z);
    }
}

void AddDirectionRow(Vec3 start, Vec3 end, int count, Vec2 row, float height, std::vector<Vec3>& positions)
{
    const Vec3 along = eng::normalise(end - start);
    // Over 22 units, with four elements and a row of (2, 2), the step is 5 and the points lie 3,
    // 8, 13 and 18 from the start.
    const float step = (glm::distance(start, end) - row.y) / static_cast<float>(count);
    for (int i = 0; i < count; ++i) {
        const Vec3 point = start + along * (row.x * 0.5f + row.y + step * static_cast<float>(i));
        positions.emplace_back(point.x, height, point.z);
    }
}

Vec3 StartLinePoint(const StartLine& line, Vec3 target, float height)
{
    const float length = glm::distance(line.Left, line.Right);
    // Using x as the place along the line needs a line that runs along x. At length 20 a place of
    // 19 becomes 17; below 4.5 the bounds cross, and the left one is tested first.
    float place = target.x - line.Left.x;
    if (place < RoomLeft)
        place = RoomLeft;
    else if (place > length - RoomRight)
        place = length - RoomRight;
    const Vec3 point = line.Left + DirectionOf(line) * place;
    return {point.x, height, point.z};
}

} // namespace Corvane::VolleyGeometry
