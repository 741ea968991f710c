/*
 * Writes whole numbers and floats as text by a pattern, with the decimal point and group separator
 * of a language. A pattern is a letter with up to two digits, such as "N0", or a picture of
 * places, such as "#,0.##"; parseStandard() tells them apart. formatWhole() handles empty, "D" and
 * "X" patterns itself, and formatAnyFloat() the empty one; the rest meet in formatDecimal(), which
 * uses fixed() or PlacePattern. Both round before they take the whole digits, because rounding can
 * carry: 9.96 with one decimal is 10.0.
 */
#include "engine/data/NumberPattern.h"

#include "engine/base/Error.h"
#include "engine/data/Decimal.h"

#include <charconv>
#include <cmath>
#include <optional>

namespace eng {

namespace {

/// A letter and how many digits: "N0". `digits` is none for the letter alone.
struct StandardPattern {
    char letter;
    std::optional<int> digits;
};

// None means that the pattern is to be read as places. A lone letter counts as standard even if no
// format knows it, and formatDecimal() then refuses it.
std::optional<StandardPattern> parseStandard(std::string_view pattern)
{
    const auto isLetter = [](char c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); };
    if (pattern.empty() || pattern.size() > 3 || !isLetter(pattern[0]))
        return {};
    if (pattern.size() == 1)
        return StandardPattern{pattern[0], {}};
    unsigned digits = 0; // no sign: "D-5" is no standard pattern
    const char* end = pattern.data() + pattern.size();
    // Stops at the first character that is no digit, so "N2x" isn't standard either.
    if (std::from_chars(pattern.data() + 1, end, digits).ptr != end)
        return {};
    return StandardPattern{pattern[0], static_cast<int>(digits)};
}

// Reached for an unknown standard letter, a semicolon among places and a quote that isn't closed.
[[noreturn]] void fail(std::string_view pattern)
{
    throw Error(ErrorKind::InvalidData, "no pattern for a number: \"" + std::string(pattern) + "\"");
}

// A separator goes where a multiple of three digits is left: 1234567 gets one before index 1 and
// index 4, which gives 1,234,567.
std::string grouped(const std::string& whole, const std::string& separator)
{
    std::string text;
    for (size_t i = 0; i < whole.size(); ++i) {
        if (i > 0 && (whole.size() - i) % 3 == 0)
            text += separator;
        text += whole[i];
    }
    return text;
}

// Gives exactly `decimals` digits behind the point, filled up with zeros, and no point at all for
// 0.
std::string fixed(Decimal number, int decimals, bool isGrouped, const FormatLanguage& language)
{
    number.round(decimals);
    std::string whole = number.whole();
    if (whole.empty())
        whole = "0";
    if (isGrouped)
        whole = grouped(whole, language.groupSeparator);
    const std::string fraction = number.fraction(decimals, decimals);
    // Asked after rounding: no digits left means zero, so -0.004 with two decimals is "0.00"
    // without a minus.
    const char* sign = number.isNegative && !number.digits.empty() ? "-" : "";
    return sign + whole + (fraction.empty() ? "" : language.decimalPoint + fraction);
}

/// A pattern that shows each digit's place: "#,0.##", "00:00", "0.#%".
class PlacePattern {
public:
    // Counts the places once, before any number is printed. m_firstZero and lastZero are positions
    // counted from 1, with 0 for no zero at all. "#,0.##" has 2 places with the first zero at 2,
    // and 2 decimals of which none is required. An unclosed quote fails here already.
    PlacePattern(std::string_view pattern, const FormatLanguage& language)
        : m_pattern(pattern)
        , m_language(language)
    {
        size_t i = 0;
        bool isFraction = false;
        int lastZero = 0, commas = 0;
        while (i < pattern.size()) {
            const char c = pattern[i];
            if (c == '0' || c == '#') {
                (isFraction ? m_decimals : m_places) += 1;
                if (isFraction && c == '0')
                    lastZero = m_decimals;
                if (!isFraction && c == '0' && m_firstZero == 0)
                    m_firstZero = m_places;
                // A comma groups only if another whole place follows it. That place also resets
                // the count, so what remains at the end are the commas behind the last whole
                // place.
                m_isGrouped |= !isFraction && commas > 0;
                commas = isFraction ? commas : 0;
            } else if (c == ',' && m_places > 0 && !isFraction) {
                ++commas;
            } else if (c == '.') {
                isFraction = true;
            } else if (c == '%') {
                m_power += 2;
            }
            i = afterPart(i);
        }
        // In "0,," two commas remain and the power is -6, so 5000000 is printed as 5.
        m_power -= 3 * commas; // behind the last digit each one stands for a thousand
        m_leastDecimals = lastZero;
    }

    std::string print(Decimal number) const
    {
        // Shifted before rounding, so that the decimals are those of the number shown: 0.256 with
        // "0%" is rounded as 25.6. Zero has no digits whose point could move.
        number.point += number.digits.empty() ? 0 : m_power;
        number.round(m_decimals);
        // Places from the first zero to the point must be filled. "00:00" asks for 4, so 945
        // becomes 0945 and is shown as 09:45; "#.#" asks for none, so 0.5 is shown as .5.
        const int leastWhole = m_firstZero > 0 ? m_places - m_firstZero + 1 : 0;
        std::string whole = number.whole();
        if (static_cast<int>(whole.size()) < leastWhole)
            whole.insert(0, static_cast<size_t>(leastWhole) - whole.size(), '0');
        // The minus stands before the whole pattern, literal text included: -5 with "$0" is "-$5".
        return (number.isNegative && !number.digits.empty() ? "-" : "")
            + place(whole, number.fraction(m_leastDecimals, m_decimals));
    }

private:
    /// Skips a quoted or escaped text, else one character.
    size_t afterPart(size_t i) const
    {
        // The constructor and place() both step with this, so quoted places count in neither.
        const char c = m_pattern[i];
        if (c == '\\')
            return std::min(i + 2, m_pattern.size());
        if (c != '\'' && c != '"')
            return i + 1;
        const size_t end = m_pattern.find(c, i + 1);
        if (end == std::string_view::npos)
            fail(m_pattern);
        return end + 1;
    }

    // Walks the pattern again and puts the digits into its places. The decimal point is written
    // only if a fraction follows, so 3 with "0.##" is "3".
    std::string place(const std::string& whole, const std::string& fraction) const
    {
        std::string text;
        size_t written = 0, nextDecimal = 0; // of the whole digits, and of the fraction
        int placesLeft = m_places;
        bool isFraction = false;
        for (size_t i = 0; i < m_pattern.size(); i = afterPart(i)) {
            const char c = m_pattern[i];
            if (c == '.') {
                if (!isFraction && !fraction.empty())
                    text += m_language.decimalPoint;
                isFraction = true;
            } else if (c == '0' || c == '#') {
                if (isFraction) {
                    if (nextDecimal < fraction.size())
                        text += fraction[nextDecimal++];
                    continue;
                }
                --placesLeft; // the first place takes all digits that have none
                // Writes until no more digits are left than places. 12345 in "#,##0" has 4 places:
                // the first takes 1 and 2, the next writes the separator and 3. With fewer digits
                // than places the front ones write nothing.
                for (; whole.size() - written > static_cast<size_t>(placesLeft); ++written) {
                    if (m_isGrouped && written > 0 && (whole.size() - written) % 3 == 0)
                        text += m_language.groupSeparator;
                    text += whole[written];
                }
            } else if (c == '\\' || c == '\'' || c == '"') {
                // Takes the text without its marks: a quoted one loses two characters, an escaped
                // one only the backslash. A backslash at the very end adds nothing.
                text += m_pattern.substr(i + 1, afterPart(i) - i - (c == '\\' ? 1 : 2));
            } else if (c != ',') {
                text += c;
            }
        }
        return text;
    }

    // A view and a reference, so both the pattern and the language must outlive this object.
    std::string_view m_pattern;
    const FormatLanguage& m_language;
    int m_places = 0, m_firstZero = 0;
    int m_decimals = 0, m_leastDecimals = 0;
    int m_power = 0;
    bool m_isGrouped = false;
};

/// Patterns that whole numbers and floats share.
std::string formatDecimal(Decimal number, std::string_view pattern, const FormatLanguage& language)
{
    const std::optional<StandardPattern> standard = parseStandard(pattern);
    if (!standard) {
        // Separate sections for negative numbers or zero aren't supported; even a quoted semicolon
        // is refused.
        if (pattern.find(';') != std::string_view::npos)
            fail(pattern);
        return PlacePattern(pattern, language).print(std::move(number));
    }
    const int decimals = standard->digits.value_or(2);
    switch (standard->letter) {
    case 'N':
    case 'n':
        return fixed(std::move(number), decimals, true, language);
    case 'F':
    case 'f':
        return fixed(std::move(number), decimals, false, language);
    case 'P':
    case 'p':
        // Two places are a factor of 100: 0.256 with "P0" becomes 25.6 and then "26%".
        number.point += number.digits.empty() ? 0 : 2;
        return fixed(std::move(number), decimals, true, language) + "%";
    default:
        fail(pattern);
    }
}

// Number stays float or double down to shortest() and Decimal::of(), so a float isn't widened on
// the way. Infinity and NaN ignore the pattern, even one that would be refused.
template <class Number>
std::string formatAnyFloat(Number number, std::string_view pattern, const FormatLanguage& language)
{
    if (!std::isfinite(number))
        return shortest(number);
    if (!pattern.empty())
        return formatDecimal(Decimal::of(number), pattern, language);
    std::string text = shortest(number);
    if (const size_t point = text.find('.'); point != std::string::npos)
        text.replace(point, 1, language.decimalPoint);
    return text;
}

} // namespace

std::string formatWhole(FormatValue::Whole number, std::string_view pattern, const FormatLanguage& language)
{
    // Unsigned negation holds for the lowest 64-bit number too, whose magnitude has no signed
    // form. It needs `bits` extended to 64 bits: -5 is stored as 2^64 - 5 and gives 5.
    const uint64_t magnitude = number.isNegative ? -number.bits : number.bits;
    const std::optional<StandardPattern> standard = parseStandard(pattern);
    const char letter = standard ? standard->letter : '\0';
    const bool isHexadecimal = letter == 'X' || letter == 'x';
    if (!pattern.empty() && !isHexadecimal && letter != 'D' && letter != 'd')
        return formatDecimal(Decimal::of(magnitude, number.isNegative), pattern, language);

    // Hexadecimal shows the bits of the number's own width and no minus: -1 with a size of 8 is
    // ff, not sixteen f. The size must be from 1 to 64, as a shift by 64 is undefined.
    const uint64_t all = isHexadecimal ? number.bits << (64 - number.size) >> (64 - number.size) : magnitude;
    char digits[24];
    std::string text(digits, std::to_chars(digits, std::end(digits), all, isHexadecimal ? 16 : 10).ptr);
    if (letter == 'X')
        for (char& c : text)
            c = static_cast<char>(c >= 'a' ? c - 'a' + 'A' : c);
    // The least count of digits leaves out the minus, so -42 with "D5" is -00042.
    const size_t least = static_cast<size_t>(standard ? standard->digits.value_or(1) : 1);
    if (text.size() < least)
        text.insert(0, least - text.size(), '0');
    return (number.isNegative && !isHexadecimal ? "-" : "") + text;
}

std::string formatFloat(float number, std::string_view pattern, const FormatLanguage& language)
{
    return formatAnyFloat(number, pattern, language);
}

std::string formatFloat(double number, std::string_view pattern, const FormatLanguage& language)
{
    return formatAnyFloat(number, pattern, language);
}

} // namespace eng
