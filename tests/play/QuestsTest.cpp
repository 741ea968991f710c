#include "battle/run/StagePlayer.h"
#include "engine/data/DescribedJson.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "quests/goals/GoalSettings.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

TEST(PlayQuests, FillInBattleAndPayAfterARestart)
{
    StagePlayer player;
    const auto settle = [&](const char* scenery) {
        player.WaitUntil(
            [&] {
                return player.Scenery() == scenery && player.Service<ISceneryService>().IsTopSceneryReady();
            },
            scenery);
        player.Wait(0.6);
    };
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("Quests")) << "one thing after the other";
    player.HasWon(3);
    player.Tap("Quests");
    settle("Quests");
    player.Tap("Go");
    settle("Hub");
    EXPECT_TRUE(player.Sees("Pointer"));
    player.Begin();
    player.PlayToTheEnd([&] { player.AnswerScreens(); });
    player.CloseGame();
    player.OpenGame();
    settle("Hub");

    const auto coins = [&] {
        return player.Service<IInventoryController>().GetItemsCountByID(
            SettingsManager::Get<ItemSettingsCollection>()->CoinID);
    };
    const int before = coins();
    player.Tap("Quests");
    settle("Quests");
    player.Tap("Story");
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("1/1"));
    player.Tap("Claim");
    player.Wait(0.5);
    EXPECT_EQ(coins(), before + 100);
    EXPECT_TRUE(player.Sees("+100")) << "no window to close";
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayQuests, LeadStepByStepUntilThePlayerGoesElsewhere)
{
    Player player;
    const auto goesTo = [&](const char* scenery) {
        player.WaitUntil(
            [&] {
                return player.Scenery() == scenery && player.Service<ISceneryService>().IsTopSceneryReady();
            },
            scenery);
        player.Wait(0.5);
    };
    goesTo("Hub");
    const auto way = Named<QuestNavigationSettingId>("Quests/Navigation/Castle");
    auto& navigation = player.Service<IQuestNavigationService>();
    navigation.Navigate(way);
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("Pointer"));
    player.Tap("Castle");
    goesTo("Castle");
    EXPECT_TRUE(player.Sees("Pointer")) << "at what to press here";
    player.Tap("Back");
    goesTo("Hub");
    EXPECT_FALSE(player.Sees("Pointer"));

    navigation.Navigate(way);
    player.Wait(0.5);
    player.Tap("Options");
    goesTo("Options");
    player.Tap("Close");
    goesTo("Hub");
    player.Tap("Castle");
    goesTo("Castle");
    EXPECT_FALSE(player.Sees("Pointer")) << "the way was left";
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayQuests, KnowWhatANewPlayerHas)
{
    const Player player;
    const std::pair<const char*, int> goals[] = {
        {R"("PlayerLevel")", 1},
        {R"("CastleLevel")", 1},
        {R"("GearLevel", "Slot": "Ring")", 0},
        {R"("GearAtLevel", "Level": 0)", 6},
        {R"("GearAtLevel", "Level": 1)", 0},
        {R"("HeroesAtLevel", "Level": 2)", 0},
        {R"("GemsInGear", "Slot": "Head")", 0},
        {R"("DaysPlayed", "Vendor": "Quests/Vendors/Chapter 1")", 1},
    };
    for (const auto& [what, expected] : goals) {
        const std::string json = R"({"$type": "MeasuringGoalSettings", "What": )" + std::string(what) + "}";
        const auto goal = eng::makeFromJson<GoalSettings>(eng::Json::parse(json));
        EXPECT_EQ(goal->OnActivate(0, player.Root->GetContext()), expected) << what;
    }
}

} // namespace
} // namespace Corvane
