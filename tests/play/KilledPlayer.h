#pragma once

#include <cstdint>

namespace Corvane {

/// Kills the whole game at random moments while somebody wins, opens, claims, buys and upgrades in it. Each
/// next start must find everything as it was after one of the last things that the player did: nothing half
/// paid, half given, or given again.
void KillPlayer(int kills, uint32_t seed);

} // namespace Corvane
