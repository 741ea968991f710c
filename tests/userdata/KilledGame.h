#pragma once

#include <cstdint>

namespace Corvane {

/// Kills a playing and saving process at random moments, again and again on one saved player. Each next start
/// must find all that had been saved.
void KillGameWhileItSaves(int kills, uint32_t seed);

} // namespace Corvane
