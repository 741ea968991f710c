#pragma once

#include <algorithm>
#include <cstdint>

namespace Corvane {

/// Counts something over a player's life, and reads like an int. It stops at its limits, also for numbers
/// from a damaged save; two of them can always be added.
class Count {
public:
    static constexpr int Limit = 1'000'000'000;

    constexpr Count(int value = 0)
        : m_value(std::clamp(value, 0, Limit))
    {
    }
    constexpr operator int() const { return m_value; }
    Count& operator++() { return *this += 1; }
    Count& operator+=(int more) { return *this = std::clamp(more, -Limit, Limit) + m_value; }

    // How saved games hold it.
    int64_t toInteger() const { return m_value; }
    void setInteger(int64_t value) { m_value = static_cast<int>(std::clamp<int64_t>(value, 0, Limit)); }

private:
    int m_value;
};

} // namespace Corvane
