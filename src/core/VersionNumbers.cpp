/*
 * Reads a number and a dot in turn until the text ends, giving up at the first misfit.
 */
#include "core/VersionNumbers.h"

#include <charconv>

namespace Corvane {

std::vector<int> ReadVersionNumbers(std::string_view text)
{
    std::vector<int> numbers;
    const char *at = text.data(), *const end = at + text.size();
    while (numbers.size() < 4) {
        int number = 0;
        const auto [after, error] = std::from_chars(at, end, number);
        // Overflow and empty parts, as in "1..2", arrive as errors; a minus sign is parsed, hence
        // the second check.
        if (error != std::errc() || number < 0)
            return {};
        numbers.push_back(number);
        if (after == end)
            return numbers.size() < 2 ? std::vector<int>() : numbers;
        if (*after != '.')
            return {};
        at = after + 1;
    }
    // Reached when a dot follows the fourth number.
    return {};
}

} // namespace Corvane
