#pragma once

#include <algorithm>

namespace Corvane {

/// How far a drawn finger reaches over the edge of what it shows: players want to read that.
inline float FingertipDepth(float height)
{
    constexpr float Deepest = 60; // into a large one
    return std::min(0.22f * height, Deepest);
}

} // namespace Corvane
