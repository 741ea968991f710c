/*
 * Converts floats, vectors, colours and rotations to a Vec4 and back, so that the same blending
 * code serves them all; unused places are 0.
 */
#pragma once

#include "engine/base/Values.h"

#include <type_traits>

namespace eng {

// Every value that tweens move travels as up to four numbers.

inline Vec4 packTween(float value)
{
    return {value, 0, 0, 0};
}
inline Vec4 packTween(Vec2 value)
{
    return {value, 0, 0};
}
inline Vec4 packTween(Vec3 value)
{
    return {value, 0};
}
inline Vec4 packTween(const Vec4& value)
{
    return value;
}
inline Vec4 packTween(Colour value)
{
    return {value.r, value.g, value.b, value.a};
}
inline Vec4 packTween(const Quat& value)
{
    return {value.x, value.y, value.z, value.w};
}

// Must mirror packTween(). Rotations are packed as x, y, z, w, but their constructor takes w
// first.
template <class Value> Value unpackTween(const Vec4& packed)
{
    if constexpr (std::is_floating_point_v<Value>)
        return packed.x;
    else if constexpr (std::is_same_v<Value, Colour>)
        return {packed.x, packed.y, packed.z, packed.w};
    else if constexpr (std::is_same_v<Value, Quat>)
        return Quat(packed.w, packed.x, packed.y, packed.z);
    else
        return Value(packed);
}

} // namespace eng
