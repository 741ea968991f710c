#pragma once

namespace Corvane {

/// Starts the game with so many damaged saves, one after the other: each start has to end in a hub that can
/// be played.
void StartWithDamagedSaves(int count);

} // namespace Corvane
