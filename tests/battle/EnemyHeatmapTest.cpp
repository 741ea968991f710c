#include "battle/agents/attacks/EnemyHeatmap.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(EnemyHeatmap, LeadsToTheHeaviestGroupInReach)
{
    EnemyHeatmap map;
    EXPECT_EQ(map.FindBestTarget(2, {}), std::nullopt) << "nobody is there";
    map.AddEnemy({1, 2, 3}, 3);
    for (const float z : {10.f, 12.f})
        map.AddEnemy({6, 0, z}, 1);
    map.AddEnemy({6, 0, 11.5f}, 2);

    struct Case {
        const char* Why;
        float SplashRadius;
        EnemyHeatmap::Reach Reach;
        std::optional<eng::Vec3> Best;
    };
    const Case cases[] = {
        {"three together: nearer to the heaviest of them", 1.5f, {}, {{6, 0, 11.25f}}},
        {"too small for all three: the strong one is as heavy, and came first", 1, {}, {{1, 0, 3}}},
        {"only the near one is in reach", 1.5f, {.Max = 5}, {{1, 0, 3}}},
        {"measured from somewhere else", 1.5f, {.From = {6, 0, 12}, .Min = 3, .Max = 9}, {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        EXPECT_EQ(map.FindBestTarget(c.SplashRadius, c.Reach), c.Best);
    }
    EXPECT_FLOAT_EQ(map.GetDensityAt({6, 5, 11}, 0.9f), 2);
}

} // namespace
} // namespace Corvane
