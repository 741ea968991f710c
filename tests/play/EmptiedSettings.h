#pragma once

#include <cstdint>

namespace Corvane {

/// Leaves one kind of list or part empty in all settings. The check tells, or the game can be played with it.
void PlayWithEmptied(uint32_t kind, int taps);

} // namespace Corvane
