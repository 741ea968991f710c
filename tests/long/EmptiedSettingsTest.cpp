#include "play/EmptiedSettings.h"
#include "harness/Tries.h"

namespace Corvane {
namespace {

struct EmptiedSettings : harness::LongTest { };

TEST_P(EmptiedSettings, AreNamedOrPlayed)
{
    constexpr int Taps = 300;
    PlayWithEmptied(GetParam().seed, Taps);
}

RUN_TRIES(EmptiedSettings, 500, 1);

} // namespace
} // namespace Corvane
