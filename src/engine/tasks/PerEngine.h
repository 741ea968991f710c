#pragma once

#include <utility>

namespace eng {

int engineNumber(); // of the one that runs, in this process

/// A variable of the whole program that each engine finds as it was at first: tests play many games in one
/// process.
template <class T> class PerEngine {
public:
    T& operator*()
    {
        const int engine = engineNumber();
        if (std::exchange(m_engine, engine) != engine)
            m_value = T();
        return m_value;
    }

private:
    T m_value{};
    int m_engine = 0;
};

} // namespace eng
