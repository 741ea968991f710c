#include "play/DamagedSaves.h"

#include <gtest/gtest.h>

TEST(DamagedSaves, LetTheGameStartThousandsOfTimes)
{
    Corvane::StartWithDamagedSaves(3000);
}
