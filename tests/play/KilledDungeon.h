#pragma once

#include <cstdint>

namespace Corvane {

/// Kills the whole game at random moments while somebody plays dungeons, and closes it at others. Each next
/// start must pay what had been won, once, and give back the ticket of a run that had won nothing. Answers
/// how many runs came to their end.
int KillDungeons(int kills, uint32_t seed);

} // namespace Corvane
