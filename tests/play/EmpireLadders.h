#pragma once

#include <cstdint>

namespace Corvane {

/// Plays all ladders of the empire to their ends: wins, loses, leaves, buys second chances. The game is
/// killed every so many seconds and goes on with what was saved; in between nothing may be lost or come
/// twice.
void PlayLaddersBetweenKills(double secondsBetweenKills, uint32_t seed);

} // namespace Corvane
