#include "battle/run/StagePlayer.h"
#include "designer/GameData.h"
#include "engine/data/DescribedJson.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "quests/Deeds.h"
#include "quests/goals/GoalSettings.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "quests/system/QuestSystemService.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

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
    player.Tap("Back");
    goesTo("Hub");

    auto& inventory = player.Service<IInventoryController>();
    const ItemSettingsID coins = SettingsManager::Get<ItemSettingsCollection>()->CoinID;
    inventory.Consume({{coins, inventory.GetItemsCountByID(coins)}});
    navigation.Navigate(way);
    player.Wait(0.5);
    player.Tap("Castle");
    goesTo("Castle");
    EXPECT_FALSE(player.Sees("Pointer")) << "at a price that can't be paid";
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayQuests, LeadToPagesThatEndWhereThePlayerWas)
{
    Player player;
    player.ComeTo("Hub");
    for (const char* tab : {"Shop", "Cards"}) {
        player.Tap(std::string("Tabs > ") + tab);
        player.ComeTo(tab);
    }
    player.Tap("Tabs > Home");
    player.ComeTo("Hub");
    player.Service<IQuestNavigationService>().Navigate(
        Named<QuestNavigationSettingId>("Quests/Navigation/Cards"));
    player.ComeTo("Cards");
    player.PressBack();
    player.Wait(1);
    EXPECT_EQ(player.Scenery(), "Hub") << "not what came before an earlier visit";
}

TEST(PlayQuests, AreClaimedTogetherUnderAllTabs)
{
    Player player;
    player.ComeTo("Hub");
    player.HasWon(6);
    player.Wait(2); // quests open once a second
    const auto& quests = player.Service<QuestSystemService>();
    Messages::Publish(DEED_DONE, Deed{DeedKind::BattleWon, {}, 50});
    for (const char* vendor : {"Quests/Vendors/Today", "Quests/Vendors/This Week"})
        ASSERT_GT(quests.GetVendor(Named<QuestSystemVendorSettingId>(vendor)).GetClaimableCount(), 0);
    player.Tap("Quests");
    player.ComeTo("Quests");
    const float top = player.PixelOf("Claim").y;
    player.Tap("Claim all");
    player.Wait(0.5);
    EXPECT_EQ(quests.GetClaimableCount(), 0);
    EXPECT_FALSE(player.Sees("Claim all"));
    player.WaitUntil(
        [&] {
            if (player.Sees("Go on")) // after the chests
                player.Tap("Go on");
            return player.Scenery() == "Quests";
        },
        "the list");
    player.Wait(0.5);
    EXPECT_NEAR(player.PixelOf("Go").y, top, 1) << "what is left to do comes first";
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayQuests, StayInTheirPlacesUnderAFinger)
{
    Player player;
    player.ComeTo("Hub");
    player.HasWon(6);
    player.Wait(2); // quests open once a second
    Messages::Publish(DEED_DONE, Deed{DeedKind::BattleWon, {}, 50});
    player.Tap("Quests");
    player.ComeTo("Quests");
    const eng::Vec2 first = player.PixelOf("Claim");
    for (int tap = 0; tap < 10; ++tap) {
        player.Tap(first);
        player.Wait(1);
    }
    EXPECT_EQ(player.Scenery(), "Quests") << "no other button has come there";
}

TEST(PlayQuests, LeadNobodyAwayWhoTapsTwice)
{
    Player player;
    player.ComeTo("Hub");
    player.HasWon(6);
    player.Wait(2); // quests open once a second
    for (const Quest& quest : player.Context().UserData<QuestUserData>().Quests())
        player.Service<QuestSystemService>().ClaimReward(quest.SettingsId());
    const auto tapTwice = [&player](eng::Vec2 place) {
        player.Tap(place);
        player.Wait(0.15);
        player.Tap(place);
        player.Wait(1);
    };
    Messages::Publish(DEED_DONE, Deed{DeedKind::CardChosen, {}, 5}); // of the first chapter
    player.Tap("Quests");
    player.ComeTo("Quests");
    player.Tap("Story");
    player.Wait(0.5);
    tapTwice(player.PixelOf("Claim"));
    EXPECT_EQ(player.Scenery(), "Quests") << "the next one has come to its place";
    player.Tap("Back");
    player.ComeTo("Hub");
    Messages::Publish(DEED_DONE, Deed{DeedKind::EnemyDefeatedByHand, {}, 50});
    player.Wait(0.5);
    tapTwice(player.PixelOf("nextQuest > Quest"));
    EXPECT_EQ(player.Scenery(), "Hub");
}

TEST(PlayQuests, BeginWithWhatIsReadyOnEachVisit)
{
    Player player;
    player.ComeTo("Hub");
    player.HasWon(6);
    player.Wait(2); // quests open once a second
    player.Tap("Quests");
    player.ComeTo("Quests");
    player.Tap("Today");
    player.Wait(0.5);
    const float top = player.PixelOf("Go").y;
    player.Service<IQuestNavigationService>().Navigate(
        Named<QuestNavigationSettingId>("Quests/Navigation/Cards"));
    player.ComeTo("Cards");
    player.Tap("Tabs > Home");
    player.ComeTo("Hub");
    Messages::Publish(DEED_DONE, Deed{DeedKind::CardChosen, {}, 12});
    player.Tap("Quests");
    player.ComeTo("Quests");
    player.Wait(0.5);
    EXPECT_NEAR(player.PixelOf("Claim").y, top, 1) << "the list was left for another page, and not closed";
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

/// Whoever begins on a Friday, or stays away too long, isn't told of days that he can't reach any more.
TEST(PlayQuests, AskForFourDaysWhileTheWeekHasThem)
{
    struct Case {
        const char* Why;
        std::vector<int> Days; // of January 2027, whose 4th is a Monday
        bool IsAsked;
    };
    const Case cases[] = {
        {"Thursday to Sunday are four days", {7}, true},
        {"three are left", {8}, false},
        {"two and two more", {4, 8}, true},
        {"two and only one more", {4, 9}, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        Player player(Player::Phone{.Date = {2027, 1, c.Days.front(), 12}});
        player.ComeTo("Hub");
        player.HasWon(4);
        for (const int day : c.Days) {
            player.Service<ITimeService>().SetServerTimeUtc({2027, 1, day, 13});
            player.Wait(2); // quests open once a second
        }
        player.CloseGame(); // what has opened stays open until then
        player.OpenGame();
        player.ComeTo("Hub");
        player.Wait(2);
        ASSERT_EQ(player.Service<ITimeService>().Now().day(), c.Days.back());
        const auto week = Named<QuestSystemVendorSettingId>("Quests/Vendors/This Week");
        const auto quests = player.Service<QuestSystemService>().GetVendor(week).GetQuests();
        EXPECT_FALSE(quests.empty());
        const auto days = Named<QuestSettingsId>("Quests/Groups/Days This Week/Come Back");
        EXPECT_EQ(std::ranges::count(quests, days, &Quest::SettingsId), c.IsAsked);
    }
}

} // namespace
} // namespace Corvane
