#include "play/RandomPlayer.h"

#include <gtest/gtest.h>

/// Side by side, some hours of the game together.
class RandomPlayer : public testing::TestWithParam<uint32_t> { };

TEST_P(RandomPlayer, FindsNothingThatIsReported)
{
    Corvane::TapAtRandom(500, GetParam());
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomPlayer, testing::Range(1u, 17u));
