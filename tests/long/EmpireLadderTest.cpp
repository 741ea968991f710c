#include "play/EmpireLadders.h"

#include <gtest/gtest.h>

class EmpireLadders : public testing::TestWithParam<uint32_t> { };

TEST_P(EmpireLadders, LoseNothingAndPayOnceWhateverEndsTheGame)
{
    Corvane::PlayLaddersBetweenKills(0.5, GetParam());
}

INSTANTIATE_TEST_SUITE_P(Seeds, EmpireLadders, testing::Range(1u, 17u));
