#include "harness/Tries.h"
#include "play/DamagedSaves.h"

namespace Corvane {
namespace {

struct DamagedSaves : harness::LongTest { };

TEST_P(DamagedSaves, LetTheGameStart)
{
    StartWithDamagedSaves(GetParam().count, GetParam().seed);
}

RUN_TRIES(DamagedSaves, 1000, 50);

} // namespace
} // namespace Corvane
