/*
 * Describes a gain as the difference between the texts players see, rather than between the raw
 * values, so that it agrees with their rounding. Both values are formatted, their numbers read
 * back and subtracted; only when the texts show the same numbers do the raw values decide.
 */
#include "abilities/attributes/DescribeGain.h"

#include "abilities/attributes/AttributeSettings.h"
#include "engine/text/PlayerFormat.h"

#include <charconv>
#include <cmath>

namespace Corvane {

namespace {

/// As they were written for players: 898 and 1098 in "898-1098".
std::vector<double> ReadNumbers(const std::string& text)
{
    const eng::FormatLanguage& language = eng::playerFormat();
    std::vector<double> numbers;
    std::string number;
    // The added line break ends a number that stands last in the text, which would otherwise never
    // be stored.
    for (const char c : text + '\n') {
        if (c >= '0' && c <= '9') {
            number += c;
        } else if (language.decimalPoint.find(c) != std::string::npos) {
            // from_chars expects a point, whatever the player's language writes.
            number += '.';
        } else if (!number.empty() && language.groupSeparator.find(c) == std::string::npos) {
            std::from_chars(number.data(), number.data() + number.size(), numbers.emplace_back());
            number.clear();
        }
    }
    return numbers;
}

std::string Write(double gain)
{
    constexpr double Wide = 1000; // no figure has decimals from here on
    return gain < Wide ? eng::formatForPlayer("{0:0.##}", gain) : eng::countForPlayer(gain);
}

/// With the first digit that isn't 0: "0.01".
std::string WriteSmall(double gain)
{
    // Needs a gain above 0. For 0.004 the logarithm gives 2.4, so three digits are allowed.
    const double digits = std::max(std::ceil(-std::log10(gain)), 1.0);
    return eng::formatForPlayer("{0:0." + std::string(static_cast<size_t>(digits), '#') + "}", gain);
}

} // namespace

std::string DescribeGain(const AttributeSettings& kind, double now, double next)
{
    const std::string shown = kind.FormatData(now, 1, {});
    const std::vector<double> from = ReadNumbers(shown), to = ReadNumbers(kind.FormatData(next, 1, {}));
    const bool isPercentage = shown.ends_with('%');
    std::string gain;
    if (from == to) { // too little to be seen in them
        // Percentages are stored as fractions, hence the 100.
        gain = WriteSmall((next - now) * (isPercentage ? 100 : 1));
    } else {
        const double least = to.front() - from.front(), most = to.back() - from.back(); // of a range
        // From "898-1098" to "964-1177" gives "66-79". A single number is both front and back, so
        // it gives one figure.
        gain = least > 0 && most > least ? Write(least) + "-" + Write(most) : Write(std::max(least, most));
    }
    return isPercentage ? eng::percentForPlayer("+" + gain) : "+" + gain;
}

} // namespace Corvane
