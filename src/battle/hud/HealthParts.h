#pragma once

#include <cstdint>

namespace Corvane {

/// Much health as a stack of equal bars, of which two can be seen.
struct HealthParts {
    int Count = 0; // with the one that is being emptied
    float Front = 0, Back = 0; // 0..1; the last bar is the one behind
};

inline HealthParts SplitHealth(int64_t health, int64_t most, int count)
{
    if (health >= most)
        return {count, 1, 1};
    const double part = static_cast<double>(most) / count;
    const int whole = static_cast<int>(static_cast<double>(health) / part);
    const auto rest = static_cast<float>(static_cast<double>(health) / part - whole);
    return whole > 0 ? HealthParts{whole + 1, rest, 1} : HealthParts{1, 0, rest};
}

} // namespace Corvane
