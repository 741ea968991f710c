#pragma once

#include "engine/data/Format.h"

namespace eng {

/// How the player's language writes numbers, by its terms NUMBER_POINT and NUMBER_GROUP.
const FormatLanguage& playerFormat();

/// Fills a pattern for players' eyes. `format` is for everybody else.
template <class... Values> std::string formatForPlayer(std::string_view pattern, const Values&... values)
{
    return formatIn(playerFormat(), pattern, values...);
}

/// A whole number as players read all of them: "9500", but "12,345".
std::string countForPlayer(double count);

/// "25%", or "25 %" where the player's language writes it so: by its term NUMBER_PERCENT.
std::string percentForPlayer(std::string_view number);

} // namespace eng
