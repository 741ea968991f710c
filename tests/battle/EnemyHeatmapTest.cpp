/*
 * Checks which place a heatmap picks for several radii.
 */
#include "battle/agents/attacks/EnemyHeatmap.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(EnemyHeatmap, LeadsToTheMiddleOfTheLargestGroup)
{
    EnemyHeatmap map(5);
    map.AddEnemy({1, 2, 3});
    EXPECT_EQ(map.FindBestTarget(2), eng::Vec3(1, 0, 3)) << "a group of one, on the ground";
    for (const float z : {10.f, 11.f, 12.f})
        map.AddEnemy({6, 0, z});
    map.AddEnemy({2, 0, 3});
    // The one at 11 has both others within 1.2; those at 10 and 12 have one each, 1 away.
    EXPECT_EQ(map.FindBestTarget(1.2f), eng::Vec3(6, 0, 11));
    EXPECT_EQ(map.FindBestTarget(0.5f), eng::Vec3(1, 0, 3)) << "nobody stands that close; the first";
}

} // namespace
} // namespace Corvane
