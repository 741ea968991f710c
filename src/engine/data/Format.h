#pragma once

#include "engine/data/DateTime.h"

#include <array>
#include <concepts>
#include <span>
#include <string>
#include <string_view>

namespace eng {

/// How a language writes numbers and dates.
struct FormatLanguage {
    std::string decimalPoint = ".";
    std::string groupSeparator = ",";
    std::array<std::string, 7> days{
        "Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    std::array<std::string, 7> shortDays{"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    std::array<std::string, 12> months{"January", "February", "March", "April", "May", "June", "July",
        "August", "September", "October", "November", "December"};
    std::array<std::string, 12> shortMonths{
        "Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};

    static const FormatLanguage& english();
};

/// One value for a pattern; only lives during the call. No variant: most sources read this header, and that
/// would take them a tenth longer.
class FormatValue {
public:
    template <std::integral T>
        requires(!std::same_as<T, bool>)
    FormatValue(T value)
        : m_kind(Kind::Whole)
        , m_whole{static_cast<uint64_t>(value), sizeof value * 8, value < 0}
    {
    }
    template <std::same_as<bool> T>
    FormatValue(T value)
        : FormatValue(value ? "True" : "False")
    {
    }
    FormatValue(float value)
        : m_kind(Kind::Float)
        , m_float(value)
    {
    }
    FormatValue(double value)
        : m_kind(Kind::Double)
        , m_double(value)
    {
    }
    FormatValue(std::string_view value)
        : m_kind(Kind::Text)
        , m_text(value)
    {
    }
    FormatValue(const std::string& value)
        : FormatValue(std::string_view(value))
    {
    }
    FormatValue(const char* value)
        : FormatValue(std::string_view(value))
    {
    }
    FormatValue(DateTime value)
        : m_kind(Kind::Date)
        , m_date(value)
    {
    }
    FormatValue(TimeSpan value)
        : m_kind(Kind::Span)
        , m_span(value)
    {
    }

    /// By one pattern, as it stands behind the colon: "0.#", "N0", "X2", "%d".
    std::string toText(std::string_view pattern, const FormatLanguage& language) const;

    struct Whole {
        uint64_t bits; // extended with its sign
        int size;
        bool isNegative;
    };

private:
    enum class Kind : uint8_t { Whole, Float, Double, Text, Date, Span };
    Kind m_kind;
    union {
        Whole m_whole;
        float m_float;
        double m_double;
        std::string_view m_text;
        DateTime m_date;
        TimeSpan m_span;
    };
};

std::string formatValues(
    const FormatLanguage& language, std::string_view pattern, std::span<const FormatValue> values);

/// Fills "{0}", "{1:0.#}", "{0:N0}" and their like; "{{" is a brace. Numbers have a point and dates English
/// names. Throws "invalid data" for a pattern that doesn't fit: show the raw text then.
template <class... Values> std::string format(std::string_view pattern, const Values&... values)
{
    return formatValues(
        FormatLanguage::english(), pattern, std::array<FormatValue, sizeof...(values)>{values...});
}
template <class... Values>
std::string formatIn(const FormatLanguage& language, std::string_view pattern, const Values&... values)
{
    return formatValues(language, pattern, std::array<FormatValue, sizeof...(values)>{values...});
}

/// The fewest digits that read back as the same number, always with a point where it has a fraction.
std::string shortest(double number);
std::string shortest(float number);

} // namespace eng
