#pragma once

#include "engine/data/Format.h"

namespace eng {

// The number part of `format`: "N0", "F2", "D2", "X2", "P0" and patterns of 0, #, commas, a point and "%".
std::string formatWhole(FormatValue::Whole number, std::string_view pattern, const FormatLanguage& language);
std::string formatFloat(float number, std::string_view pattern, const FormatLanguage& language);
std::string formatFloat(double number, std::string_view pattern, const FormatLanguage& language);

} // namespace eng
