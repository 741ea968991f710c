#pragma once

#include <string>

namespace Corvane {

/// How players of three skills get on in their first weeks: that many of each.
std::string DescribeMonth(int days, int players);

} // namespace Corvane
