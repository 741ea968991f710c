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
    void makeRoom(size_t solids) { m_blocks.resize((solids + 63) / 64); }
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

    /// 64 solids.
    struct Block {
        std::array<uint64_t, Count> x{}, z{};
    };
    static uint64_t join(const std::array<uint64_t, Count>& strips, Range range)
    {
        uint64_t solids = 0;
        for (int i = range.first; i <= range.last; ++i)
            solids |= strips[static_cast<size_t>(i & (Count - 1))];
        return solids;
    }
    template <class Visit> static void visitAll(size_t block, uint64_t solids, Visit&& visit)
    {
        for (; solids; solids &= solids - 1)
            visit(block * 64 + static_cast<size_t>(std::countr_zero(solids)));
    }

    std::vector<Block> m_blocks;
};

template <class Visit> void Strips::within(Vec3 low, Vec3 high, Visit&& visit) const
{
    const Range x = rangeOf(low.x, high.x), z = rangeOf(low.z, high.z);
    for (size_t i = 0; i < m_blocks.size(); ++i)
        visitAll(i, join(m_blocks[i].x, x) & join(m_blocks[i].z, z), visit);
}

} // namespace eng
