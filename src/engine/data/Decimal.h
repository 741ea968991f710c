#pragma once

#include <cstdint>
#include <string>

namespace eng {

/// A number as its decimal digits, for rounding as people do on paper: 0.DIGITS times ten to the `point`.
struct Decimal {
    bool isNegative = false;
    std::string digits; // neither end is a zero; none for 0
    int point = 0;

    static Decimal of(float number); // from the shortest digits that read back
    static Decimal of(double number);
    static Decimal of(uint64_t magnitude, bool isNegative);

    void round(int decimals); // halves away from zero
    std::string whole() const; // digits before the point; none below 1
    std::string fraction(int shortest, int longest) const; // digits after it, without needless zeros
};

} // namespace eng
