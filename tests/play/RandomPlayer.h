#pragma once

#include <cstdint>

namespace Corvane {

/// Somebody who knows no game, and taps on whatever can be tapped. Nothing may be reported meanwhile.
void TapAtRandom(int taps, uint32_t seed);

} // namespace Corvane
