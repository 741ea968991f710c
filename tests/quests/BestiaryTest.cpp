/*
 * Checks the rewards for killed enemies, from the kill message to the claim. The fixture sets up
 * three ladders: a general one, one for the class of bosses, and an empty one for a single enemy.
 * The tests send kills and ask the service what can be claimed, what comes next and whom the
 * player has met.
 */
#include "TestGame.h"
#include "battle/BattleMessages.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/CurrencySettings.h"
#include "quests/bestiary/BestiaryData.h"
#include "quests/bestiary/BestiarySetting.h"
#include "quests/bestiary/IBestiaryService.h"

namespace Corvane {
namespace {

struct Bestiary : testing::Test {
    Bestiary()
    {
        // Serves as a pattern: each tier copies it and the general ones change just the goal.
        Reward.Goal = 1;
        Reward.Rewards = {{ItemSettingsID(Game.Add<CurrencySettings>("Coins")), 60}};
        auto& setting = Game.Settings<BestiarySetting>();
        for (const int goal : {10, 25}) {
            setting.m_DTR.push_back(Reward);
            setting.m_DTR.back().Goal = goal;
        }
        EnemyClassReward& bosses = setting.m_ECTR.emplace_back();
        bosses.EnemyClass = EnemyBestiaryClass::Boss;
        bosses.Tiers = {Reward};
        // An entry without tiers takes the place of the general ladder, so 50 kills of Hidden earn
        // nothing.
        setting.m_ETR.emplace_back().EnemyId = Hidden;
        Boss.BestiaryClass = EnemyBestiaryClass::Boss;
    }
    void Kill(const EnemySettingId& enemy, int count)
    {
        Game.Start();
        for (int i = 0; i < count; ++i)
            Messages::Publish(BattleMessages::ENEMY_KILLED, enemy, 0, false);
    }
    IBestiaryService& Service() { return Game.Service<IBestiaryService>(); }

    // Game stands first because the enemies below are added to it while the members are built.
    TestGame Game;
    RewardStep Reward;
    EnemySetting& Grunt = Game.Add<EnemySetting>("Grunt");
    EnemySetting& Boss = Game.Add<EnemySetting>("Boss");
    EnemySetting& Hidden = Game.Add<EnemySetting>("Hidden"); // has no tiers
};

// Goals add up: the second tier of 25 is reached at 10 + 25 = 35 kills. After 9 + 31 = 40 kills
// the first claim moves the goal to 35, and the next one succeeds without another kill. A goal of
// -1 means that the ladder is done.
TEST_F(Bestiary, RewardsOneTierAfterTheOther)
{
    struct Step {
        const char* Why;
        int Kills;
        bool Claims;
        int Goal; // of all kills, afterwards
    };
    const Step steps[] = {
        {"nothing yet", 0, false, 10},
        {"one is missing", 9, false, 10},
        {"more than enough: the others count on", 31, true, 35},
        {"enough for the last one, too", 0, true, -1},
        {"there is none after it", 100, false, -1},
    };
    for (const Step& step : steps) {
        SCOPED_TRACE(step.Why);
        Kill(Grunt, step.Kills);
        EXPECT_EQ(Service().CanSomethingBeClaimed(EnemyBestiaryClass::None), step.Claims);
        EXPECT_EQ(Service().ClaimReward(Grunt).has_value(), step.Claims);
        EXPECT_EQ(Service().GetProgress(Grunt).Goal, step.Goal);
    }
}

TEST_F(Bestiary, KnowsTheLaddersOfKindsAndClasses)
{
    Kill(Hidden, 50);
    EXPECT_FALSE(Service().ClaimReward(Hidden));
    Kill(Boss, 1);
    EXPECT_FALSE(Service().CanSomethingBeClaimed(EnemyBestiaryClass::Elite));
    EXPECT_TRUE(Service().CanSomethingBeClaimed(EnemyBestiaryClass::Boss));
    // Enemies are listed in the order of their first kill, so Boss comes second, at index 1.
    ASSERT_EQ(Service().GetDiscoveredEnemyCount(), 2);
    EXPECT_EQ(Service().GetDiscoveredByIndex(1), EnemySettingId(Boss));
}

// The flag for an opened bestiary is carried over, while the list of enemies begins empty.
TEST_F(Bestiary, StartsAnewFromOldSaves)
{
    BestiaryData old;
    old.m_Opened = true;
    BestiaryDataV2 data;
    data.MigrateData(old);
    EXPECT_TRUE(data.WasOpened());
    EXPECT_TRUE(data.GetEnemies().empty());
}

} // namespace
} // namespace Corvane
