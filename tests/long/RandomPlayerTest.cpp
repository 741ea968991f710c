#include "play/RandomPlayer.h"
#include "harness/Tries.h"

namespace Corvane {
namespace {

struct TapsAtRandom : harness::LongTest { };

/// Some hours of the game together.
TEST_P(TapsAtRandom, FindNothingThatIsReported)
{
    TapAtRandom(GetParam().count, GetParam().seed);
}

RUN_TRIES(TapsAtRandom, 16'000, 1000);

} // namespace
} // namespace Corvane
