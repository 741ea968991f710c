/*
 * Shortens figures for display with whole-number arithmetic; an estimate is first rounded to a
 * coarse step and then takes the same way through Format.
 */
#include "ui/flyovers/FlyOverDamageFormatter.h"

#include "engine/text/PlayerFormat.h"

#include <cmath>

namespace Corvane::FlyOverDamageFormatter {

std::string Format(int64_t value)
{
    struct Unit {
        uint64_t From, Size;
        const char* Suffix;
    };
    // Largest first, as the first that fits is taken. Thousands start at 10'000, so 9999 is
    // written in full.
    constexpr Unit Units[] = {{1'000'000'000'000, 1'000'000'000'000, "T"},
        {1'000'000'000, 1'000'000'000, "B"}, {1'000'000, 1'000'000, "M"}, {10'000, 1'000, "k"}};

    const std::string sign = value < 0 ? "-" : "";
    // Negated as unsigned, because the lowest int64_t has no positive counterpart.
    const uint64_t size = value < 0 ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value);
    for (const Unit& unit : Units) {
        if (size < unit.From)
            continue;
        const uint64_t whole = size / unit.Size, tenth = size % unit.Size / (unit.Size / 10);
        const bool showsTenth = whole < 100 && tenth > 0;
        return sign + std::to_string(whole)
            + (showsTenth ? eng::playerFormat().decimalPoint + std::to_string(tenth) : "") + unit.Suffix;
    }
    return sign + std::to_string(size);
}

std::string FormatEstimate(double value)
{
    constexpr double FewestSteps = 5; // up to the value; ten times as many at most
    if (value < 1)
        return eng::formatForPlayer("{0:0.#}", value);
    // 1830 / 5 = 366 gives a step of 100, and 18.3 steps become 1800. Below 5 the step would be a
    // fraction, so it is held at 1.
    const double step = std::max(std::pow(10, std::floor(std::log10(value / FewestSteps))), 1.);
    return Format(std::llround(value / step) * std::llround(step));
}

} // namespace Corvane::FlyOverDamageFormatter
