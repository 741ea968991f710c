#include "userdata/KilledGame.h"
#include "play/KilledDungeon.h"
#include "play/KilledPlayer.h"

#include <gtest/gtest.h>

TEST(KilledGame, LosesAtMostItsLastActionInAllItsDays)
{
    Corvane::KillGameWhileItSaves(200);
}

/// Side by side, a thousand kills together.
class KilledPlayer : public testing::TestWithParam<uint32_t> { };

TEST_P(KilledPlayer, LosesNothingPaidAndGetsNothingTwice)
{
    Corvane::KillPlayer(125, GetParam());
}

INSTANTIATE_TEST_SUITE_P(Lives, KilledPlayer, testing::Range(1u, 9u));

class KilledDungeon : public testing::TestWithParam<uint32_t> { };

TEST_P(KilledDungeon, PaysWhatWasWonOnce)
{
    EXPECT_GT(Corvane::KillDungeons(50, GetParam()), 50);
}

INSTANTIATE_TEST_SUITE_P(Lives, KilledDungeon, testing::Range(1u, 9u));
