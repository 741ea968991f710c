#pragma once

#include <cstdint>
#include <string>

namespace Corvane::FlyOverDamageFormatter {

/// 12345 as "12.3k", in German "12,3k": at most three digits and a unit, cut off and never rounded up.
std::string Format(int64_t value);
/// Of a figure that the game calls "about": 62.9 as "60", 237 as "240", 2754 as "2800". What is clearly more
/// still looks so.
std::string FormatEstimate(double value);

} // namespace Corvane::FlyOverDamageFormatter
