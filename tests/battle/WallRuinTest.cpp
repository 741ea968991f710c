/*
 * Checks how many stages of the wall are broken as its health falls and rises. Each step changes
 * the health directly and then lets time pass, because stages break one after the other and lag
 * behind the health.
 */
#include "battle/GameplayCommonSetting.h"
#include "battle/TestRange.h"
#include "battle/agents/wall/WallDefendedBase.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(WallRuin, BreakOneAfterTheOtherAndStandAgainWhenMended)
{
    TestRange range;
    auto& wall = range.Service<WallDefendedBase>();
    const ResourceGroupId& health = SettingsManager::Get<GameplayCommonSetting>()->HealthResourceGroupId;
    struct Case {
        const char* Why;
        double Change; // share of the full health
        double Seconds;
        int Broken;
    };
    // The shares left are 0.8, 0.4, 0.4, 0.6, 1 and 0. Adding 0.5 to 0.6 would make 1.1, so the
    // last -1 empties the wall only if health stops at its maximum.
    const Case cases[] = {
        {"a scratch", -0.2, 1, 0},
        {"two stages at once: the first is seen first", -0.4, 0.1, 1},
        {"then the second", 0, 0.6, 2},
        {"half mended", 0.2, 0.1, 1},
        {"whole", 0.5, 0.1, 0},
        {"nothing left: it falls", -1, 2.1, 4},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        wall.AttackActionAgent().DirectResourceEffect(
            health, c.Change * static_cast<double>(wall.GetMaxHealth()));
        range.Advance(c.Seconds);
        EXPECT_EQ(wall.GetBrokenStages(), c.Broken);
    }
}

TEST(WallRuin, AnIgnoredHitMendsNothing)
{
    TestRange range;
    auto& wall = range.Service<WallDefendedBase>();
    struct Enemies : eng::Thing {
        void Move(eng::Vec3) { ++Moved; }
        int Moved = 0;
    } enemies;
    wall.StageHealed.add({&enemies, &Enemies::Move});
    const auto hit = [&](double health) {
        wall.AttackActionAgent().DirectResourceEffect(
            SettingsManager::Get<GameplayCommonSetting>()->HealthResourceGroupId, health);
        range.Advance(1);
        EXPECT_EQ(wall.GetBrokenStages(), 1);
    };
    hit(-0.25 * static_cast<double>(wall.GetMaxHealth())); // just enough for the first stage
    // A hit of 0 changes no health, so the stage stays broken and `StageHealed` must not fire;
    // `Moved` would count it.
    hit(0);
    EXPECT_EQ(enemies.Moved, 0);
}

} // namespace
} // namespace Corvane
