#pragma once

#include <functional>
#include <string>
#include <utility>

namespace Corvane {

/// The term's {0} is whose figure it is, {1} what it is now, {2} what it will be.
std::string DescribeRise(const char* term, const std::string& who, double now, double then);

/// Both in as few decimals, from `decimals` on, as show that they differ.
std::pair<std::string, std::string> WriteApart(double now, double then, int decimals,
    const std::function<std::string(double number, int decimals)>& write);

} // namespace Corvane
