#pragma once

#include <string>

namespace Corvane {

class AttributeSettings;

/// "+93", "+66-79" or "+0.5%": what players must add to the value that they read now, to get the next one.
std::string DescribeGain(const AttributeSettings& kind, double now, double next);

} // namespace Corvane
