#pragma once

#include "engine/data/Random.h"

#include <vector>

namespace eng {

/// Picks things, each with the chance of its weight in the sum of all.
template <class T> class Weighted {
public:
    Weighted() { build(); }

    void add(T item, double weight) // 0 or less: not a candidate
    {
        if (weight > 0)
            m_items.push_back({std::move(item), weight});
    }
    bool remove(const T& item) // the first one that is equal
    {
        for (auto i = m_items.begin(); i != m_items.end(); ++i) {
            if (i->item == item) {
                m_items.erase(i);
                return true;
            }
        }
        return false;
    }
    void clear() { m_items.clear(); }
    size_t count() const { return m_items.size(); }

    /// Starts its sequence of picks anew.
    void build(uint32_t seed) { m_random.seed(seed); }
    void build() { build(static_cast<uint32_t>(sharedRandom().bits())); }

    const T* pick() // none when empty; holds until the next change
    {
        double sum = 0;
        for (const Entry& entry : m_items)
            sum += entry.weight;
        double rest = m_random.share() * sum;
        for (const Entry& entry : m_items) {
            rest -= entry.weight;
            if (rest < 0)
                return &entry.item;
        }
        return m_items.empty() ? nullptr : &m_items.back().item; // rounding left a crumb
    }

private:
    struct Entry {
        T item;
        double weight;
    };
    std::vector<Entry> m_items;
    Generator m_random;
};

} // namespace eng
