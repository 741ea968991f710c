/*
 * Checks quests from the messages that count for them to the rewards they pay. The fixture builds
 * a vendor with one group, and the tests add quests with goals written as JSON, then publish
 * kills, wins and purchases or move the clock. Much of it is about time and change: what a new day
 * resets, what a battle or a closed vendor delays, and what happens to saved quests when the
 * settings differ. Quests are added before the game starts, as the first kill or service call
 * works with what is there.
 */
#include "TestGame.h"
#include "battle/BattleMessages.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/run/BattleCombatTotals.h"
#include "battle/run/MatchData.h"
#include "cards/CardMessages.h"
#include "castle/campaign/CampaignMessages.h"
#include "engine/data/DescribedJson.h"
#include "framework/GameMessageChannels.h"
#include "inventory/IInventoryController.h"
#include "quests/IUserLevelData.h"
#include "quests/system/QuestSystemService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

// Lets the tests write JSON with single quotes instead of escaped ones. All of them are replaced,
// so a text in it can't contain an apostrophe.
template <class T> std::unique_ptr<T> Read(std::string text)
{
    std::ranges::replace(text, '\'', '"');
    return eng::makeFromJson<T>(eng::Json::parse(text));
}

/// A vendor whose quests end each midnight; 20 and 50 medals earn coins.
struct Quests : testing::Test {
    Quests()
    {
        Group.InventorySource = {"quest", "test"};
        Vendor.QuestGroups = {Group};
        Vendor.TimeCondition = Read<Condition>("{'$type': 'ConditionTimeTodayStartOfDay'}");
        Vendor.BigRewardCurrency = Medals;
        // The step at 20 medals pays 200 coins, the one at 50 pays 500.
        for (const int count : {20, 50}) {
            RewardStep& step = Vendor.Rewards.emplace_back();
            step.Goal = count;
            step.Rewards = {{ItemSettingsID(Coins), count * 10}};
        }
    }
    // Each quest pays 30 medals: one claim passes the step at 20 and stays below the one at 50.
    // Quests are listed in the order in which they are added.
    QuestSettings& Add(const char* name, std::initializer_list<const char*> goals)
    {
        auto& quest = Game.Add<QuestSettings>(name, Group);
        for (const char* goal : goals)
            quest.Goals.push_back(Read<GoalSettings>(goal));
        quest.Rewards = {{ItemSettingsID(Medals), 30}};
        return quest;
    }
    QuestVendor& Service() { return Game.Service<QuestSystemService>().GetVendor(Vendor); }
    // Asks the service anew on each call, so it follows a reset, and throws if the vendor shows no
    // quest.
    const Quest& First() { return *Service().GetQuests().at(0); }
    // All kills of one call carry the attack number 1 and count as not aimed by the player.
    void Kill(const EnemySettingId& enemy, int count)
    {
        Game.Start();
        for (int i = 0; i < count; ++i)
            Messages::Publish(BattleMessages::ENEMY_KILLED, enemy, 1, false);
    }
    // Moves the server's clock, then lets the game run for five seconds so that it notices the new
    // time.
    void Sleep(double days)
    {
        auto& time = Game.Service<ITimeService>();
        time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(days));
        Game.Advance(5);
    }
    int Has(const CurrencySettings& item)
    {
        return Game.Service<IInventoryController>().GetItemsCountByID(ItemSettingsID(item));
    }

    // Has to stay the first member, since all the others are added to it while they are built.
    TestGame Game;
    CurrencySettings& Medals = Game.Add<CurrencySettings>("Medals");
    CurrencySettings& Coins = Game.Add<CurrencySettings>("Coins");
    EnemySetting& Grunt = Game.Add<EnemySetting>("Grunt");
    EnemySetting& Archer = Game.Add<EnemySetting>("Archer");
    QuestSystemGroupSetting& Group = Game.Add<QuestSystemGroupSetting>("Group");
    QuestSystemVendorSetting& Vendor
        = Game.Add<QuestSystemVendorSetting>("Vendor", Game.Settings<QuestSystemVendorSettingCollection>());
};

// All quests watch the same deeds, and each case names what its goal should have counted in the
// end. The coins come to 70 + 5 = 75 earned and 30 + 45 = 75 spent. A goal stops at its target, so
// with 40 it shows 40/40, and that is the one finished quest which "the others of its group"
// counts.
TEST_F(Quests, CountWhatTheirGoalsAskFor)
{
    auto& field = Game.Add<StageSetting>("Field");
    auto& forest = Game.Add<StageSetting>("Forest");
    auto& castles = Game.Settings<CastleSettingCollection>();
    Game.Add<CastleSetting>("Main", castles).Stages = {field, forest};
    struct Case {
        const char* Why;
        std::string Goal;
        const char* Progress; // after the deeds below
    };
    const Case cases[] = {
        {"any enemy", "'What': 'EnemyDefeated', 'Count': 9", "5/9"},
        {"one kind", "'What': 'EnemyDefeated', 'Of': ['" + Archer.GetId() + "'], 'Count': 9", "2/9"},
        {"or another",
            "'What': 'EnemyDefeated', 'Of': ['" + Archer.GetId() + "', '" + Grunt.GetId() + "'], 'Count': 9",
            "5/9"},
        {"only what the player aimed at", "'What': 'EnemyDefeatedByHand', 'Count': 9", "1/9"},
        {"any stage", "'What': 'StageWon', 'Count': 9", "2/9"},
        {"one stage", "'What': 'StageWon', 'Of': ['" + field.GetId() + "'], 'Count': 9", "1/9"},
        {"a whole wall", "'What': 'StageWon', 'WallFrom': 1, 'Count': 9", "1/9"},
        {"a wall that suffered", "'What': 'StageWon', 'WallBelow': 1, 'Count': 9", "1/9"},
        {"a race", "'What': 'EnemyDefeated', 'Race': 'Undead', 'Count': 9", "3/9"},
        {"three at once", "'What': 'EnemyDefeated', 'AtOnce': 3, 'Count': 9", "1/9"},
        {"amounts", "'What': 'ItemEarned', 'Of': ['" + Coins.GetId() + "'], 'Count': 99", "75/99"},
        {"spent, down to the last one", "'What': 'ItemSpent', 'Of': ['" + Coins.GetId() + "'], 'Count': 99",
            "75/99"},
        {"more than enough", "'What': 'ItemEarned', 'Of': ['" + Coins.GetId() + "'], 'Count': 40", "40/40"},
        {"only what is a currency", "'What': 'ItemSpent', 'Category': 1, 'Count': 99", "75/99"},
        {"the deepest floor, not how many", "'What': 'DungeonFloorWon', 'Farthest': true, 'Count': 9", "4/9"},
        {"the others of its group", "'What': 'QuestDone', 'With': ['" + Group.GetId() + "'], 'Count': 40",
            "1/40"},
        {"nothing of it", "'What': 'CastleUpgraded'", "0/1"},
    };
    // The string is a temporary that lives until the call returns, which is enough because Add
    // reads the goal at once.
    for (const Case& c : cases)
        Add(c.Why, {("{'$type': 'CountingGoalSettings', " + c.Goal + "}").c_str()});

    Grunt.Race = EnemyRace::Undead;
    Kill(Grunt, 3); // all by one attack
    // The next Kill uses the number 1 again. Without the end of the battle in between, the archer
    // would look like a fourth victim of the same attack.
    Messages::Publish(GameMessageChannels::GAMEPLAY_END); // attacks are numbered anew
    Kill(Archer, 1);
    // The one kill that the player aimed at, with a number of its own.
    Messages::Publish(BattleMessages::ENEMY_KILLED, Archer, 7, true);
    // The last value is what is left of the wall: 0.99 counts as below 1, and the full 1 of the
    // next stage as a whole wall.
    Messages::Publish(CampaignMessages::FINISH_STAGE, field, false, 0.99f);
    Messages::Publish(CampaignMessages::FINISH_STAGE, forest, true, 1.f);
    auto& inventory = Game.Service<IInventoryController>();
    inventory.ClaimReward({{ItemSettingsID(Coins), 70}});
    inventory.Consume({{ItemSettingsID(Coins), 30}});
    inventory.ClaimReward({{ItemSettingsID(Coins), 5}});
    inventory.Consume({{ItemSettingsID(Coins), 45}});
    // The lower floor comes second, to show that it neither adds to the 4 nor replaces it.
    for (const int floor : {4, 2}) {
        Deed won{DeedKind::DungeonFloorWon};
        won.Reached = floor;
        Messages::Publish(DEED_DONE, won);
    }

    const std::vector<const Quest*> quests = Service().GetQuests();
    // The loop pairs quests and cases by index, so their numbers must agree before it starts.
    ASSERT_EQ(quests.size(), std::size(cases));
    for (size_t i = 0; i < quests.size(); ++i) {
        const GoalData& goal = quests[i]->Goals().front();
        EXPECT_EQ(std::to_string(goal.Count) + "/" + std::to_string(goal.Target), cases[i].Progress)
            << cases[i].Why;
    }
}

// Five kills fill the first goal of 3 and the second is still empty, so the progress is the mean
// of 1 and 0. The quest can be claimed after the won battle, and once only.
TEST_F(Quests, PayOnceAndOnlyWhenAllGoalsAreReached)
{
    Add("Hunt",
        {"{'$type': 'CountingGoalSettings', 'ID': 'AAAAAAAAAAAAAAAAAAAAAA', 'What': 'EnemyDefeated', "
         "'Count': 3}",
            "{'$type': 'CountingGoalSettings', 'ID': 'BBBBBBBBBBBBBBBBBBBBBA', 'What': 'BattleWon'}"});
    Kill(Grunt, 5);
    EXPECT_FALSE(Service().ClaimReward(First().SettingsId()));
    EXPECT_FLOAT_EQ(First().Progress(), 0.5f);
    Messages::Publish(BattleMessages::GameplayBattleCompleted, MatchData(), true, BattleCombatTotals{});
    auto& all = Game.Service<QuestSystemService>();
    EXPECT_EQ(all.GetClaimableCount(), 1);
    // Belonging to an event takes the vendor out of the common count, but its quests can still be
    // claimed.
    Vendor.IsPartOfEvent = true;
    EXPECT_EQ(all.GetClaimableCount(), 0) << "the page of the event tells of it";
    EXPECT_TRUE(Service().ClaimReward(First().SettingsId()));
    EXPECT_FALSE(Service().ClaimReward(First().SettingsId()));
    EXPECT_EQ(Has(Medals), 30);

    EXPECT_FALSE(Service().CanClaimBigReward(1)) << "30 of 50 medals";
    // The steps are numbered from 0: the 30 medals reach the one at 20, which pays 20 * 10 coins.
    EXPECT_TRUE(Service().ClaimBigReward(0));
    EXPECT_FALSE(Service().ClaimBigReward(0));
    EXPECT_EQ(Has(Coins), 200);
    EXPECT_EQ(Has(Medals), 30) << "medals aren't spent";
}

// The four kills finish "Once" but leave "Hunt" at 4 of 9. When the settings lower that goal to 5,
// the next kill finishes it too, and the quest that counts the others goes from 1 to 2.
TEST_F(Quests, FollowCorrectionsAndCountTheOthersOfTheirGroup)
{
    const std::string hunt
        = "{'$type': 'CountingGoalSettings', 'What': 'EnemyDefeated', 'FollowsSettings': true, 'Count': ";
    QuestSettings& corrected = Add("Hunt", {(hunt + "9}").c_str()});
    Add("Once", {"{'$type': 'CountingGoalSettings', 'What': 'EnemyDefeated'}"});
    auto& later = Game.Add<QuestSystemGroupSetting>("Later");
    // A group with a condition may stay closed for some players, so its quest is left out of the
    // target.
    later.ActivationCondition = Read<Condition>("{'$type': 'ConditionTimeTodayStartOfDay'}");
    Game.Add<QuestSettings>("Dive", later);
    // A count of 0 asks for all the others in the named groups. Of the three quests in Group, that
    // leaves two.
    Add("All",
        {("{'$type': 'CountingGoalSettings', 'What': 'QuestDone', 'With': ['" + Group.GetId() + "', '"
            + later.GetId() + "'], 'Count': 0}")
                .c_str()});
    Kill(Grunt, 4);
    // This reference is read again after FitSettings, which therefore has to leave the saved quest
    // where it is.
    const GoalData& all = Service().GetQuests().back()->Goals().front();
    EXPECT_EQ(all.Count, 1);
    EXPECT_EQ(all.Target, 2) << "neither itself nor what not everybody gets";
    corrected.Goals.front() = Read<GoalSettings>(hunt + "5}");
    Game.UserData<QuestUserData>().FitSettings();
    Kill(Grunt, 1);
    EXPECT_EQ(all.Count, 2);
}

// Each day that follows directly adds one, so two nights lead from 1 to 3. Two days at once leave
// a day without play, and the count starts again at 1.
TEST_F(Quests, KnowForHowManyDaysWithoutAGapSomebodyPlays)
{
    Add("Faithful", {"{'$type': 'CountingGoalSettings', 'What': 'DayPlayed', 'InARow': true, 'Count': 9}"});
    // Without a period the vendor doesn't begin anew at midnight, which would wipe out the count
    // between the days.
    Vendor.TimeCondition.reset();
    const auto count = [this] { return First().Goals().front().Count; };
    Game.Start();
    EXPECT_EQ(count(), 1);
    Sleep(1);
    Sleep(1);
    EXPECT_EQ(count(), 3);
    Sleep(2);
    EXPECT_EQ(count(), 1);
}

// The vendor opens at level 2, which the player reaches through the battle. Its quests then count
// the whole battle, three kills and a win, but not the kill before it.
TEST_F(Quests, CountAllOfTheBattleThatOpensThem)
{
    Add("Hunt", {"{'$type': 'CountingGoalSettings', 'What': 'EnemyDefeated', 'Count': 9}"});
    Add("Win", {"{'$type': 'CountingGoalSettings', 'What': 'BattleWon', 'Count': 9}"});
    Vendor.ActivationCondition
        = Read<Condition>("{'$type': 'ConditionUserLevel', 'C': 'BiggerEqual', 'L': 2}");
    Kill(Grunt, 1);
    // Marks where the battle begins and ends, and so which deeds belong to it.
    auto& game = Game.Context.Service<GameDependencyManager>();
    game.OnGameplayRunning(true);
    Kill(Grunt, 3);
    Messages::Publish(BattleMessages::GameplayBattleCompleted, MatchData(), true, BattleCombatTotals{});
    game.OnGameplayRunning(false);
    Game.UserData<IUserLevelData>().SetLevel(2);
    // The vendor doesn't open within SetLevel, so the game has to run on for a while.
    Game.Advance(4);
    const std::vector<const Quest*> quests = Service().GetQuests();
    ASSERT_EQ(quests.size(), 2u);
    EXPECT_EQ(quests[0]->Goals().front().Count, 3);
    EXPECT_EQ(quests[1]->Goals().front().Count, 1);
}

// When two vendors are asked together, the quests of the new chapter come first, though it is
// named second. Claimed quests drop out, so "Added" stays within reach until it is claimed as
// well.
TEST_F(Quests, StayWithinReachWhenTheyComeToAnOldChapter)
{
    auto& vendors = Game.Settings<QuestSystemVendorSettingCollection>();
    auto& newGroup = Game.Add<QuestSystemGroupSetting>("New chapter");
    auto& newChapter = Game.Add<QuestSystemVendorSetting>("New", vendors);
    newChapter.QuestGroups = {newGroup};
    const char* hunt = "{'$type': 'CountingGoalSettings', 'What': 'EnemyDefeated', 'Count': 1}";
    const QuestSettingsId old = Add("Old", {hunt}), added = Add("Added", {hunt});
    const QuestSettingsId latest = Game.Add<QuestSettings>("Latest", newGroup);
    Kill(Grunt, 1);
    auto& service = Game.Service<QuestSystemService>();
    const auto shown = [&] {
        std::vector<QuestSettingsId> ids;
        for (const Quest* quest : service.GetQuests({Vendor, newChapter}))
            ids.push_back(quest->SettingsId());
        return ids;
    };
    EXPECT_TRUE(service.ClaimReward(old));
    EXPECT_EQ(shown(), (std::vector{latest, added}));
    EXPECT_TRUE(service.ClaimReward(added));
    EXPECT_EQ(shown(), std::vector{latest});
}

/// An older version of the game has them saved, too: neither lost nor in the way.
TEST_F(Quests, LeaveThoseOfAnotherVersionAlone)
{
    Add("Hunt", {"{'$type': 'CountingGoalSettings', 'What': 'EnemyDefeated'}"});
    // Without steps for medals, claiming the one known quest is enough to finish the vendor.
    Vendor.Rewards.clear();
    auto& saved = Game.UserData<QuestUserData>();
    // Saves a quest under a random id that no setting has, with 5 of 9 counted.
    const auto remember = [&](const QuestSystemGroupSettingId& group) {
        const QuestSettingsId quest(eng::Guid::random());
        saved.Quests().push_back(eng::fromJson<Quest>(
            eng::Json::parse(R"({"m_SettingsId": ")" + quest.toText() + R"(", "m_GroupId": ")"
                + group.toText() + R"(", "m_GoalData": [{"Target": 9, "Count": 5}]})")));
        return quest;
    };
    const QuestSystemVendorSettingId newVendor(eng::Guid::random());
    saved.Vendor(newVendor).UniqueDays = 3;
    Game.Start(); // begins the day
    // One belongs to a group that the vendor has, the other to a group that is unknown here, as is
    // the vendor saved above.
    const QuestSettingsId here = remember(Group),
                          elsewhere = remember(QuestSystemGroupSettingId(eng::Guid::random()));
    saved.FitSettings();
    Kill(Grunt, 1);
    // The unknown quests stay in the save but aren't shown, and the kill doesn't change their 5.
    ASSERT_EQ(Service().GetQuests().size(), 1u);
    EXPECT_TRUE(Service().ClaimReward(First().SettingsId()));
    EXPECT_TRUE(saved.GetVendor(Vendor).IsAllFinished);
    for (const QuestSettingsId& quest : {here, elsewhere})
        EXPECT_EQ(saved.Find(quest)->Goals().at(0).Count, 5);
    EXPECT_EQ(saved.GetVendor(newVendor).UniqueDays, 3);

    // The new day clears the group of the known vendor. Nothing here tells when the unknown group
    // ends, so its quest is kept.
    Sleep(1);
    EXPECT_FALSE(saved.Find(here)) << "its day is over";
    EXPECT_TRUE(saved.Find(elsewhere));
}

// Closing the vendor hides its quests and keeps their state: opened again on the same day, the
// first is still claimed, the second still at 3 of 9, and nothing is paid twice. If midnight
// passes while it is closed, they start again when it opens.
TEST_F(Quests, WaitWhileTheirVendorIsClosed)
{
    Add("Hunt", {"{'$type': 'CountingGoalSettings', 'What': 'EnemyDefeated', 'Count': 1}"});
    Add("Long hunt", {"{'$type': 'CountingGoalSettings', 'What': 'EnemyDefeated', 'Count': 9}"});
    Kill(Grunt, 3);
    EXPECT_TRUE(Service().ClaimReward(First().SettingsId()));
    Vendor.ActivationCondition = std::make_unique<FalseCondition>();
    Game.Advance(4);
    EXPECT_TRUE(Service().GetQuests().empty());
    Vendor.ActivationCondition.reset();
    Game.Advance(4);
    EXPECT_EQ(First().Status(), QuestStatus::Claimed);
    EXPECT_EQ(Service().GetQuests().at(1)->Goals().front().Count, 3);
    EXPECT_EQ(Has(Medals), 30);
    Vendor.ActivationCondition = std::make_unique<FalseCondition>();
    Sleep(1);
    Vendor.ActivationCondition.reset();
    Game.Advance(4);
    EXPECT_EQ(First().Status(), QuestStatus::Ready) << "its day was over meanwhile";
}

/// Without a net the clock goes on from where it stood when the game was closed.
TEST_F(Quests, PayWhatWasDoneByAClockThatWasLate)
{
    Add("Hunt", {"{'$type': 'CountingGoalSettings', 'What': 'EnemyDefeated', 'Count': 1}"});
    for (const int coins : {200, 200}) { // from the first sleep on, the time is known
        Kill(Grunt, 1);
        Sleep(1);
        EXPECT_EQ(Has(Coins), coins);
        EXPECT_EQ(Has(Medals), 0);
    }
}

// A new day resets quests, medals and the claimed steps together. If midnight falls into a battle,
// all that waits until the battle is over.
TEST_F(Quests, BeginAnewWithEachPeriod)
{
    Add("Hunt", {"{'$type': 'CountingGoalSettings', 'What': 'EnemyDefeated', 'Count': 3}"});
    Add("Stay", {"{'$type': 'MeasuringGoalSettings', 'What': 'PlayerLevel', 'Count': 1}"});
    Kill(Grunt, 3);
    Service().ClaimReward(First().SettingsId());
    Service().ClaimBigReward(0);
    const eng::DateTime midnight = Service().GetResetTime();
    // The period ends at the next midnight of the game's own clock.
    EXPECT_EQ(midnight, Game.Service<ITimeService>().Now().date() + eng::TimeSpan::ofDays(1));

    auto& game = Game.Context.Service<GameDependencyManager>();
    game.OnGameplayRunning(true);
    Sleep(1);
    EXPECT_EQ(First().Status(), QuestStatus::Claimed) << "the player is in a battle";
    game.OnGameplayRunning(false);
    Game.Advance(5);
    EXPECT_EQ(First().Status(), QuestStatus::Ready);
    EXPECT_EQ(Has(Medals), 0);
    EXPECT_FALSE(Service().IsBigRewardClaimed(0));

    // A saved reset time of 2000 days ahead would keep the quests from starting anew for years.
    // The vendor has to replace it with the next midnight, one day after the first since a day has
    // passed.
    Game.UserData<QuestUserData>().Vendor(Vendor).ResetTime = midnight + eng::TimeSpan::ofDays(2000);
    Game.Advance(5);
    EXPECT_EQ(Service().GetResetTime(), midnight + eng::TimeSpan::ofDays(1)) << "a clock had run ahead";
}

} // namespace
} // namespace Corvane
