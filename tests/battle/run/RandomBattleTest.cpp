/*
 * Plays twenty random battles in one game from the fixed seed 7.
 */
#include "battle/run/RandomBattles.h"

#include <gtest/gtest.h>

TEST(RandomBattles, EndInTheHubWhateverThePlayerDoes)
{
    Corvane::PlayRandomBattles(20, 7);
}
