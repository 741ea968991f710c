#pragma once

#include "engine/base/Maths.h"

#include <array>
#include <bit>
#include <vector>

namespace eng {

/// A grid that tells which solids may be near. The field is cut into strips 2 units wide, once across x and
/// once across z; each strip is a set of solids, a bit for each, and what two strips share lies near the cell
/// where they cross. After 64 strips they start again, so the field has no end: what is far away costs a
/// needless look. Solids are known by number and found in its order.
class Strips {
public:
    /// The strips that a solid touches, a bit for each.
    struct Cover {
        uint64_t x = 0, z = 0;
        bool operator==(const Cover&) const = default;
    };
    static Cover coverOf(Vec3 low, Vec3 high);

    void clear() { m_blocks.clear(); }
    void makeRoom(size_t solids) { m_blocks.resize((solids + BlockSize - 1) / BlockSize); }
    void move(size_t number, Cover from, Cover to);

    /// Calls `visit(number)` for what may touch the box.
    template <class Visit> void within(Vec3 low, Vec3 high, Visit&& visit) const;

private:
    static constexpr int Count = 64;
    static constexpr float Width = 2;

    struct Range {
        int first, last;
    };
    static int stripAt(float place)
    {
        constexpr float End = 1'000'000; // beyond it, all is one strip; not-a-number lies there too
        const float strip = std::max(-End, std::min(End, place / Width));
        const int cut = static_cast<int>(strip);
        return cut - (strip < static_cast<float>(cut));
    }
    static Range rangeOf(float low, float high)
    {
        const int first = stripAt(low);
        return {first, std::clamp(stripAt(high), first, first + Count - 1)};
    }

    /// A bit for each of many solids: the processor joins several words at a time.
    using Solids = std::array<uint64_t, 8>;
    static constexpr size_t BlockSize = 64 * std::tuple_size_v<Solids>;
    struct Block {
        std::array<Solids, Count> x{}, z{};
    };
    static Solids join(const std::array<Solids, Count>& strips, Range range)
    {
        Solids joined{};
        for (int i = range.first; i <= range.last; ++i) {
            const Solids& strip = strips[static_cast<size_t>(i & (Count - 1))];
            for (size_t word = 0; word < joined.size(); ++word)
                joined[word] |= strip[word];
        }
        return joined;
    }

    std::vector<Block> m_blocks;
};

template <class Visit> void Strips::within(Vec3 low, Vec3 high, Visit&& visit) const
{
    const Range x = rangeOf(low.x, high.x), z = rangeOf(low.z, high.z);
    for (size_t block = 0; block < m_blocks.size(); ++block) {
        const Solids alongX = join(m_blocks[block].x, x), alongZ = join(m_blocks[block].z, z);
        for (size_t word = 0; word < alongX.size(); ++word)
            for (uint64_t near = alongX[word] & alongZ[word]; near; near &= near - 1)
                visit(block * BlockSize + word * 64 + static_cast<size_t>(std::countr_zero(near)));
    }
}

} // namespace eng
