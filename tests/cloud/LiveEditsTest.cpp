#include "cloud/LiveEdits.h"

#include <gtest/gtest.h>

/// Hundreds more are among the long tests.
TEST(LiveEdits, GivePlayersWhatANewVersionWould)
{
    Corvane::PublishRandomEdits(12, 1); // of three edits each
}
