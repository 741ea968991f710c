#pragma once

#include "engine/base/Values.h"

#include <optional>
#include <string>

namespace Corvane {

class BaseEnemySetting;

struct DefenceColours {
    eng::Colour Protects, Hurts;
};

/// What protects that kind of enemy and what hurts it more, in the order of the attributes. Empty when
/// nothing does. Their own colours are for dark grounds: light ones need others.
std::string DescribeDefences(
    const BaseEnemySetting& enemy, const char* between, const std::optional<DefenceColours>& others = {});

} // namespace Corvane
