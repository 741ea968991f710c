#include "TestGame.h"
#include "engine/data/DescribedJson.h"
#include "inventory/items/CurrencySettings.h"
#include "quests/awards/AchievementService.h"

namespace Corvane {
namespace {

/// An award with tiers of 10 and 50, and how its claims go on as the count rises.
struct Awards : testing::Test {
    struct Step {
        const char* Why;
        int Count; // in all
        int Claims; // that this allows, one after the other
        eng::Int2 Progress; // afterwards
    };
    void Play(const char* counts, bool isOneTime, std::initializer_list<Step> steps)
    {
        TestGame game;
        auto& setting = game.Add<AwardSetting>("Award", game.Settings<AchievementSettingCollection>());
        setting.Counts = eng::makeFromJson<GoalSettings>(eng::Json::parse(counts));
        setting.IsOneTime = isOneTime;
        const ItemList reward{{ItemSettingsID(game.Add<CurrencySettings>("Gems")), 1}};
        setting.Tiers = {{10, reward}, {50, reward}};
        auto& service = game.Service<AchievementService>();
        auto& award = game.UserData<AchievementUserData>().AD.front();
        for (const Step& step : steps) {
            SCOPED_TRACE(step.Why);
            award.SetProgress(step.Count);
            int claims = 0;
            while (claims < 9 && service.ClaimReward(setting))
                ++claims;
            EXPECT_EQ(claims, step.Claims);
            EXPECT_EQ(award.GetCurrentProgress(), step.Progress);
        }
    }
};

constexpr const char* Deeds = R"({"$type": "CountingGoalSettings", "What": "BattleWon"})";
constexpr const char* Level = R"({"$type": "MeasuringGoalSettings", "What": "PlayerLevel"})";

TEST_F(Awards, CountDeedsAnewForEachTierAndRepeatTheLast)
{
    Play(Deeds, false,
        {{"one is missing", 9, 0, {9, 10}}, {"the first tier", 10, 1, {0, 50}},
            {"one is missing", 59, 0, {49, 50}}, {"the last tier", 60, 1, {0, 50}},
            {"and twice more", 165, 2, {5, 50}}});
}

TEST_F(Awards, MeasureValuesAgainstTheTierItself)
{
    Play(Level, false,
        {{"both tiers at once", 52, 2, {2, 50}}, {"not twice the last", 99, 0, {49, 50}},
            {"twice", 100, 1, {0, 50}}});
}

TEST_F(Awards, EndWithTheLastTierIfTheyComeOnce)
{
    Play(Deeds, true, {{"both tiers", 60, 2, {0, 50}}, {"it is over", 500, 0, {0, 50}}});
}

} // namespace
} // namespace Corvane
