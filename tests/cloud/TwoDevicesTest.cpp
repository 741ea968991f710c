/*
 * Plays twelve starts with a fixed seed, so the choices repeat.
 */
#include "cloud/TwoDevices.h"

#include <gtest/gtest.h>

TEST(TwoDevices, LoseNothingToEachOther)
{
    Corvane::PlayOnTwoDevices(12, 7);
}
