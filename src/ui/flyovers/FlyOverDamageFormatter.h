#pragma once

#include <cstdint>
#include <string>

namespace Corvane::FlyOverDamageFormatter {

/// 12345 as "12.3k", in German "12,3k": at most three digits and a unit, cut off and never rounded up.
std::string Format(int64_t value);

} // namespace Corvane::FlyOverDamageFormatter
