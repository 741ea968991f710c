/*
 * Checks the small rules of units, talents and rarities at their edges. Upgrades and prices are
 * looked up by level, and levels outside the range must still give a usable answer. The first two
 * tests work on bare objects, while talents and rarities refer to other settings and so need a
 * TestGame to register them.
 */
#include "Reports.h"
#include "TestGame.h"

#include "abilities/attributes/SetupAttributeSettings.h"
#include "cards/BaseUnitSetting.h"
#include "inventory/GameRaritySetting.h"

namespace Corvane {
namespace {

TEST(AttributeUpgrade, FollowsItsBehaviourFromLevelToLevel)
{
    using enum AttrOverrideBehaviour;
    struct Case {
        const char* Why;
        AttrOverrideBehaviour Behaviour;
        int Level;
        double Value;
    };
    // The base is 10. Calculated behaviours count steps from level 1: at level 5, 10 + 4 * 0.5 =
    // 12, or 10 + 4 * 0.5 * 10 = 30. Lists use the level as an index from 0, so level 1 reads 3
    // and level 7 stays at the last value, 4.
    const Case cases[] = {
        {"nothing is added at level 1", AddPerLevel, 1, 10},
        {"below it neither", AddPerLevel, -2, 10},
        {"four steps to level 5", AddPerLevel, 5, 12},
        {"a share of the base for each step", MultiplyCalculated, 5, 30},
        {"lists go by the level itself", Override, 1, 3},
        {"and their last value goes on", Override, 7, 4},
        {"from their first one", Additive, 0, 12},
        {"times the base", Multiply, 2, 40},
    };
    for (const Case& c : cases) {
        AttributeUpgrade upgrade;
        upgrade.Behaviour = c.Behaviour;
        upgrade.CalculatedValue = 0.5;
        upgrade.ValuesPerLevel = {2, 3, 4};
        EXPECT_EQ(upgrade.Apply(c.Level, 10), c.Value) << c.Why;
    }
}

TEST(BaseUnitSetting, PricesStepsBetweenTheFirstAndTheLast)
{
    BaseUnitSetting unit;
    EXPECT_EQ(unit.GetPriceData(1), nullptr);
    unit.m_UpgradePriceData.resize(3);
    // Each step stores its own index, so the price found tells which step was chosen.
    for (int i = 0; i < 3; ++i)
        unit.m_UpgradePriceData[static_cast<size_t>(i)].PuzzleRequired = i;
    const std::pair<int, int> steps[] = {{-4, 0}, {1, 0}, {2, 1}, {3, 2}, {9, 2}};
    for (const auto& [level, step] : steps)
        EXPECT_EQ(unit.GetPriceData(level)->PuzzleRequired, step) << level;
    const std::pair<int, bool> ends[] = {{2, false}, {3, true}, {4, true}}; // the last by another version
    for (const auto& [level, isLast] : ends)
        EXPECT_EQ(unit.ReachedMaxLevel(level), isLast) << level;
}

TEST(Talent, ListsItsAttributesWithoutATextOfItsOwn)
{
    TestGame game;
    Talent talent;
    talent.Attributes.resize(2);
    for (ItemAttribute& attribute : talent.Attributes)
        attribute.Sid = game.Add<SetupAttributeSettings>("power");
    talent.Attributes[0].V = 12;
    talent.Attributes[1].V = -3;
    // Replaces the name of both attributes; the sign is written for gains as well as losses.
    talent.AttributeLabelOverride = "Strength";
    EXPECT_EQ(talent.GetDescription(), "Strength +12\nStrength -3");
}

TEST(GameRaritySetting, KnowsWhoIsBetterEvenInACircle)
{
    TestGame game;
    auto& common = game.Add<GameRaritySetting>("common");
    auto& rare = game.Add<GameRaritySetting>("rare");
    auto& stranger = game.Add<GameRaritySetting>("stranger");
    common.NextRarityId = rare;
    // True when the argument is the same rarity or can be reached through NextRarityId, so it is
    // the argument that is the better one.
    EXPECT_TRUE(common.IsRarityBetter(rare));
    EXPECT_TRUE(common.IsRarityBetter(common));
    EXPECT_FALSE(rare.IsRarityBetter(common));
    rare.NextRarityId = common;
    // With common and rare pointing at each other the chain has no end, so the search must notice
    // the circle to return at all.
    EXPECT_FALSE(common.IsRarityBetter(stranger));
}

} // namespace
} // namespace Corvane
