/*
 * Plays up to stage 2 twice with seed 1 and compares the last battles, so chance that doesn't come
 * from the seed shows as a difference.
 */
#include "designer/Career.h"
#include "Reports.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(Career, IsTheSameWithTheSameSeed)
{
    const Reports reports;
    const auto play = [](uint32_t seed) {
        const std::vector<CareerBattle> battles = PlayCareer({.LastStage = 2}, seed);
        EXPECT_TRUE(battles.back().Win) << "everybody gets that far, some at the second try";
        EXPECT_EQ(battles.back().Stage, 2);
        return battles.back();
    };
    const CareerBattle first = play(1), again = play(1);
    // Compared without tolerance: the same seed has to repeat the same arithmetic.
    EXPECT_EQ(first.Seconds, again.Seconds);
    EXPECT_EQ(first.WallHealth, again.WallHealth);
    EXPECT_EQ(first.Power, again.Power);
    EXPECT_EQ(reports.text(), "");
}

} // namespace
} // namespace Corvane
