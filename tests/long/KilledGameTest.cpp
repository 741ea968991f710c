#include "userdata/KilledGame.h"
#include "harness/Tries.h"
#include "play/KilledDungeon.h"
#include "play/KilledPlayer.h"
#include "play/RandomPlayer.h"

namespace Corvane {
namespace {

struct KilledGame : harness::LongTest { };

TEST_P(KilledGame, LosesAtMostItsLastActionInAllItsDays)
{
    KillGameWhileItSaves(GetParam().count, GetParam().seed);
}

RUN_TRIES(KilledGame, 200, 200);

struct KilledPlayer : harness::LongTest { };

TEST_P(KilledPlayer, LosesNothingPaidAndGetsNothingTwice)
{
    KillPlayer(GetParam().count, GetParam().seed);
}

RUN_TRIES(KilledPlayer, 1000, 125);

struct KilledDungeon : harness::LongTest { };

TEST_P(KilledDungeon, PaysWhatWasWonOnce)
{
    EXPECT_GT(KillDungeons(GetParam().count, GetParam().seed), 0);
}

RUN_TRIES(KilledDungeon, 400, 50);

struct KilledAnywhere : harness::LongTest { };

TEST_P(KilledAnywhere, GoesOn)
{
    KillRandomPlayer(GetParam().count, GetParam().seed);
}

RUN_TRIES(KilledAnywhere, 400, 50);

} // namespace
} // namespace Corvane
