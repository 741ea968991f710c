#pragma once

#include <cstdint>

namespace Corvane {

/// Changes the real data at random, as designers might, publishes the changes to the tests' cloud, and lets a
/// game with the old data fetch them. It must end up with the settings of a game that has the new data; what
/// the old game couldn't load must have been refused.
void PublishRandomEdits(int count, uint32_t firstSeed);

} // namespace Corvane
