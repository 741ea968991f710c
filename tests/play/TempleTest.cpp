/*
 * Plays through the temple, where stardust lights blessings, and checks how long one burns, what
 * the advisor says of a blessing's bonus, and that a purchase begun before midnight still gives
 * what was asked about.
 */
#include "abilities/attributes/AttributeSystemService.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "events/temple/TempleService.h"
#include "inventory/IInventoryController.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

TEST(PlayTemple, LightsABlessingForSomeHours)
{
    Player player(HeadlessGame::Phone{.Date = {2027, 1, 7, 9}}); // no server tells the time
    player.WaitForFirstScenery();
    player.HasWon(13);
    player.Wait(4);
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Currencies/Stardust"), 25}});
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Temple"));
    player.ComeTo("Temple");
    player.Wait(1);
    // Good until CloseGame. The lambda below asks for the service anew, since the game has been
    // reopened by then.
    auto& temple = player.Service<TempleService>();
    EXPECT_EQ(temple.GetActiveCount(), 1) << "that of the week is free";
    player.Tap("Light");
    player.ComeTo("BuyProduct"); // stardust is rare
    // Light just asks for the price; the count must not rise before Pay.
    EXPECT_EQ(temple.GetActiveCount(), 1);
    player.Tap("Pay");
    player.ComeTo("Temple");
    player.Wait(1);
    EXPECT_EQ(temple.GetActiveCount(), 2);
    EXPECT_TRUE(player.Sees("Blessings lit: 2 of 4"));
    player.CloseGame();
    player.OpenGame();
    player.WaitForFirstScenery();
    const auto burning = [&](eng::DateTime utc) {
        player.Service<ITimeService>().SetServerTimeUtc(utc);
        player.Wait(3);
        return player.Service<TempleService>().GetActiveCount();
    };
    // The reopened game hears of server time for the first time here, at 9:00, and the eight hours
    // run from then: at 16:59 both burn, at 17:01 one is left. By the phone's own date the
    // blessing would have ended the day before.
    EXPECT_EQ(burning({2027, 1, 8, 9}), 2) << "it was lit by a clock that stood";
    EXPECT_EQ(burning({2027, 1, 8, 16, 59}), 2);
    EXPECT_EQ(burning({2027, 1, 8, 17, 1}), 1) << "eight hours have passed";
}

TEST(PlayTemple, TellsHowMuchMoreAttackSpeedAddsToOtherBonuses)
{
    Player player;
    const auto& hands = *Named<DailyBlessingId>("Gameplay/Temple/Daily/Hands");
    const BasicAttributeProviderSetting& bonus = hands.m_AttributeProviderSetting; // a tenth less pause
    const auto& advisor = player.Service<IUpgradeAdvisor>();
    EXPECT_EQ(advisor.DescribeOnTop(bonus), "") << "alone it is what it says";
    AttributeProvider others;
    others.Initialize(bonus.AttributeGroupId);
    // Speed is the inverse of the pause. With this the pause is 0.49, a further tenth less makes
    // it 0.39, and 0.49 / 0.39 = 1.256 is told as 26%.
    others.AddPower(*bonus.Attributes.front().Sid, -0.5);
    auto& system = player.Service<AttributeSystemService>();
    system.RegisterProvider(others);
    EXPECT_EQ(advisor.DescribeOnTop(bonus), "With your other bonuses it becomes 26%")
        << "from 0.49 to 0.39, with what all begin with";
    // The provider is destroyed before the player, so it has to leave the system first. The checks
    // above are EXPECT, which lets the test get here even when they fail.
    system.UnRegisterProvider(others);
}

TEST(PlayTemple, LightsWhatThePlayerWasAskedAboutAlsoAfterMidnight)
{
    Player player;
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 23, 59});
    player.HasWon(13);
    player.Wait(4);
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Currencies/Stardust"), 25}});
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Temple"));
    player.ComeTo("Temple");
    player.Wait(1);
    // The span looks at the service's own slots and shows what becomes of them, while the copy
    // keeps them as they were before midnight.
    const std::span<const DailyBlessingSlot> slots = player.Service<TempleService>().GetSlots();
    const std::vector<DailyBlessingSlot> asked(slots.begin(), slots.end());
    player.Tap("Light");
    player.ComeTo("BuyProduct");
    // The clock was set to 23:59, so 65 seconds lead past midnight while the question is still
    // open.
    player.Wait(65);
    EXPECT_NE(slots.back().m_BlessingId, asked.back().m_BlessingId) << "another day";
    player.Tap("Pay");
    player.ComeTo("Temple");
    player.Wait(1);
    // The last slot has changed with the day, but the first must be lit and hold the blessing that
    // the question was about.
    EXPECT_EQ(slots.front().State, BlessingState::Active);
    EXPECT_EQ(slots.front().m_BlessingId, asked.front().m_BlessingId);
}

} // namespace
} // namespace Corvane
