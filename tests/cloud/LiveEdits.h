#pragma once

#include <cstdint>

namespace Corvane {

/// Changes the real data at random, as designers might, publishes the changes to the tests' cloud, and lets a
/// game with the old data fetch them. It must end up with the settings of a game that has the new data; what
/// the old game couldn't load must have been refused.
/// Each publication is a number that says all about it: with BASTIONFALL_EDIT=NUMBER only that one is tried.
void PublishRandomEdits(uint32_t first, uint32_t count);

} // namespace Corvane
