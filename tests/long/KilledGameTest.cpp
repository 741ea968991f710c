#include "userdata/KilledGame.h"

#include <gtest/gtest.h>

TEST(KilledGame, LosesAtMostItsLastActionInAllItsDays)
{
    Corvane::KillGameWhileItSaves(200);
}
