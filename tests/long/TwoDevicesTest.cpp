#include "cloud/TwoDevices.h"
#include "harness/Tries.h"

namespace Corvane {
namespace {

struct TwoDevices : harness::LongTest { };

TEST_P(TwoDevices, LoseNothingToEachOther)
{
    for (int i = 0; i < GetParam().count && !HasFailure(); ++i)
        PlayOnTwoDevices(20, GetParam().seed + static_cast<uint32_t>(i));
}

RUN_TRIES(TwoDevices, 40, 1); // each takes half a minute

} // namespace
} // namespace Corvane
