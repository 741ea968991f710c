/*
 * Tests the Midwinter festival and the castle it brings: how its page is reached, its letter, its
 * last prize and its tickets. Each test starts with a new FestivalGuest, for whom it is noon on 21
 * December 2027, with the festival running. Some tests tap through the pages as a player does,
 * others ask the services directly. Time passes by setting the clock, so days go by in one step.
 */
#include "castle/wall/CastleSkinService.h"
#include "events/eventery/EventeryUserData.h"
#include "inbox/messages/MessageCenterService.h"
#include "inventory/IInventoryController.h"
#include "minigames/core/MiniGamesService.h"
#include "play/Player.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

struct FestivalGuest : Player {
    FestivalGuest()
    {
        HasWon(9);
        GoTo({2027, 12, 21, 12});
    }
    // The wait lets the game notice the new time. Without it a test would look at pages and
    // services of the old date.
    void GoTo(eng::DateTime utc)
    {
        Service<ITimeService>().SetServerTimeUtc(utc);
        Wait(3);
    }
    int Rockets() const
    {
        return Service<IInventoryController>().GetItemsCountByID(
            Named<ItemSettingsID>("Items/Currencies/Rockets"));
    }
};

TEST(Festivals, ShowTheCastleThatTheyBring)
{
    FestivalGuest guest;
    guest.Tap("Festival");
    guest.ComeTo("WinterWheelGame");
    EXPECT_TRUE(guest.Sees("Midwinter"));
    // While the prize isn't earned, this tap shows the castle. Once it is earned, the same tap
    // claims it, as a later test does.
    guest.Tap("Chest 5"); // the last prize, still far away
    guest.ComeTo("CastleSkins");
    EXPECT_TRUE(guest.Sees("Gingerbread Keep"));
    guest.Tap("Event");
    guest.ComeTo("WinterWheelGame"); // back, not into another one
    EXPECT_EQ(guest.Errors, "");
}

TEST(Festivals, SendALetterWithAGift)
{
    FestivalGuest guest;
    guest.Tap("Options");
    guest.ComeTo("Options");
    guest.Tap("Close");
    // The start of the festival is announced on the way back to the hub and has to be closed
    // before Mail can be tapped.
    guest.ComeTo("HolidayStart");
    guest.Tap("Close");
    guest.ComeTo("Hub");
    guest.Tap("Mail");
    guest.ComeTo("Letter"); // the newest with a gift opens at once
    EXPECT_TRUE(guest.Sees("Last day: 29 December"));
    EXPECT_EQ(guest.Errors, "");
}

TEST(Festivals, SendNoSecondGiftWhenTheyAreProlonged)
{
    FestivalGuest guest;
    // Tells whether a gift was given. It also activates the letter, so that a refusal doesn't come
    // from a letter that was never sent.
    const auto claim = [&guest] {
        const auto letter = Named<MessageSettingId>("MessageCenter/Festivals/Midwinter");
        guest.Service<MessageCenterService>().Activate(letter);
        return guest.Service<MessageCenterService>().ClaimReward(letter);
    };
    EXPECT_TRUE(claim());
    EventeryEventUserData& run = *guest.Context().UserData<EventeryUserData>().Find(
        Named<EventeryEventSettingId>("Eventery/Events/Midwinter"));
    run.SetEndTime(run.GetEndTime() + eng::TimeSpan::ofDays(5)); // as live settings do
    // After the last day that the letter names, 29 December, but within the five days added.
    guest.GoTo({2027, 12, 31, 12});
    // Starting the game again shows that the claimed gift is remembered in what was saved, not
    // just in memory.
    guest.CloseGame();
    guest.OpenGame();
    guest.WaitForFirstScenery();
    EXPECT_FALSE(claim());
}

TEST(Festivals, AreReachedFromTheirCastle)
{
    FestivalGuest guest;
    guest.Tap("Castle");
    guest.ComeTo("Castle");
    guest.Tap("Castles");
    guest.ComeTo("CastleSkins");
    guest.Tap("Castles of events");
    guest.Wait(1);
    guest.Tap("Event");
    guest.ComeTo("WinterWheelGame");
    EXPECT_EQ(guest.Errors, "");
}

TEST(Festivals, GiveTheirCastleToWhoWinsTheLastPrize)
{
    FestivalGuest guest;
    BaseMiniGameBehaviour& game = *guest.Service<MiniGamesService>().GetRunning(true);
    const auto& castle = guest.Service<CastleSkinService>();
    // The castle is found through the first reward of the last step, so the test needs no name for
    // it.
    const CastleSkinSettingsId skin
        = castle.GetSkinOf(game.BaseSettings().m_WinCountRewards.back().Rewards.front().Sid);
    ASSERT_FALSE(skin.IsEmpty());
    EXPECT_FALSE(castle.IsOwned(skin));
    // Exactly the goal of the last step, so that one too little would show.
    game.BaseData().AddBigRewardProgress(game.BaseSettings().m_WinCountRewards.back().Goal);
    // Steps count from 0, so 4 is the fifth and last, which the page calls "Chest 5".
    EXPECT_TRUE(game.ClaimBigReward(4));
    EXPECT_FALSE(game.ClaimBigReward(4)) << "once";
    EXPECT_TRUE(castle.IsOwned(skin));
}

TEST(Festivals, GiveGemsToWhoHasTheirCastleAlready)
{
    FestivalGuest guest;
    BaseMiniGameBehaviour& game = *guest.Service<MiniGamesService>().GetRunning(true);
    const RewardStep& last = game.BaseSettings().m_WinCountRewards.back();
    auto& items = guest.Service<IInventoryController>();
    // Gives the castle beforehand, past the game, so the chest still waits to be claimed.
    items.ClaimReward(last.Rewards);
    game.BaseData().AddBigRewardProgress(last.Goal);
    const auto gems = Named<ItemSettingsID>("Items/Currencies/Gems");
    // Counted after that, so the difference below comes from the chest alone.
    const int before = items.GetItemsCountByID(gems);
    guest.Tap("Festival");
    guest.ComeTo("WinterWheelGame");
    guest.Tap("Chest 5");
    guest.ComeTo("Reward");
    EXPECT_EQ(items.GetItemsCountByID(gems), before + 150);
    // Still one castle and not two: the gems came in its place.
    EXPECT_EQ(items.GetItemsCountByID(last.Rewards.front().Sid), 1);
    EXPECT_EQ(guest.Errors, "");
}

TEST(Festivals, KeepTheirTicketsUntilTheyEnd)
{
    FestivalGuest guest;
    guest.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Currencies/Rockets"), 7}});
    guest.Tap("Festival"); // all festivals of the year have these tickets
    guest.ComeTo("WinterWheelGame");
    EXPECT_FALSE(guest.Service<MiniGamesService>().HasLeftovers());
    // Some days after the end. The seven tickets are now taken back and shown as leftovers.
    guest.GoTo({2028, 1, 3, 12});
    guest.ComeTo("MiniGameLeftovers");
    EXPECT_TRUE(guest.Sees("Rockets"));
    EXPECT_EQ(guest.Rockets(), 0);
}

} // namespace
} // namespace Corvane
