#pragma once

#include <string>

namespace Corvane {

/// All balance formulas for levels 1 to 60, to type tables of settings from.
std::string DescribeFormulas();

} // namespace Corvane
