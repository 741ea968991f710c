/*
 * Keeps the entries in a vector, in the order in which their keys were first added, and a hash map
 * from each key to its index in that vector. Lookup goes through the hash map and then into the
 * vector; iteration, `at` and comparison use the vector alone. A change must leave each stored
 * index equal to its entry's position.
 */
#pragma once

#include <cstddef>
#include <unordered_map>
#include <utility>
#include <vector>

namespace eng {

/// A dictionary that keeps the order in which its keys came. Removing takes time with its size.
template <class K, class V> class OrderedMap {
public:
    using key_type = K;
    using mapped_type = V;
    using value_type = std::pair<K, V>;

    size_t size() const { return m_entries.size(); }
    bool empty() const { return m_entries.empty(); }
    // Entries in order; never change a key through them.
    auto begin() { return m_entries.begin(); }
    auto end() { return m_entries.end(); }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }
    const value_type& at(size_t index) const { return m_entries.at(index); }

    bool contains(const K& key) const { return m_places.contains(key); }
    V* find(const K& key) // none when it is missing; holds until the next change
    {
        const auto place = m_places.find(key);
        return place == m_places.end() ? nullptr : &m_entries[place->second].second;
    }
    const V* find(const K& key) const { return const_cast<OrderedMap*>(this)->find(key); }
    V& operator[](const K& key)
    {
        // A new key gets the present size as its index, which is where its entry is then appended.
        const auto [place, isNew] = m_places.try_emplace(key, m_entries.size());
        if (isNew)
            m_entries.emplace_back(std::piecewise_construct, std::forward_as_tuple(key), std::tuple<>());
        return m_entries[place->second].second;
    }
    bool erase(const K& key)
    {
        const auto place = m_places.find(key);
        if (place == m_places.end())
            return false;
        const size_t index = place->second;
        m_places.erase(place);
        m_entries.erase(m_entries.begin() + static_cast<ptrdiff_t>(index));
        // The entries behind the gap have moved forward: when index 1 of four goes, 2 and 3 become
        // 1 and 2.
        for (size_t i = index; i < m_entries.size(); ++i)
            m_places[m_entries[i].first] = i;
        return true;
    }
    void clear()
    {
        m_places.clear();
        m_entries.clear();
    }
    // Order counts: the same pairs added in another order are not equal.
    bool operator==(const OrderedMap& other) const { return m_entries == other.m_entries; }

private:
    std::vector<value_type> m_entries;
    std::unordered_map<K, size_t> m_places;
};

} // namespace eng
