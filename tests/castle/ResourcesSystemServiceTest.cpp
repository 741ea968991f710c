/*
 * Follows a resource building through its life: it is paid for, built, makes pieces up to its
 * capacity, is emptied, and rises to a second level. The fixture describes one such building with
 * round numbers, so that expected counts can be worked out from the hours that pass. Most of the
 * tests build it first, jump the server clock, run a few frames, and then read the state that the
 * service has caught up to. The service has to be fetched and frames run before the first build.
 * Coins pay for building and upgrading, and dust is what the building yields.
 */
#include "Passes.h"
#include "Reports.h"
#include "TestGame.h"

#include "castle/buildings/IVendorBonusSettings.h"
#include "castle/buildings/ResourcesSystemService.h"
#include "framework/commands/Command.h"
#include "framework/commands/GeneralCommandSetting.h"
#include "framework/commands/ICommandService.h"
#include "inbox/IDeviceNotificationService.h"
#include "inbox/reminders/NotificationSettings.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "shop/IPurchaseService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

struct ResourcesSystemServiceTest : testing::Test {
    TestGame Game;
    Reports Told;
    const ItemSettingsID Coins{Game.Add<CurrencySettings>("coins")}, Dust{Game.Add<CurrencySettings>("dust")};
    ResourcesSetting& Find = Game.Add<ResourcesSetting>("Find");
    ResourcesVendorSetting& Mine
        = Game.Add<ResourcesVendorSetting>("Mine", Game.Settings<ResourcesVendorSettingCollection>());

    ResourcesSystemServiceTest()
    {
        // Each piece is worth 2 dust, so a full store of 4 pieces brings 8.
        Find.m_Resource = {Dust, 2};
        Mine.m_GeneratedResource = Find;
        Mine.m_StartingCount = 0;
        Mine.m_BuildCost = {Coins, 100};
        Mine.m_BuildingTime = eng::TimeSpan::ofHours(1);
        Mine.m_AccelerationCurrency = Coins;
        // Levels count from 1, so the first entry is level 1: a piece an hour and room for 4. Its
        // cost and duration are those of the step up to level 2.
        ResourceVendorUpgradeData& first = Mine.m_UpgradeData.emplace_back();
        first.GenerationDuration = eng::TimeSpan::ofHours(1);
        first.StorageCapacity = 4;
        first.Cost = {Coins, 50};
        first.UpgradeDuration = eng::TimeSpan::ofHours(2);
        // Level 2 works twice as fast and holds 9. No entry follows it, which makes it the highest
        // level.
        ResourceVendorUpgradeData& second = Mine.m_UpgradeData.emplace_back();
        second.GenerationDuration = eng::TimeSpan::ofHours(0.5);
        second.StorageCapacity = 9;
    }
    ResourcesSystemService& Buildings() { return Game.Service<ResourcesSystemService>(); }
    const ResourceVendorData& State() { return Buildings().GetVendor(Mine); }
    IInventoryController& Inventory() { return Game.Service<IInventoryController>(); }
    // Adds to what is there: 99 and then 101 make 200.
    void Pay(int coins) { Inventory().ClaimReward({{Coins, coins}}); }
    // Jumps the clock in one step and only then runs frames, so the service has to catch up on the
    // whole span at once. The tests keep clear of exact hours, with 0.9 or 1.01, so that the
    // frames themselves don't decide a result.
    void Pass(double hours) // without playing each frame
    {
        auto& clock = Game.Service<ITimeService>();
        clock.SetServerTimeUtc(clock.UtcNow() + eng::TimeSpan::ofHours(hours));
        Game.Advance(2);
    }
    // Goes through the shop and not through the buildings' service, which has to notice the
    // purchase and finish the begun piece. The product must be set on the building before it is
    // bought.
    void Hurry() // for the price of a product
    {
        auto& product = Game.Add<ShopProductSettings>("Quick dig");
        product.m_PriceTiers.emplace_back().Data = {0, 1, 1, 0};
        Mine.m_FinishProduct = ShopProductSettingsId(product);
        EXPECT_EQ(Game.Run(Game.Service<IPurchaseService>().BuyShopProduct(Mine.m_FinishProduct)),
            PurchaseStatus::Success);
    }
    // Spends exactly the 100 coins it pays in, so tests start with none. The building hour is
    // still ahead when it returns, which is why so many tests go on with 1.01 hours.
    void Build()
    {
        Buildings();
        Game.Advance(5); // slow updates begin late
        Pay(100);
        ASSERT_TRUE(Buildings().BuildVendor(Mine));
    }
};

TEST_F(ResourcesSystemServiceTest, BuildsForItsPriceOnce)
{
    Buildings();
    Game.Advance(5);
    EXPECT_EQ(State().m_State, ResourceVendorState::Build);
    Pay(99);
    EXPECT_FALSE(Buildings().BuildVendor(Mine)) << "one coin short";
    Pay(101);
    EXPECT_TRUE(Buildings().BuildVendor(Mine));
    // The 100 coins left would pay for it again, so it is the state that refuses and not the
    // purse.
    EXPECT_FALSE(Buildings().BuildVendor(Mine)) << "it is being built";
    EXPECT_EQ(Inventory().GetItemsCountByID(Coins), 100);
    Pass(0.9);
    EXPECT_EQ(State().m_State, ResourceVendorState::Building);
    Pass(0.2);
    EXPECT_EQ(State().m_State, ResourceVendorState::Active);
}

TEST_F(ResourcesSystemServiceTest, MakesPiecesUntilItIsFullAlsoWhileNobodyLooks)
{
    Build();
    // One hour builds and 2.5 hours produce: two pieces are done and the third is half made. The
    // next hour brings production to 3.5 and finishes that third piece.
    Pass(3.5);
    EXPECT_EQ(State().CountFinished(), 2) << "an hour went into the building";
    Pass(1);
    EXPECT_EQ(State().CountFinished(), 3) << "the begun piece wasn't lost";
    Pass(50);
    EXPECT_EQ(State().CountFinished(), 4);

    Buildings().ClaimResources(Mine);
    EXPECT_EQ(Inventory().GetItemsCountByID(Dust), 8);
    EXPECT_TRUE(Buildings().ClaimResources(Mine).Rewards.empty());
    // Production stood still while the store was full, so a new piece needs its whole hour from
    // the claim on: nothing at 0.9, one at 1.1.
    Pass(0.9);
    EXPECT_EQ(State().CountFinished(), 0) << "a full store makes nothing in advance";
    Pass(0.2);
    EXPECT_EQ(State().CountFinished(), 1);
}

TEST_F(ResourcesSystemServiceTest, RemindsOfAStoreThatFillsAgain)
{
    const NotificationSettingId full{Game.Add<NotificationSetting>("Full")};
    Mine.m_GameNotification = full;
    const auto& reminders = Game.Service<IDeviceNotificationService>();
    Build();
    Pass(1.01);
    EXPECT_TRUE(reminders.IsNotificationPlanned(full));
    // A reminder stands only while the store is still filling; the claim makes room, and it is
    // planned again.
    Pass(50);
    EXPECT_FALSE(reminders.IsNotificationPlanned(full)) << "it is full";
    Buildings().ClaimResources(Mine);
    EXPECT_TRUE(reminders.IsNotificationPlanned(full));
}

TEST_F(ResourcesSystemServiceTest, GivesPiecesOneByOneAndLosesThoseThatSpoil)
{
    Find.m_DoesSpoil = true;
    Find.m_DeleteTime = eng::TimeSpan::ofHours(5);
    Mine.m_StartingCount = 2;
    Build();
    Pass(1.01);
    EXPECT_EQ(State().CountFinished(), 2) << "they lie there from the start";
    Buildings().ClaimResource(Mine, 0);
    // Claiming moves the rest up: one finished piece is now at 0, and the begun one at 1.
    EXPECT_TRUE(Buildings().ClaimResource(Mine, 1).Rewards.empty()) << "that one is still being made";
    EXPECT_EQ(Inventory().GetItemsCountByID(Dust), 2);
    // Three hours of this fill the store with three new pieces beside the old one. Those three get
    // their five hours from this update on, not from when they were made.
    Pass(4.5);
    EXPECT_EQ(State().CountFinished(), 4) << "what was made while nobody looked spoils from now on";
    // The starting piece is now about 5.1 hours old and goes, which makes room for a new one to
    // begin.
    Pass(0.6);
    EXPECT_EQ(State().CountFinished(), 3) << "the first one has";
    // Finishes the begun piece, so the store is full again with three that can spoil and one that
    // can't.
    Hurry();
    Pass(4.5);
    EXPECT_EQ(State().CountFinished(), 1) << "what was paid for never spoils, and a full store made no more";
    // Production began again when the three spoiled, not when the service looked, so there was
    // ample time to refill the store.
    Pass(100);
    EXPECT_EQ(State().CountFinished(), 4) << "what spoiled made room for others long ago";
}

TEST_F(ResourcesSystemServiceTest, SellsNoPieceThatHasFinishedByItself)
{
    Build();
    Pass(1.01);
    Pass(3.5);
    EXPECT_EQ(State().CountFinished(), 3);
    auto& clock = Game.Service<ITimeService>();
    // Sets the clock without running frames, so about 4.1 hours of production have passed while
    // the service has counted only three pieces. The purchase has to settle the fourth first, or
    // it would be spent on that one. The paid piece then goes beyond the capacity of 4.
    clock.SetServerTimeUtc(clock.UtcNow() + eng::TimeSpan::ofHours(0.6)); // the last one that fits is done
    Hurry();
    EXPECT_EQ(State().CountFinished(), 5) << "that one, and the one that was paid for";
}

TEST_F(ResourcesSystemServiceTest, TakesOverBuildingsThatOnlyCountedTheirPieces)
{
    OldResourceSystemUserData old;
    OldResourceVendorData& mine = old.m_Vendors.emplace_back();
    mine.m_VendorId = Mine;
    mine.m_State = ResourceVendorState::Active;
    mine.m_VendorLevel = 2;
    mine.m_Ready = 3;
    mine.m_NextTime = Game.Service<ITimeService>().UtcNow() + eng::TimeSpan::ofHours(0.25);
    // The old data has to be taken over before the service is first asked for its state.
    Game.UserData<ResourceSystemUserData>().MigrateData(old);
    Buildings();
    Game.Advance(5);
    EXPECT_EQ(State().m_VendorLevel, 2);
    EXPECT_EQ(State().CountFinished(), 3);
    // The quarter of an hour left on the begun piece is kept; a fresh start at level 2 would need
    // 0.5 hours and still show 3.
    Pass(0.3);
    EXPECT_EQ(State().CountFinished(), 4);
}

TEST_F(ResourcesSystemServiceTest, RisesWhileItWorksOn)
{
    Build();
    Pass(1.01);
    Pay(100);
    EXPECT_TRUE(Buildings().UpgradeVendor(Mine));
    // The 50 coins left would cover the price, so only the running upgrade stands in the way.
    EXPECT_FALSE(Buildings().UpgradeVendor(Mine)) << "one at a time";
    EXPECT_EQ(Inventory().GetItemsCountByID(Coins), 50);
    // The upgrade takes two of these hours, which give two pieces. The remaining 1.6 hours at half
    // an hour each give three more.
    Pass(3.6);
    EXPECT_EQ(State().m_VendorLevel, 2);
    EXPECT_EQ(State().CountFinished(), 5)
        << "two at the old pace, then three in half an hour each, the begun one among them";
    Pay(1000);
    EXPECT_FALSE(Buildings().UpgradeVendor(Mine)) << "it is at its highest level";
}

TEST_F(ResourcesSystemServiceTest, GoesOnWhenAnUpgradeEndsWithAFullStore)
{
    Build();
    Pass(1.01);
    Pass(3.9);
    Pay(100);
    EXPECT_TRUE(Buildings().UpgradeVendor(Mine));
    // The store fills soon after the upgrade begins and then waits for nearly two hours. Work
    // starts again at the moment the upgrade ends, inside this one jump, so 1.6 hours make three
    // pieces on top of the four.
    Pass(2 + 1.6);
    EXPECT_EQ(State().CountFinished(), 4 + 3)
        << "full after four hours, and half an hour for each piece since";
}

TEST_F(ResourcesSystemServiceTest, KeepsABuildingThatTheGameDoesntHaveNow)
{
    ResourceVendorData gone;
    gone.m_VendorId = ResourcesVendorSettingId(eng::Guid::random());
    gone.m_VendorLevel = 3;
    auto& data = Game.UserData<ResourceSystemUserData>();
    // Goes in ahead of the real building, so a service that dropped or overwrote unknown entries
    // would change the size or the front.
    data.m_Vendors.push_back(gone);
    Build();
    Pass(5);
    EXPECT_EQ(data.m_Vendors.size(), 2U);
    EXPECT_EQ(data.m_Vendors.front().m_VendorLevel, 3);
}

TEST_F(ResourcesSystemServiceTest, EndsUpgradesAtOnceForAPriceThatFallsWithTime)
{
    struct Case {
        double Minutes;
        int Price;
    };
    // The price has a floor of 5 and a ceiling of 550. Between them it grows more slowly than
    // time: a day costs 131, less than fifteen times the 9 for an hour.
    for (const Case& c : {Case{0, 5}, {30, 5}, {60, 9}, {600, 62}, {1440, 131}, {7800, 550}, {9000, 550}})
        EXPECT_EQ(Mine.GetAccelerationCost(eng::TimeSpan::ofHours(c.Minutes / 60)).Count, c.Price)
            << c.Minutes;
    Build();
    Pass(1.01);
    // The upgrade takes 50 and leaves 15, one short of the 16 for two full hours.
    Pay(50 + 15);
    Buildings().UpgradeVendor(Mine);
    EXPECT_FALSE(Buildings().FinishUpgrade(Mine)) << "two hours are worth 16";
    Pay(1);
    EXPECT_TRUE(Buildings().FinishUpgrade(Mine));
    EXPECT_FALSE(Buildings().FinishUpgrade(Mine));
    EXPECT_EQ(State().m_VendorLevel, 2);
}

TEST_F(ResourcesSystemServiceTest, RaisesAnEventWhenSomethingIsCollected)
{
    // Counts how often the event reaches it. It has to be repeatable, or a count of 1 wouldn't
    // show that the empty claim raised nothing.
    struct Thanks final : Command {
        explicit Thanks(const CommandEventId& event)
        {
            Events = {event};
            Repeatable = true;
        }
        eng::Task<> OnExecuteAsync() override
        {
            ++Count;
            return eng::finished();
        }
        int Count = 0;
    };
    const CommandEventId collected(eng::Guid::random());
    Game.Settings<GeneralCommandSetting>().m_RewardCollectedCommandEventId = collected;
    const auto thanks = std::make_shared<Thanks>(collected);
    Build();
    Game.Service<ICommandService>().RegisterCommand(thanks);
    Pass(2.1);
    Buildings().ClaimResources(Mine);
    Buildings().ClaimResources(Mine);
    // Gives the command a chance to run before its count is read.
    Game.Advance(1);
    EXPECT_EQ(thanks->Count, 1) << "there was nothing left";
}

TEST_F(ResourcesSystemServiceTest, TakesOnlyTimeWhereNoPriceIsNamed)
{
    // No coins are ever paid in here, so any price would make these calls fail. The second build
    // is still refused, which shows that the state is checked apart from the price.
    Mine.m_BuildCost = {};
    Mine.m_UpgradeData.front().Cost = {};
    Buildings();
    Game.Advance(5);
    EXPECT_TRUE(Buildings().BuildVendor(Mine));
    EXPECT_FALSE(Buildings().BuildVendor(Mine)) << "it is being built";
    Pass(1.1);
    EXPECT_TRUE(Buildings().CanUpgrade(Mine));
    EXPECT_TRUE(Buildings().UpgradeVendor(Mine));
}

TEST_F(ResourcesSystemServiceTest, YieldsMoreForEachPassThatNamesIt)
{
    struct Bonus final : IVendorBonusSettings {
        explicit Bonus(float share)
            : Share(share)
        {
        }
        float GetProductionBonus(const ResourcesVendorSettingId&) const override { return Share; }
        float Share;
    };
    const Bonus elsewhere(0), quarter(0.25f), half(0.5f);
    Build();
    Game.Context.Services().Unregister(Game.Context.Service<IVipSystemService>());
    Passes passes;
    Game.Context.Services().Register(passes);
    const auto yield = [&](const Bonus* first, const Bonus* second) {
        passes.Held = first;
        passes.AlsoHeld = second;
        return Buildings().GetVendorResource(Mine).Count;
    };
    Find.m_Resource.Count = 10;
    EXPECT_EQ(yield(nullptr, nullptr), 10);
    // A quarter of 10 is 2.5, and 12.5 becomes 13; the pass with a share of 0 adds nothing.
    EXPECT_EQ(yield(&elsewhere, &quarter), 13);
    // Shares are added up, 0.25 + 0.5 = 0.75, which gives 17.5 and then 18. Multiplied one after
    // the other they would give 18.75 and so 19.
    EXPECT_EQ(yield(&quarter, &half), 18) << "7.5 more, rounded up once";
    Game.Context.Services().Unregister(passes); // it goes before the game
}

} // namespace
} // namespace Corvane
