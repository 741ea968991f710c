#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

// Left-handed, y up; heroes face +z. Angles in degrees: x = pitch (positive looks down), y = yaw
// (turns +z to +x), z = roll (counter-clockwise on screen).
namespace eng {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Int2 = glm::ivec2;
using Int3 = glm::ivec3;
using Int4 = glm::ivec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

inline constexpr float Pi = 3.14159265358979f;
constexpr float toRadians(float degrees)
{
    return degrees * (Pi / 180);
}
constexpr float toDegrees(float radians)
{
    return radians * (180 / Pi);
}

/// Halves go to the even neighbour; what doesn't fit saturates, not-a-number is 0.
int64_t nearest(double value);
int32_t nearestInt(double value);

/// Cuts towards zero; saturates where a plain cast would be undefined.
template <class Integer> constexpr Integer cut(double value)
{
    constexpr double low = static_cast<double>(std::numeric_limits<Integer>::min());
    constexpr double high = static_cast<double>(std::numeric_limits<Integer>::max());
    if (value != value)
        return 0;
    if (value <= low)
        return std::numeric_limits<Integer>::min();
    if (value >= high)
        return std::numeric_limits<Integer>::max();
    return static_cast<Integer>(value);
}

bool nearly(float a, float b);

/// Zero when the length is 0.00001 or less, or not a number.
Vec2 normalise(Vec2 v);
Vec3 normalise(Vec3 v);

Quat fromAngles(Vec3 degrees); // roll, then pitch, then yaw, about the fixed axes
Vec3 toAngles(const Quat& rotation); // 0..360 each

/// Turns +z to `forward` and keeps `up` as far as possible. Identity for a zero direction.
Quat look(Vec3 forward, Vec3 up = {0, 1, 0});

inline Vec3 forward(const Quat& rotation)
{
    return rotation * Vec3(0, 0, 1);
}

template <class Value> constexpr Value mix(Value a, Value b, float share)
{
    return a + (b - a) * share;
}

/// In degrees, the short way round.
float mixAngles(float a, float b, float share);

} // namespace eng
