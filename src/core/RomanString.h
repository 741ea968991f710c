#pragma once

#include <string>

namespace Corvane {

/// Ranks and levels as players read them: 14 is XIV. Zero is empty; throws below that and from 4000 on.
std::string ToRomanString(int value);

} // namespace Corvane
