#pragma once

#include <string>

namespace Corvane {

/// Every condition that settings may hold: what it asks, and an example with all its members.
std::string DescribeConditions();

} // namespace Corvane
