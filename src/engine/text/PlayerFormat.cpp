/*
 * Builds the number format of the current language from its translated terms and keeps it until
 * the language code changes.
 */
#include "engine/text/PlayerFormat.h"

#include "engine/text/Texts.h"

#include <cmath>

namespace eng {

const FormatLanguage& playerFormat()
{
    static std::string s_Language; // whose format it is
    static FormatLanguage s_Format;
    if (!Texts::currentOrNone()) // nobody reads it
        return FormatLanguage::english();
    Texts& texts = Texts::current();
    if (s_Language != texts.language().code) {
        s_Language = texts.language().code;
        // Starting from English each time keeps one language's point from lasting into the next,
        // which may lack the term.
        s_Format = FormatLanguage::english();
        if (texts.has("NUMBER_POINT"))
            s_Format.decimalPoint = texts.translate("NUMBER_POINT");
        if (texts.has("NUMBER_GROUP"))
            s_Format.groupSeparator = texts.translate("NUMBER_GROUP");
    }
    return s_Format;
}

std::string countForPlayer(double count)
{
    // Compared after rounding and without sign: 9999.4 stays ungrouped, while 9999.6 counts as
    // 10000 and takes the grouped pattern.
    constexpr double LeastGrouped = 10'000;
    return formatForPlayer(std::abs(std::round(count)) < LeastGrouped ? "{0:0}" : "{0:N0}", count);
}

std::string percentForPlayer(std::string_view number)
{
    constexpr std::string_view Term = "NUMBER_PERCENT";
    const bool isKnown = Texts::currentOrNone() && Texts::current().has(Term);
    return format(isKnown ? translate(Term) : "{0}%", number);
}

} // namespace eng
