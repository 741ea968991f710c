/*
 * Rounding, comparing and turning, for the left-handed axes that the header lays down.
 * fromAngles() and toAngles() are counterparts and must keep the same order of turns and the same
 * signs.
 */
#include "engine/base/Maths.h"

namespace eng {

namespace {

constexpr float ShortestLength = 0.00001f;

template <class Vector> Vector normaliseAny(Vector v)
{
    const float length = std::sqrt(glm::dot(v, v));
    return length > ShortestLength ? v / length : Vector(0); // also false for not-a-number
}

float wrapDegrees(float degrees)
{
    const float wrapped = std::fmod(degrees, 360.f);
    // fmod keeps the sign: -90 stays -90 and becomes 270 here.
    return wrapped < 0 ? wrapped + 360 : wrapped;
}

} // namespace

int64_t nearest(double value)
{
    return cut<int64_t>(std::nearbyint(value));
}

int32_t nearestInt(double value)
{
    return cut<int32_t>(std::nearbyint(value));
}

bool nearly(float a, float b)
{
    const float size = std::max(std::abs(a), std::abs(b));
    // The tolerance grows with the numbers: 0.001 at 1000. Near zero only a few of the smallest
    // steps count, so 0 and 0.0000001 differ.
    return std::abs(a - b) < std::max(0.000001f * size, 8 * std::numeric_limits<float>::denorm_min());
}

Vec2 normalise(Vec2 v)
{
    return normaliseAny(v);
}

Vec3 normalise(Vec3 v)
{
    return normaliseAny(v);
}

Quat fromAngles(Vec3 degrees)
{
    const Quat pitch = glm::angleAxis(toRadians(degrees.x), Vec3(1, 0, 0));
    const Quat yaw = glm::angleAxis(toRadians(degrees.y), Vec3(0, 1, 0));
    const Quat roll = glm::angleAxis(toRadians(degrees.z), Vec3(0, 0, 1));
    return yaw * pitch * roll;
}

Vec3 toAngles(const Quat& rotation)
{
    const Vec3 ahead = rotation * Vec3(0, 0, 1);
    // Pitch turns +z to y = -sin(pitch). Rounding can push that slightly past 1, where asin gives
    // not-a-number.
    const float pitch = std::asin(std::clamp(-ahead.y, -1.f, 1.f));
    // Looking straight up or down, yaw and roll turn about one axis: all of it counts as yaw.
    if (std::abs(ahead.y) > 0.99999f) {
        const Vec3 right = rotation * Vec3(1, 0, 0);
        return {wrapDegrees(toDegrees(pitch)), wrapDegrees(toDegrees(std::atan2(-right.z, right.x))), 0};
    }
    const float yaw = std::atan2(ahead.x, ahead.z);
    // With yaw and pitch undone, only the roll is left in the right-hand axis: (cos, sin, 0).
    const Quat unrolled = glm::angleAxis(yaw, Vec3(0, 1, 0)) * glm::angleAxis(pitch, Vec3(1, 0, 0));
    const Vec3 right = glm::conjugate(unrolled) * (rotation * Vec3(1, 0, 0));
    return {wrapDegrees(toDegrees(pitch)), wrapDegrees(toDegrees(yaw)),
        wrapDegrees(toDegrees(std::atan2(right.y, right.x)))};
}

Quat look(Vec3 forward, Vec3 up)
{
    const Vec3 z = normalise(forward);
    if (z == Vec3(0))
        return Quat(1, 0, 0, 0);
    Vec3 x = normalise(glm::cross(up, z));
    // `up` is zero or lies along the direction. Looking straight up, -z replaces it, looking down
    // +z, so that x stays +x as with yaw 0.
    if (x == Vec3(0))
        x = normalise(glm::cross(std::abs(z.y) > 0.9f ? Vec3(0, 0, z.y > 0 ? -1 : 1) : Vec3(0, 1, 0), z));
    return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

float mixAngles(float a, float b, float share)
{
    // From 350 to 10 is wrapped to 20, so half of it gives 360: the result itself isn't wrapped.
    // From 10 to 350 is 340, thus -20.
    const float way = wrapDegrees(b - a);
    return a + (way > 180 ? way - 360 : way) * share;
}

} // namespace eng
