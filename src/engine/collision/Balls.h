#pragma once

#include "engine/base/Maths.h"

#include <array>
#include <bit>
#include <cstdint>
#include <span>
#include <vector>

namespace eng {

/// The balls round all solids that are switched on, in lists that the processor reads several at a time: to
/// ask all of them costs less than to find out whom a long way passes. A ball lies at some place in the
/// lists; its solid is known by number.
class Balls {
public:
    void makeRoom(size_t solids)
    {
        const size_t padded = (solids + Block - 1) / Block * Block;
        m_x.resize(padded, Nowhere);
        m_y.resize(padded);
        m_z.resize(padded);
        m_reach.resize(padded);
        m_numbers.resize(padded);
    }
    size_t add(size_t number) // answers its place
    {
        m_numbers[m_count] = number;
        return m_count++;
    }
    void set(size_t place, Vec3 centre, float reach)
    {
        m_x[place] = centre.x;
        m_y[place] = centre.y;
        m_z[place] = centre.z;
        m_reach[place] = reach;
    }
    /// The last ball moves there; answers its number.
    size_t remove(size_t place)
    {
        const size_t last = --m_count;
        set(place, {m_x[last], m_y[last], m_z[last]}, m_reach[last]);
        m_x[last] = Nowhere;
        return m_numbers[place] = m_numbers[last];
    }
    std::span<const size_t> numbers() const { return {m_numbers.data(), m_count}; }

    /// Calls `visit(number)` for what comes within `reach` of a way, in any order.
    template <class Visit>
    void along(Vec3 start, Vec3 direction, float length, float reach, Visit&& visit) const
    {
        for (size_t first = 0; first < m_count; first += Block) {
            std::array<float, Block> apart; // up to 0: near enough
            for (size_t i = 0; i < Block; ++i) {
                const float x = m_x[first + i] - start.x, y = m_y[first + i] - start.y,
                            z = m_z[first + i] - start.z;
                const float along = x * direction.x + y * direction.y + z * direction.z;
                const float passing = std::min(std::max(along, 0.f), length);
                const float dx = x - passing * direction.x, dy = y - passing * direction.y,
                            dz = z - passing * direction.z;
                const float both = reach + m_reach[first + i];
                apart[i] = dx * dx + dy * dy + dz * dz - both * both;
            }
            uint32_t near = 0; // a bit for each: the processor sets several at a time
            for (size_t i = 0; i < Block; ++i)
                near |= apart[i] <= 0 ? uint32_t(1) << i : 0;
            for (; near; near &= near - 1)
                visit(m_numbers[first + static_cast<size_t>(std::countr_zero(near))]);
        }
    }

private:
    static constexpr size_t Block = 32;
    static constexpr float Nowhere = 1e18f;
    std::vector<float> m_x, m_y, m_z, m_reach;
    std::vector<size_t> m_numbers;
    size_t m_count = 0;
};

} // namespace eng
