#pragma once

#include <cstdint>

namespace Corvane {

/// One player with two devices, which are idle, played, offline, killed and damaged by chance. After each
/// start every battle must be in a castle that goes on or in one that was put aside, but for those that only
/// a damaged file held. In the end both play one castle, which has each purchase once.
void PlayOnTwoDevices(int starts, uint32_t seed);

} // namespace Corvane
