#include "play/DamagedData.h"
#include "harness/Tries.h"

namespace Corvane {
namespace {

struct DamagedData : harness::LongTest { };

TEST_P(DamagedData, AreNamedOrPlayed)
{
    PlayWithDamagedFile(GetParam().seed);
}

RUN_TRIES(DamagedData, 100, 1);

} // namespace
} // namespace Corvane
