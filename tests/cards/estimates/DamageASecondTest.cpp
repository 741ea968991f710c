#include "cards/estimates/DamageASecond.h"

#include <gtest/gtest.h>

namespace Corvane {

TEST(DamageASecond, TakesNobodyMoreThanHeHas)
{
    Foes crowd;
    crowd.Add(100, 30);
    crowd.Add(1000, 3);
    const auto lossOf = [&](double hit) { return crowd.KillsOf(hit) * crowd.AverageHealth(); };
    EXPECT_NEAR(lossOf(1), 1, 0.01) << "what is small is never in vain";
    EXPECT_LT(lossOf(100), 80);
    EXPECT_GT(lossOf(100), 60);
    EXPECT_NEAR(crowd.KillsOf(1e6), 1, 1e-9);
    EXPECT_NEAR(lossOf(1e6), crowd.AverageHealth(), 1e-9);
    EXPECT_NEAR(crowd.LossOf(500), 4500. / 33, 1e-9) << "30 lose 100, 3 lose 500";
}

} // namespace Corvane
