/*
 * Plays the game and checks that deeds turn into rewards. The tests publish deeds and kills as
 * messages, claim by tapping through the screens or straight from the services, and then compare
 * item counts, progress and texts. They share a fixture that owns the player and brings him to the
 * Hub. After a tap that changes the scenery the new one has to settle, or the next tap comes too
 * early.
 */
#include "battle/BattleMessages.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "castle/wall/CastleSkinService.h"
#include "designer/GameData.h"
#include "inventory/IInventoryController.h"
#include "play/Player.h"
#include "quests/Deeds.h"
#include "quests/UserLevelSettings.h"
#include "quests/awards/AwardService.h"
#include "quests/bestiary/IBestiaryService.h"
#include "quests/system/QuestUserData.h"
#include "settings/SettingsManager.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/IStandsFor.h"
#include "ui/screens/ScreenView.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

struct PlayAwards : testing::Test {
    PlayAwards()
    {
        Settle("Hub");
        player.HasWon(6);
    }
    void Settle(const char* scenery)
    {
        player.WaitUntil(
            [&] {
                return player.Scenery() == scenery && player.Service<ISceneryService>().IsTopSceneryReady();
            },
            scenery);
        player.Wait(0.6);
    }
    // Must be called at the Hub. The way over the Map makes the player enter the Hub anew after
    // the kills were published.
    void OpenBestiary()
    {
        player.Tap("Map");
        Settle("Map");
        player.Tap("Back");
        Settle("Hub");
        player.Tap("Bestiary");
        Settle("Bestiary");
    }
    int Has(const char* currency) const
    {
        const auto id = Named<ItemSettingsID>("Items/Currencies/" + std::string(currency));
        return player.Service<IInventoryController>().GetItemsCountByID(id);
    }

    Player player;
};

TEST_F(PlayAwards, PayInGemsThatFlyToTheirCounter)
{
    const int gems = Has("Gems");
    Messages::Publish(DEED_DONE, Deed{DeedKind::BattleWon, {}, 5});
    player.Tap("Awards");
    Settle("Awards");
    player.Tap("Claim");
    player.Wait(0.1);
    // The inventory is paid at once and only the counter lags: with 20 gems before, it holds 25
    // while the screen still shows 20. A longer first wait could miss the old number.
    EXPECT_EQ(Has("Gems"), gems + 5);
    EXPECT_TRUE(player.Sees(std::to_string(gems))) << "they are on their way";
    player.Wait(3);
    EXPECT_TRUE(player.Sees(std::to_string(gems + 5)));
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayAwards, AreClaimedTogetherAtATap)
{
    Messages::Publish(DEED_DONE, Deed{DeedKind::BattleWon, {}, 20});
    Messages::Publish(DEED_DONE, Deed{DeedKind::WaveSurvived, {}, 10'000});
    player.Tap("Awards");
    Settle("Awards");
    const int gems = Has("Gems");
    player.Tap("Claim all");
    player.Wait(0.5);
    EXPECT_GT(Has("Gems"), gems + 40);
    // The services differ in type, and a list in braces needs a single one, hence the casts to
    // their common base.
    for (const AwardService* family : {static_cast<AwardService*>(&player.Service<AchievementService>()),
             static_cast<AwardService*>(&player.Service<MedalService>())})
        EXPECT_FALSE(family->CanSomethingBeClaimed());
    EXPECT_FALSE(player.Sees("Claim all"));
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayAwards, RewardWhoKnowsTheEnemy)
{
    const auto grunt = Named<EnemySettingId>("Enemies setting/Classes/Grunt");
    for (int i = 0; i < 30; ++i)
        Messages::Publish(BattleMessages::ENEMY_KILLED, grunt, 0, false);
    OpenBestiary();
    // Progress stops at the goal of the open step: 30 kills show as 25/25. Once that is claimed,
    // the same 30 count towards the next goal, hence 30/125 below.
    EXPECT_TRUE(player.Sees("25/25"));
    player.Tap("Grunt");
    Settle("EnemyInfo");
    const int coins = Has("Coins");
    EXPECT_TRUE(player.Sees("25 / 25"));
    EXPECT_FALSE(player.Sees("OK")) << "nobody leaves his reward behind by mistake";
    player.Tap("Claim");
    EXPECT_EQ(Has("Coins"), coins + 60);
    player.Wait(0.5);
    player.Tap("OK");
    Settle("Bestiary");
    EXPECT_TRUE(player.Sees("30/125"));
    player.Tap("Grunt");
    Settle("EnemyInfo");
    EXPECT_TRUE(player.Sees("Defeated: 30"));
    EXPECT_TRUE(player.Sees("30 / 125"));
    EXPECT_EQ(player.Errors, "");
}

TEST_F(PlayAwards, ShowACardOfEachEnemyWhoEarnsSomething)
{
    constexpr int ManyTimes = 25; // enough for the first step of all
    for (const auto& enemy : SettingsManager::Get<EnemySettingCollection>()->GetAllSettingIds())
        for (int i = 0; i < ManyTimes; ++i)
            Messages::Publish(BattleMessages::ENEMY_KILLED, enemy, 0, false);
    auto& bestiary = player.Service<IBestiaryService>();
    OpenBestiary();
    for (const char* tab : {"Common", "Strong", "Bosses"}) {
        player.Tap(tab);
        player.Wait(0.5);
        std::vector<IStandsFor*> cards;
        player.Service<ISceneryService>().GetTopScreen()->object().below(cards);
        // Only enemies with a card are claimed, each until nothing is left for him. One who earned
        // something but stands in no tab keeps it, and the last check fails.
        for (const IStandsFor* card : cards)
            while (bestiary.ClaimReward(EnemySettingId(card->GetThing()))) { }
    }
    EXPECT_FALSE(bestiary.CanSomethingBeClaimed(EnemyBestiaryClass::None)) << "or its badge never goes out";
}

TEST_F(PlayAwards, PayForTheFloorsTheyName)
{
    const AwardSettingId depths = Named<AwardSettingId>("Awards/Achievements/Depths");
    auto& achievements = player.Service<AchievementService>();
    for (const RewardStep& tier : depths->Tiers) {
        Deed won{DeedKind::DungeonFloorWon};
        // Reached is held against the goal, not added up: for the goal 10, floor 9 pays nothing
        // and floor 10 pays. Each round claims its tier, so the next round faces the following
        // one.
        won.Reached = tier.Goal - 1;
        Messages::Publish(DEED_DONE, won);
        EXPECT_FALSE(achievements.ClaimReward(depths)) << tier.Goal;
        won.Reached = tier.Goal;
        Messages::Publish(DEED_DONE, won);
        EXPECT_TRUE(achievements.ClaimReward(depths)) << tier.Goal;
    }
}

TEST_F(PlayAwards, CountOnAfterEachReward)
{
    Deed won{DeedKind::DungeonFloorWon};
    won.Reached = 3;
    Messages::Publish(DEED_DONE, won);
    Messages::Publish(DEED_DONE, Deed{DeedKind::EnemyDefeated, {}, 1234});
    auto& achievements = player.Service<AchievementService>();
    // Foes is claimed twice because 1234 enemies pass two steps, the second at 500. The count then
    // stays 1234 and does not drop to the 734 left over.
    for (const char* award : {"Depths", "Foes", "Foes"})
        achievements.ClaimReward(Named<AwardSettingId>("Awards/Achievements/" + std::string(award)));
    player.Tap("Awards");
    Settle("Awards");
    EXPECT_TRUE(player.Sees("Win floor <color=#C2341F>10</color> of the dungeon"));
    EXPECT_TRUE(player.Sees("Beat <color=#C2341F>2500</color> enemies")) << "500 of them were rewarded";
    EXPECT_TRUE(player.Sees("1234/2500"));
}

TEST_F(PlayAwards, CountDaysInARowUntilTheFirstGap)
{
    const auto row = Named<AwardSettingId>("Awards/Medals/Every Day");
    auto& medals = player.Service<MedalService>();
    auto& days = *player.Context().UserData().Require<QuestUserData>();
    eng::DateTime today = player.Service<ITimeService>().Now().date();
    // The gap comes before the first day only; the others follow daily. The call moves today
    // along, so the next one goes on from there, and it must start at the Hub.
    const auto play = [&](int count, int gap) {
        for (int i = 0; i < count; ++i) {
            today = today + eng::TimeSpan::ofDays(i == 0 ? gap : 1);
            Deed played{DeedKind::DayPlayed};
            played.InARow = days.BeginDay(today);
            Messages::Publish(DEED_DONE, played);
        }
        while (medals.ClaimReward(row)) { }
        player.Tap("Awards");
        Settle("Awards");
    };
    // With the starting day the row is 13. The next step wants 30 days beyond the 10 rewarded,
    // which makes 40.
    play(12, 1); // and the first one
    EXPECT_TRUE(player.Sees("Play <color=#C2341F>40</color> days in a row")) << "10 of them were rewarded";
    EXPECT_TRUE(player.Sees("13/40"));
    player.PressBack();
    Settle("Hub");
    // A gap of 2 leaves out one day, so the row begins again and reaches 2. Nothing in it was
    // rewarded, so the goal is 30.
    play(2, 2);
    EXPECT_TRUE(player.Sees("Play <color=#C2341F>30</color> days in a row"));
    EXPECT_TRUE(player.Sees("2/30"));
}

TEST_F(PlayAwards, AskForNothingThatNobodyCanReach)
{
    auto& inventory = player.Service<IInventoryController>();
    const auto& levels = *player.Root->GetContext().Settings().Require<UserLevelSettings>();
    inventory.ClaimReward({{levels.m_XpItem, levels.m_XpToLevelCumulative.back()}});
    auto& castle = player.Service<CastleSkinService>();
    // Each round hands out the price of the next level. ASSERT leaves the test when an upgrade
    // fails; with EXPECT the loop could go on for ever.
    while (!castle.MaxLevelReached()) {
        inventory.ClaimReward(castle.GetLevelPrice());
        ASSERT_TRUE(castle.UpgradeCastle());
    }
    Deed deepest{DeedKind::DungeonFloorWon};
    deepest.Reached = 40;
    Messages::Publish(DEED_DONE, deepest);
    // The last tier stands for the highest goal, so Tiers must not be empty.
    for (const Award* award : player.Service<AchievementService>().GetAwards())
        if (const AwardSetting& setting = *award->Setting; setting.Counts->IsMeasured())
            EXPECT_GE(award->Count(), setting.Tiers.back().Goal) << setting.GetName();
}

} // namespace
} // namespace Corvane
