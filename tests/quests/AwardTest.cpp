/*
 * Checks an achievement that counts days: starting the game is enough to reach its goal of one,
 * and its reward is paid a single time.
 */
#include "TestGame.h"
#include "engine/data/DescribedJson.h"
#include "inventory/items/CurrencySettings.h"
#include "quests/awards/AwardService.h"
#include "quests/system/QuestSystemSettings.h"

namespace Corvane {
namespace {

TEST(Awards, CountTheDayThatBeginsWhenTheGameStartsAndPayForIt)
{
    TestGame game;
    game.Add<QuestSystemVendorSetting>("Today", game.Settings<QuestSystemVendorSettingCollection>());
    auto& days = game.Add<AwardSetting>("Days", game.Settings<AchievementSettingCollection>());
    days.Counts = eng::makeFromJson<GoalSettings>(
        eng::Json::parse(R"({"$type": "CountingGoalSettings", "What": "DayCounted"})"));
    days.Tiers.resize(1);
    days.Tiers[0].Goal = 1;
    days.Tiers[0].Rewards = {{ItemSettingsID(game.Add<CurrencySettings>("Gems")), 5}};
    // A secret award is hidden until it is reached. The day has counted already, so this one
    // shows.
    days.IsSecret = true;
    auto& awards = game.Service<AchievementService>();
    EXPECT_TRUE(awards.CanSomethingBeClaimed());
    EXPECT_FALSE(awards.GetAwards().at(0)->IsHidden()) << "who has done it may know";
    const auto reward = awards.ClaimReward(days);
    ASSERT_TRUE(reward);
    EXPECT_EQ(reward->Rewards.at(0).Count, 5);
    // The tier is paid and there is no other, so a second claim brings nothing.
    EXPECT_FALSE(awards.ClaimReward(days));
}

} // namespace
} // namespace Corvane
