#pragma once

#include <cstdint>

namespace Corvane {

/// One player with two devices, which are idle, played, offline, killed and damaged by chance; letters come,
/// and the player deletes everything. After each start every battle must be in a castle that goes on or in
/// one that was put aside, but for those that only a damaged file or the deleted castle held. In the end both
/// play one castle, which has each purchase and each letter's gift once.
void PlayOnTwoDevices(int starts, uint32_t seed);

} // namespace Corvane
