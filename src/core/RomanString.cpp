/*
 * Builds the numeral greedily, taking the largest worth that still fits until nothing is left.
 */
#include "core/RomanString.h"

#include "engine/base/Error.h"

namespace Corvane {

std::string ToRomanString(int value)
{
    // Must stay in falling order with the pairs in between: if 5 came before 9, 9 would read
    // VIIII.
    static constexpr std::pair<int, std::string_view> symbols[]
        = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"}, {40, "XL"},
            {10, "X"}, {9, "IX"}, {5, "V"}, {4, "IV"}, {1, "I"}};
    if (value < 0)
        throw eng::Error(eng::ErrorKind::Argument, "value cannot be negative");
    if (value >= 4000)
        throw eng::Error(eng::ErrorKind::Argument, "insert value between 1 and 3999");
    std::string text;
    // 1994 takes M, CM, XC and IV, leaving 994, 94, 4 and 0.
    for (const auto& [worth, symbol] : symbols)
        for (; value >= worth; value -= worth)
            text += symbol;
    return text;
}

} // namespace Corvane
