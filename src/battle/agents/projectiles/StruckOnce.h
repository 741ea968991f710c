#pragma once

#include <bitset>

namespace Corvane {

/// Whom a strike has hit already: who has several colliders is hit once.
class StruckOnce {
public:
    bool Add(int spawnIndex) // false: it is there already
    {
        const bool isNew = !Has(spawnIndex);
        m_Struck.set(PlaceOf(spawnIndex));
        return isNew;
    }
    bool Has(int spawnIndex) const { return m_Struck[PlaceOf(spawnIndex)]; }
    void Clear() { m_Struck.reset(); }

private:
    static constexpr size_t Count = 1 << 15; // no run has more enemies
    static size_t PlaceOf(int spawnIndex) { return static_cast<size_t>(spawnIndex) % Count; }

    std::bitset<Count> m_Struck;
};

} // namespace Corvane
