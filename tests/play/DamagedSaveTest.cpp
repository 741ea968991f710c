#include "play/DamagedSaves.h"

#include <gtest/gtest.h>

TEST(DamagedSaves, LetTheGameStart)
{
    Corvane::StartWithDamagedSaves(60, 0);
}
