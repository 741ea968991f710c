#pragma once

#include <cstdint>

namespace Corvane {

/// Plays battles one after the other in one game, with hands that do anything at any time: aim, change the
/// speed, open and close screens, go back, leave, look away. Each must end in the hub as if nothing had been.
void PlayRandomBattles(int battles, uint32_t seed);

} // namespace Corvane
