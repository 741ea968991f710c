/*
 * Runs twenty kills with a fixed seed, so the random factors repeat.
 */
#include "userdata/KilledGame.h"

#include <gtest/gtest.h>

TEST(KilledGame, LosesAtMostItsLastAction)
{
    Corvane::KillGameWhileItSaves(20, 7);
}
