#pragma once

#include <string>

namespace Corvane {

class BaseEnemySetting;

/// What protects that kind of enemy and what hurts it more, each in its colour, in the order of the
/// attributes. Empty when nothing does.
std::string DescribeDefences(const BaseEnemySetting& enemy, const char* between);

} // namespace Corvane
