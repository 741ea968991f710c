/*
 * Turns numbers into their shortest decimal digits and rounds those digits rather than the binary
 * value. `of` fills a `Decimal`, `round` shortens it, and `whole` and `fraction` read the two
 * sides of the point. Filling and rounding both end in `trim`, so no zero stands at either end of
 * the digits, and a number has just one form.
 */
#include "engine/data/Decimal.h"

#include "engine/data/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace eng {

namespace {

// Sizes from the first up to, but not including, the second are written without an exponent.
constexpr double LeastPlain = 1e-5, FirstScientific = 1e15;

template <class Number> std::string shortestOf(Number number)
{
    if (std::isnan(number))
        return "NaN";
    if (std::isinf(number))
        return number > 0 ? "Infinity" : "-Infinity";
    const double size = std::abs(static_cast<double>(number));
    // Zero is below `LeastPlain` and would otherwise get an exponent.
    const bool isPlain = size == 0 || (size >= LeastPlain && size < FirstScientific);
    char text[64];
    const auto end = std::to_chars(
        text, std::end(text), number, isPlain ? std::chars_format::fixed : std::chars_format::scientific);
    return {text, end.ptr};
}

void trim(Decimal& decimal)
{
    // With nothing but zeros the search gives `npos`; adding 1 wraps to 0, so all digits go.
    decimal.digits.erase(decimal.digits.find_last_not_of('0') + 1);
    const size_t zeros = std::min(decimal.digits.find_first_not_of('0'), decimal.digits.size());
    decimal.digits.erase(0, zeros);
    // Each leading zero that goes moves the point: "012" with point 1 becomes "12" with point 0,
    // both 0.12.
    decimal.point = decimal.digits.empty() ? 0 : decimal.point - static_cast<int>(zeros);
}

// Expects a finite number, as the exponent is searched for in the text. 1234.5 is printed as
// "1.2345e+03" and becomes the digits "12345" with point 4.
template <class Number> Decimal decimalOf(Number number)
{
    char text[64]; // D.DDDe+XX
    const char* end
        = std::to_chars(text, std::end(text), std::abs(number), std::chars_format::scientific).ptr;
    const std::string_view all(text, end);
    const size_t exponent = all.find('e');
    Decimal decimal{.isNegative = number < 0, .digits = std::string(all.substr(0, exponent)), .point = 0};
    std::erase(decimal.digits, '.');
    const char* power = text + exponent + 1;
    // `from_chars` accepts a minus sign but no plus sign.
    std::from_chars(*power == '+' ? power + 1 : power, end, decimal.point);
    // The text has one digit before its point, a `Decimal` has none.
    ++decimal.point;
    trim(decimal);
    return decimal;
}

} // namespace

std::string shortest(double number)
{
    return shortestOf(number);
}

std::string shortest(float number)
{
    return shortestOf(number);
}

Decimal Decimal::of(float number)
{
    return decimalOf(number);
}

Decimal Decimal::of(double number)
{
    return decimalOf(number);
}

Decimal Decimal::of(uint64_t magnitude, bool isNegative)
{
    Decimal decimal{isNegative, std::to_string(magnitude), 0};
    decimal.point = static_cast<int>(decimal.digits.size());
    trim(decimal);
    return decimal;
}

// 9.996 to two decimals: "9996" with point 1 keeps 3 digits, and the 6 rounds up. "0999" with
// point 2 becomes "1000", trimmed to "1" with point 2, which is 10. `isNegative` stays as it was,
// even if no digit is left.
void Decimal::round(int decimals)
{
    const int kept = point + decimals;
    if (kept >= static_cast<int>(digits.size()))
        return;
    // Below 0, even the first digit lies beyond the rounding place, so the number is less than a
    // tenth of the last unit and becomes 0.
    const bool goesUp = kept >= 0 && digits[static_cast<size_t>(kept)] >= '5';
    digits.resize(static_cast<size_t>(std::max(kept, 0)));
    if (goesUp) {
        // The carry may run past the first digit.
        digits.insert(0, 1, '0');
        ++point;
        size_t i = digits.size() - 1;
        // Stops at the latest at the zero inserted above.
        for (; digits[i] == '9'; --i)
            digits[i] = '0';
        ++digits[i];
    }
    trim(*this);
}

std::string Decimal::whole() const
{
    if (point <= 0)
        return {};
    std::string text = digits.substr(0, static_cast<size_t>(point));
    // Puts back trimmed zeros: 1200 is held as "12" with point 4.
    text.resize(static_cast<size_t>(point), '0');
    return text;
}

// Cuts after `longest` digits without rounding, so `round` has to come first. `shortest` must not
// be above `longest`.
std::string Decimal::fraction(int shortest, int longest) const
{
    // Zeros between the point and the first digit: 0.05 is "5" with point -1 and gets one.
    std::string text(static_cast<size_t>(std::clamp(-point, 0, longest)), '0');
    if (point < static_cast<int>(digits.size()))
        text += digits.substr(static_cast<size_t>(std::max(point, 0)));
    text.resize(static_cast<size_t>(std::clamp(static_cast<int>(text.size()), shortest, longest)), '0');
    return text;
}

} // namespace eng
