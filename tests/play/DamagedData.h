#pragma once

#include <cstdint>

namespace Corvane {

/// Damages one of the files that designers write. The check names it, or the game can be played with it.
void PlayWithDamagedFile(uint32_t seed);

} // namespace Corvane
