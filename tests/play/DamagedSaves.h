#pragma once

#include <cstdint>

namespace Corvane {

/// Starts the game with so many damaged saves, one after the other: each start has to end in a hub that can
/// be played.
void StartWithDamagedSaves(int count, uint32_t firstSeed);

} // namespace Corvane
