#include "abilities/attributes/DesignTables.h"

#include <gtest/gtest.h>

#include <cmath>

namespace Corvane {
namespace {

/// Worked out by hand, at edges of rounding and at the ends of each formula.
TEST(DesignMath, GivesTheNumbersOfTheTables)
{
    using Math = DesignTables;
    EXPECT_EQ(Math::GetItemXP(1, 1, 1), 100);
    EXPECT_EQ(Math::GetItemXP(10, 2, 0.5f), 2511); // 100 * 25.1188...
    EXPECT_EQ(Math::GetItemXPToLevel(100, 1, 1), 1);
    EXPECT_EQ(Math::GetItemXPToLevel(2511, 1, 1), 10) << "the lost fraction doesn't cost a level";
    EXPECT_EQ(Math::GetLevelFromPower(24), 1); // 9.68 - 9
    EXPECT_DOUBLE_EQ(Math::GetUserLevelPower(1), 10);
    EXPECT_EQ(Math::GetManaAndHealth(1), 25); // 10 ^ 1.4
    EXPECT_EQ(Math::GetEnemyHealth(8), 125); // 10 ^ 2.1
    EXPECT_EQ(Math::GetEnemyLevelFromHealth(200), 8); // 10 ^ 2.3 = 199.5
    EXPECT_EQ(Math::GetRequiredAttributeLevel(0), 5);
    EXPECT_EQ(Math::GetRequiredAttributeLevels(4).First, 10);
    EXPECT_EQ(Math::GetRequiredAttributeLevels(4).End, 16);
    EXPECT_EQ(Math::GetDmgReduction(7, 18), 0);
    EXPECT_NEAR(Math::GetDmgReduction(1, 34), 0.85 * (1 - std::exp(-0.68)), 1e-9);
    EXPECT_NEAR(Math::GetDmgReduction(1, 1e9), 0.85, 1e-9);
    EXPECT_EQ(Math::GetEnemyLevel(1), 0);
    EXPECT_EQ(Math::GetEnemyLevel(3), 3);
    EXPECT_DOUBLE_EQ(Math::BetBodyValue(4, BodyMathEquationType::PlayerArmor), 8);
    EXPECT_EQ(Math::GetPropertyLevelXPs(1, PropertyLevelEquationType::PlayerLevel), 10);
    EXPECT_EQ(Math::GetPropertyLevelXPs(2, PropertyLevelEquationType::PlayerLevel), 65); // 64.98
}

} // namespace
} // namespace Corvane
