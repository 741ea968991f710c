/*
 * Plays the dungeon event as a player would, by tapping, fighting and restarting, and then
 * compares inventory, floor numbers and page texts. DungeonPlayer brings a game to an unlocked,
 * easy dungeon, and Fight drives a run until a floor or a result is reached. The tests follow when
 * a ticket is spent, when Stardust is paid and what a defeat costs. A restarted game needs its
 * easy floors and its clock again, and events take a few seconds to begin.
 */
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/StagePlayer.h"
#include "cloud/links/DeepLinkActionSetting.h"
#include "events/IEventeryService.h"
#include "events/dungeon/DungeonEventBehaviour.h"
#include "inventory/IInventoryController.h"
#include "play/EasyDungeon.h"
#include "play/KilledDungeon.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// On a Thursday, before a dungeon whose floors are easy.
struct DungeonPlayer : StagePlayer {
    DungeonPlayer()
    {
        EasyDungeon::Make();
        Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 15, 20});
        HasWon(14);
        Wait(4); // events begin
        ComeTo("ActUnlocked");
        Tap("Later");
    }
    void ComeToTheDungeon()
    {
        ComeTo("Hub");
        Tap("Events");
        Wait(1);
        Tap("Hollow Depths");
        ComeTo("Dungeon");
        Wait(1);
    }
    // Asks the service each time instead of keeping a reference, since tests close and reopen the
    // game. Call it after events have begun, so that there is a behaviour to return.
    DungeonEventBehaviour& Dungeon() const
    {
        return *Service<IEventeryService>().GetBehaviour<DungeonEventBehaviour>(EasyDungeon::Event());
    }
    int Has(const char* item) const
    {
        return Service<IInventoryController>().GetItemsCountByID(
            Named<ItemSettingsID>(std::string("Items/") + item));
    }
    /// Answers with the scenery that shows how the run ended, unless it comes to that floor first.
    std::string Fight(int untilFloor = INT_MAX)
    {
        // With the default INT_MAX no floor is high enough, so just a result ends the wait.
        // Fight(2) returns "Battle" once the first floor is won and the second has begun.
        const auto isThere
            = [&] { return Scenery() == "Battle" && Dungeon().GetFloorNumber() >= untilFloor; };
        WaitUntil(
            [&] {
                // Cards are taken inside the condition, so a look at the battle also clears a
                // choice that would hold it up.
                if (IsChoosing())
                    TakeCard();
                return isThere() || Scenery() == "DungeonWin" || Scenery() == "Lose";
            },
            "the end of the battle", 900);
        return Scenery();
    }
};

TEST(PlayDungeon, LeadsThroughThreeFloorsAndPaysOnce)
{
    DungeonPlayer player;
    player.ComeToTheDungeon();
    EXPECT_EQ(player.Has("Currencies/Dungeon Ticket"), 3);
    player.Tap("Enter");
    EXPECT_EQ(player.Fight(2), "Battle");
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("The wall holds!"));
    player.Wait(1.5);
    EXPECT_EQ(player.Has("Currencies/Stardust"), 0) << "it's paid when the run is over";
    // Loot previews are matched by icon, not by item id, and several entries with the same icon
    // are added up.
    const auto count = [&player](const char* item) {
        const eng::AssetAddress& icon = Named<ItemSettingsID>(std::string("Items/") + item)->ItemIcon();
        int count = 0;
        for (const RewardItemPreview& kept : player.Dungeon().GetLoot(*player.Run().GetMatchData(), 0))
            count += kept.ItemIcon == icon ? kept.ItemCount : 0;
        return count;
    };
    EXPECT_EQ(count("Currencies/Stardust"), 5) << "the pause page promises also what a new floor brings";
    EXPECT_EQ(player.Fight(), "DungeonWin");
    // The floor number is the one to play next, the record the last one won: three won floors give
    // 4 and 3.
    EXPECT_EQ(player.Dungeon().GetFloorNumber(), 4);
    EXPECT_EQ(player.Dungeon().GetBestFloorNumber(), 3);
    EXPECT_EQ(player.Has("Currencies/Stardust"), 3 * 5);
    EXPECT_EQ(player.Has("Chests/Silver Chest"), 1);
    EXPECT_EQ(EasyDungeon::Event()->GetTopRewards().size(), 2u) << "these two are what the calendar tells";
    EXPECT_EQ(player.Has("Currencies/Dungeon Ticket"), 2);
    player.LeaveResult();
    player.TakeRewards(); // of the chest
    player.ComeTo("Dungeon");
    EXPECT_TRUE(player.Sees("4"));
    EXPECT_TRUE(player.Sees("Record 3"));
    EXPECT_FALSE(player.Sees("Sent back"));
    // Time for a second payment to show up: Stardust has to stay at 15.
    player.Wait(2);
    EXPECT_EQ(player.Has("Currencies/Stardust"), 3 * 5);
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayDungeon, DoublesNoJewels)
{
    DungeonPlayer player;
    const auto ruby = Named<ItemSettingsID>("Items/Gems/Ruby"),
               stardust = Named<ItemSettingsID>("Items/Currencies/Stardust");
    const RewardInfo won = player.Service<IInventoryController>().ClaimReward(
        {{stardust, 5}, {ruby, 1, Named<RaritySettingId>("Gameplay/Rarities/Rare")}});
    ASSERT_EQ(won.Rewards.size(), 2u);
    // The rewards are already in the inventory, so doubling adds them once more: 5 + 5 Stardust,
    // while the one Ruby stays single.
    player.Dungeon().ClaimDoubled({}, won);
    EXPECT_EQ(player.Has("Currencies/Stardust"), 10);
    EXPECT_EQ(player.Has("Gems/Ruby"), 1);
}

TEST(PlayDungeon, KeepsWhatWasWonWhenTheGameIsClosed)
{
    DungeonPlayer player;
    player.ComeToTheDungeon();
    player.Tap("Enter");
    // The first card choice comes before a floor is won, so closing here has to leave all three
    // tickets.
    player.ComeTo("CardChoice");
    const auto startAgain = [&] {
        player.CloseGame();
        player.OpenGame();
        player.WaitForFirstScenery();
        EasyDungeon::Make();
        player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 15, 30});
        player.Wait(4);
    };
    startAgain();
    EXPECT_EQ(player.Has("Currencies/Dungeon Ticket"), 3) << "nothing was won for it";

    player.ComeToTheDungeon();
    player.Tap("Enter");
    EXPECT_EQ(player.Fight(2), "Battle");
    startAgain();
    EXPECT_EQ(player.Scenery(), "Goods");
    EXPECT_TRUE(player.Sees("The spoils of your last run"));
    // The first round sees what the restart paid for one won floor. The second follows another
    // restart and has to find the same numbers, so the spoils come once.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(player.Has("Currencies/Stardust"), 5);
        EXPECT_EQ(player.Has("Currencies/Dungeon Ticket"), 2);
        EXPECT_EQ(player.Dungeon().GetFloorNumber(), 2);
        startAgain();
    }
}

TEST(PlayDungeon, ALostFloorSendsThePlayerBackAndPaysItsShare)
{
    DungeonPlayer player;
    // Five floors won by hand put the player on floor 6. TakeNewFloors then keeps them out of this
    // run's pay, which ends at 5 Stardust for floor 6 alone.
    for (int i = 0; i < 5; ++i)
        player.Dungeon().Data().WinFloor();
    player.Dungeon().Data().TakeNewFloors();
    player.ComeToTheDungeon();
    player.Tap("Enter");
    EXPECT_EQ(player.Fight(7), "Battle");
    player.Wait(3);
    while (player.IsChoosing())
        player.TakeCard();
    player.Tap("Pause");
    player.ComeTo("ExitGameplay");
    EXPECT_TRUE(player.Sees("Leaving sends you back one floor. You keep"));
    player.Wait(0.5);
    player.Tap("Go on");
    player.ComeTo("Battle");
    // Floor 7 is lost after floor 6 was won: the player drops from 7 to 6 and the record stays 6.
    player.InBattle<WallDefendedBase>().Kill();
    EXPECT_EQ(player.Fight(), "Lose");
    EXPECT_EQ(player.Dungeon().GetFloorNumber(), 6);
    EXPECT_EQ(player.Dungeon().GetBestFloorNumber(), 6);
    EXPECT_EQ(player.Has("Currencies/Stardust"), 5);
    EXPECT_EQ(player.Has("Chests/Silver Chest"), 0);
    player.LeaveResult();
    player.ComeTo("Dungeon");
    EXPECT_TRUE(player.Sees("6"));
    EXPECT_TRUE(player.Sees("Sent back")) << "that floor was won before: the page tells why";
}

TEST(PlayDungeon, LetsNobodyOutOfADefeatByClosingTheGame)
{
    DungeonPlayer player;
    for (int i = 0; i < 5; ++i)
        player.Dungeon().Data().WinFloor();
    player.ComeToTheDungeon();
    player.Tap("Enter");
    player.ComeTo("CardChoice");
    // The hurt wall is the difference to closing at an untouched first card choice: now the ticket
    // is gone and the floor falls from 6 to 5.
    player.HurtWall(0.6);
    eng::App::current().setPaused(true); // nobody can close it before it has gone to the background
    player.CloseGame();
    player.OpenGame();
    player.WaitForFirstScenery();
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 15, 30});
    player.Wait(4);
    EXPECT_EQ(player.Dungeon().GetFloorNumber(), 5);
    EXPECT_EQ(player.Has("Currencies/Dungeon Ticket"), 2);
}

TEST(PlayDungeon, TellsWhenItOpensToWhoeverComesByALink)
{
    DungeonPlayer player;
    // A Monday, when the dungeon is closed. The clock later moves to one minute past midnight on
    // Tuesday, and the open page has to change by itself.
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 11, 15, 20});
    player.Wait(3);
    player.WaitFor(Named<DeepLinkActionSettingId>("General/DeepLinks/Dungeon")->Execute(player.Context()));
    player.ComeTo("Dungeon");
    EXPECT_TRUE(player.Sees("Opens in"));
    EXPECT_FALSE(player.Sees("Enter"));
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 12, 0, 1});
    player.Wait(4);
    EXPECT_TRUE(player.Sees("Enter"));
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayDungeon, SurvivesKills)
{
    KillDungeons(4, 1);
}

} // namespace
} // namespace Corvane
