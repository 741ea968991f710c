#pragma once

#include "engine/objects/Object.h"

#include <algorithm>
#include <vector>

namespace Corvane {

/// The copies that wait in a pool: the one that waits longest goes first. A ring, so that coming and going
/// allocates nothing.
template <class TYPE> class IdleQueue {
public:
    int Count() const { return m_Count; }

    void Reserve(int count)
    {
        if (count <= static_cast<int>(m_Ring.size()))
            return;
        std::vector<eng::Handle<TYPE>> larger(static_cast<size_t>(count));
        for (int i = 0; i < m_Count; ++i)
            larger[static_cast<size_t>(i)] = At(i);
        m_Ring = std::move(larger);
        m_First = 0;
    }

    void Add(TYPE& copy)
    {
        if (m_Count == static_cast<int>(m_Ring.size()))
            Reserve(std::max(4, 2 * m_Count));
        ++m_Count;
        At(m_Count - 1) = &copy;
    }

    /// None when nobody waits. Skips those that were destroyed, for example with their scene.
    TYPE* Take()
    {
        while (m_Count > 0) {
            TYPE* const copy = std::exchange(At(0), nullptr).get();
            m_First = (m_First + 1) % m_Ring.size();
            --m_Count;
            if (copy)
                return copy;
        }
        return nullptr;
    }

    bool Has(TYPE& copy) const // the places of all others are empty
    {
        return std::ranges::any_of(
            m_Ring, [&copy](const eng::Handle<TYPE>& idle) { return idle.raw() == &copy && idle; });
    }

private:
    eng::Handle<TYPE>& At(int place)
    {
        return m_Ring[(m_First + static_cast<size_t>(place)) % m_Ring.size()];
    }

    std::vector<eng::Handle<TYPE>> m_Ring;
    size_t m_First = 0;
    int m_Count = 0;
};

} // namespace Corvane
