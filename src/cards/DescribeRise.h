#pragma once

#include <string>

namespace Corvane {

/// The term's {0} is whose figure it is, {1} what it is now, {2} what it will be.
std::string DescribeRise(const char* term, const std::string& who, double now, double then);

} // namespace Corvane
