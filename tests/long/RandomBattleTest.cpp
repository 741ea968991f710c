#include "battle/run/RandomBattles.h"
#include "harness/Tries.h"

namespace Corvane {
namespace {

struct RandomBattles : harness::LongTest { };

TEST_P(RandomBattles, EndInTheHub)
{
    PlayRandomBattles(GetParam().count, GetParam().seed);
}

RUN_TRIES(RandomBattles, 1000, 50);

} // namespace
} // namespace Corvane
