#include "cloud/LiveEdits.h"

#include <gtest/gtest.h>

/// Side by side.
class ManyLiveEdits : public testing::TestWithParam<uint32_t> { };

TEST_P(ManyLiveEdits, GivePlayersWhatANewVersionWould)
{
    Corvane::PublishRandomEdits(100 * GetParam(), 100);
}

INSTANTIATE_TEST_SUITE_P(Hundreds, ManyLiveEdits, testing::Range(1u, 7u));
