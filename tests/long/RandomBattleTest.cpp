#include "battle/run/RandomBattles.h"

#include <gtest/gtest.h>

TEST(RandomBattles, EndInTheHubAThousandTimes)
{
    Corvane::PlayRandomBattles(1000);
}
