#pragma once

#include <utility>
#include <vector>

namespace Corvane {

/// A list that its owner keeps, emptied for one call: so it allocates nothing. A call inside that call finds
/// none and makes its own.
template <class Element> class Borrowed {
public:
    explicit Borrowed(std::vector<Element>& kept)
        : m_Kept(kept)
        , m_List(std::move(kept))
    {
        m_List.clear();
    }
    Borrowed(const Borrowed&) = delete;
    Borrowed& operator=(const Borrowed&) = delete;
    ~Borrowed() { m_Kept = std::move(m_List); }

    std::vector<Element>& operator*() { return m_List; }
    std::vector<Element>* operator->() { return &m_List; }

private:
    std::vector<Element>& m_Kept;
    std::vector<Element> m_List;
};

} // namespace Corvane
