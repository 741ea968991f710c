/*
 * Works out which strips a box touches and keeps a solid's bit in each of them. Moving flips bits
 * only where the covers differ, so `from` must be the solid's present cover.
 */
#include "engine/collision/Strips.h"

namespace eng {

Strips::Cover Strips::coverOf(Vec3 low, Vec3 high)
{
    const auto bits = [](Range range) {
        const int count = range.last - range.first + 1;
        // Strips 63 and 64 give two bits rotated by 63, so bits 63 and 0.
        return std::rotl(~uint64_t(0) >> (Count - count), range.first & (Count - 1));
    };
    return {bits(rangeOf(low.x, high.x)), bits(rangeOf(low.z, high.z))};
}

void Strips::move(size_t number, Cover from, Cover to)
{
    Block& block = m_blocks[number / BlockSize];
    const size_t word = number % BlockSize / 64;
    const uint64_t solid = uint64_t(1) << number % 64;
    for (uint64_t changed = from.x ^ to.x; changed; changed &= changed - 1)
        block.x[static_cast<size_t>(std::countr_zero(changed))][word] ^= solid;
    for (uint64_t changed = from.z ^ to.z; changed; changed &= changed - 1)
        block.z[static_cast<size_t>(std::countr_zero(changed))][word] ^= solid;
}

} // namespace eng
