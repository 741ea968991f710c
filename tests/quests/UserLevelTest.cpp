/*
 * Runs UserLevelService against a short experience table, with experience held as an ordinary item
 * in the inventory. Levels follow from the amount claimed, while their rewards wait until
 * ProcessLevelUp is called for them. Both tests set up their items and table through the fixture.
 */
#include "TestGame.h"

#include "inventory/InventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "quests/UserLevelService.h"
#include "quests/UserLevelSettings.h"

namespace Corvane {
namespace {

struct UserLevelTest : testing::Test {
    TestGame game;
    UserLevelSettings& settings = game.Settings<UserLevelSettings>();
    const ItemSettingsID experience{game.Add<CurrencySettings>("experience")},
        coins{game.Add<CurrencySettings>("coins")};

    void SetUp() override
    {
        settings.m_XpItem = experience;
        // Totals, not steps: level 2 begins at 100 and level 3 at 250. The last entry begins no
        // level, so four entries make three levels.
        settings.m_XpToLevelCumulative = {0, 100, 250, 500};
    }
    IInventoryController& Inventory() { return game.Service<InventoryController>(); }
};

TEST_F(UserLevelTest, FollowsFromExperience)
{
    struct Case {
        const char* Why;
        int Experience, Level;
        float Progress;
        int Left;
    };
    // With 175 points level 2 has (175 - 100) / (250 - 100) = 0.5 of its bar and 75 left. Behind
    // the last entry progress runs on past 1, (600 - 250) / 250 = 1.4, but the points left stop at
    // 0.
    const Case cases[] = {
        {"new players", 0, 1, 0, 100},
        {"the last point of level 1", 99, 1, 0.99f, 1},
        {"the first of level 2", 100, 2, 0, 150},
        {"half of it", 175, 2, 0.5f, 75},
        {"the last entry only ends the bar", 600, 3, 1.4f, 0},
    };
    auto& level = game.Service<UserLevelService>();
    int owned = 0;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        // The exchange hands back the old total, so just the difference is claimed: 75 on the way
        // from 100 to 175. The cases must therefore rise.
        Inventory().ClaimReward({{experience, c.Experience - std::exchange(owned, c.Experience)}});
        EXPECT_EQ(level.GetLevel(), c.Level);
        EXPECT_FLOAT_EQ(level.GetLevelProgress(), c.Progress);
        EXPECT_EQ(level.GetXpLeftToNextLevel(), c.Left);
    }
    EXPECT_TRUE(level.ReachedMaxLevel());
    // Leaves 50 points, which is below the 250 where level 3 begins; progress stops at 0 instead
    // of going negative.
    Inventory().Consume({{experience, 550}});
    EXPECT_EQ(level.GetLevel(), 3) << "it never goes down";
    EXPECT_EQ(level.GetLevelProgress(), 0);
}

TEST_F(UserLevelTest, AnnouncesEachLevelWithItsRewards)
{
    settings.m_DefaultRewards = {{coins, 10}};
    settings.m_Rewards.resize(1);
    // Level 3 has rewards of its own, which take the place of the default 10 coins.
    settings.m_Rewards[0].Level = 3;
    settings.m_Rewards[0].Rewards = {{coins, 500}};
    auto& level = game.Service<UserLevelService>();
    EXPECT_FALSE(level.HasLevelToAnnounce());
    // Passes two levels at once. The level is 3 right away, but each call of ProcessLevelUp
    // announces and pays one of them, the lower first.
    Inventory().ClaimReward({{experience, 250}});
    EXPECT_EQ(level.GetLevel(), 3);
    EXPECT_EQ(Inventory().GetItemsCountByID(coins), 0);
    EXPECT_EQ(level.ProcessLevelUp().LevelToAnnounce, 2);
    EXPECT_EQ(Inventory().GetItemsCountByID(coins), 10);
    EXPECT_TRUE(level.HasLevelToAnnounce());
    EXPECT_EQ(level.ProcessLevelUp().Reward.Rewards.at(0).Count, 500);
    EXPECT_FALSE(level.HasLevelToAnnounce());
}

} // namespace
} // namespace Corvane
