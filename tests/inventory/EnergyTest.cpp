/*
 * Checks how energy comes back with time. The inventory holds the units, while CommonData keeps
 * the time at which the next one is due; an update or an activation turns the time since then into
 * units, up to the limit. The tests set that timer or move the clock, let the service look once,
 * and compare the count with the next due time. A run in progress holds the timer back.
 */
#include "TestGame.h"

#include "inbox/reminders/NotificationSettings.h"
#include "inbox/reminders/NotificationsData.h"
#include "inventory/EnergyService.h"
#include "inventory/InventoryController.h"
#include "inventory/InventorySetting.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/CurrencySettings.h"
#include "userdata/CommonData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// 30 fit, and one comes every five minutes.
struct EnergyTest : testing::Test {
    TestGame game;
    const ItemSettingsID energy{game.Add<CurrencySettings>("energy")};

    void SetUp() override
    {
        // Done in SetUp, so limit and period are in place before a test body asks for the service.
        auto& items = game.Settings<ItemSettingsCollection>();
        items.EnergyID = energy;
        items.EnergyRegenerationTime = eng::TimeSpan::ofMinutes(5);
        auto& limits = game.Settings<InventorySetting>().m_Limits;
        limits.resize(1);
        limits[0].Item = energy;
        limits[0].Max = 30;
    }
    IInventoryController& Inventory() { return game.Service<InventoryController>(); }
    EnergyService& Energy() { return game.Service<EnergyService>(); }
    eng::DateTime Now() { return game.Service<ITimeService>().UtcNow(); }
    void Tick() { static_cast<ISlowUpdate&>(Energy()).OnSlowUpdate(1); }
};

TEST_F(EnergyTest, ComesBackWhileThePlayerIsAway)
{
    struct Case {
        const char* Why;
        int Owned;
        double MinutesLate; // after the next unit was due
        int OwnedAfter;
        double MinutesToNext; // 0: none is on its way
    };
    // At 17 minutes late, units were due 17, 12, 7 and 2 minutes ago: 20 becomes 24 and the next
    // is 3 minutes away. From 28 only two of them fit. A timer 500 minutes ahead is cut to one
    // period of 5.
    const Case cases[] = {
        {"not yet", 20, -0.5, 20, 0.5},
        {"whole periods count, and keep their beat", 20, 17, 24, 3},
        {"it stops when it's full", 28, 17, 30, 0},
        {"for years", 0, 5e6, 30, 0},
        {"more than full waits", 45, 17, 45, 0},
        {"a clock that ran ahead and went back delays nothing", 20, -500, 20, 5},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        // Spends what the case before has left, so that each starts with exactly its own amount.
        if (Inventory().HasItem(energy))
            Inventory().Consume({{energy, Energy().GetEnergyCount()}});
        Inventory().ClaimReward({{energy, c.Owned}});
        // At 30 or more nothing is on its way, so there is no timer to set.
        if (c.Owned < 30)
            game.UserData<CommonData>().SetEnergyTimer(Now() - eng::TimeSpan::ofMinutes(c.MinutesLate));
        Tick();
        EXPECT_EQ(Energy().GetEnergyCount(), c.OwnedAfter);
        // DateTime::min() is how the service says that no unit is coming.
        const eng::DateTime next
            = c.MinutesToNext > 0 ? Now() + eng::TimeSpan::ofMinutes(c.MinutesToNext) : eng::DateTime::min();
        EXPECT_EQ(Energy().GetNextIncrementTime(), next);
    }
}

TEST_F(EnergyTest, HasComeBackBeforeAPassCanEnd)
{
    Inventory().ClaimReward({{energy, 20}});
    game.UserData<CommonData>().SetEnergyTimer(Now() - eng::TimeSpan::ofMinutes(17));
    // The same 17 minutes as above, but without a Tick: activation alone has to do the catching
    // up.
    static_cast<IActivate&>(Energy()).Activate();
    EXPECT_EQ(Energy().GetEnergyCount(), 24) << "no update has come yet";
}

TEST_F(EnergyTest, StartsToComeBackAfterTheRunThatCostIt)
{
    auto& reminder = game.Add<NotificationSetting>("full");
    // Limits wide enough to leave the expected 25 minutes as they are.
    reminder.ClampedTimeMin = eng::TimeSpan::ofHours(0);
    reminder.ClampedTimeMax = eng::TimeSpan::ofHours(24);
    game.Settings<ItemSettingsCollection>().EnergyFullNotification = reminder;
    Inventory().ClaimReward({{energy, 30}});
    Inventory().Consume({{energy, 5}});
    auto& run = static_cast<IGameplayState&>(Energy());
    // While the run lasts, no unit is on its way, however long it takes. The first full period
    // begins with the update after its end.
    run.ChangeGameplayState(true);
    game.Advance(60);
    Tick();
    EXPECT_EQ(Energy().GetNextIncrementTime(), eng::DateTime::min());
    run.ChangeGameplayState(false);
    Tick();
    EXPECT_EQ(Energy().GetNextIncrementTime(), Now() + eng::TimeSpan::ofMinutes(5));
    // 5 units are missing at 5 minutes each.
    EXPECT_EQ(Energy().GetTimeUntilFull(), Now() + eng::TimeSpan::ofMinutes(25));
    const auto& reminders = game.UserData<NotificationsData>().m_Notifications;
    ASSERT_EQ(reminders.size(), 1u);
    // The reminder is set by Now(), whereas the energy times above are in UTC.
    EXPECT_EQ(reminders.front().End, game.Service<ITimeService>().Now() + eng::TimeSpan::ofMinutes(25));
}

} // namespace
} // namespace Corvane
