#include "harness/Tries.h"
#include "play/EmpireLadders.h"

namespace Corvane {
namespace {

struct EmpireLadders : harness::LongTest { };

TEST_P(EmpireLadders, LoseNothingAndPayOnceWhateverEndsTheGame)
{
    PlayLaddersBetweenKills(3, GetParam().seed);
}

RUN_TRIES(EmpireLadders, 16, 1);

} // namespace
} // namespace Corvane
