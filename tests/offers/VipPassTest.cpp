#include "TestGame.h"

#include "engine/data/DescribedJson.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "offers/vip/VipSystemService.h"
#include "userdata/time/ITimeService.h"
#include "userdata/time/TimeProviderData.h"

namespace Corvane {
namespace {

/// A pass of ten days that brings five gems on each, and a seal that keeps it for good.
struct VipPasses : testing::Test {
    TestGame game;
    const ItemSettingsID gems{game.Add<CurrencySettings>("gems")};
    VipPassSettingCollection& all = game.Add<VipPassSettingCollection>("passes");
    VipPassSetting& setting = game.Add<RoyalPrivilegePassSetting>("herald", all);
    VipTokenSetting& seal = game.Add<VipTokenSetting>("seal", game.Add<VipTokenSettingCollection>("tokens"));
    const VipPassSettingId pass{setting};

    void SetUp() override
    {
        setting.ResetTimeCondition = eng::makeFromJson<Condition>(
            eng::Json::parse(R"({"$type": "ConditionTimeNow", "m_Duration": 8640000000000})"));
        setting.m_DailyRewards = {{gems, 5}};
        setting.m_LifeTimeTokenSettingId = VipTokenSettingId(seal);
        seal.m_VipPassSettingId = pass;
    }
    VipSystemService& Passes() { return game.Service<VipSystemService>(); }
    IInventoryController& Inventory() { return game.Service<IInventoryController>(); }
    template <class Item> void Get(const Item& item) { Inventory().ClaimReward({{ItemSettingsID(item), 1}}); }
    void Wait(double days)
    {
        auto& time = game.Service<ITimeService>();
        time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(days));
        game.Advance(6);
    }
    int Claim()
    {
        const int before = Inventory().GetItemsCountByID(gems, false);
        Passes().ClaimReward(pass);
        return Inventory().GetItemsCountByID(gems, false) - before;
    }
};

TEST_F(VipPasses, GiveEachDayUntilTheyEnd)
{
    Get(setting);
    EXPECT_TRUE(Passes().IsPassActive(pass));
    EXPECT_EQ(Claim(), 5);
    EXPECT_EQ(Claim(), 0) << "once a day";
    Wait(1);
    EXPECT_EQ(Claim(), 5);
    Wait(8);
    EXPECT_TRUE(Passes().IsPassActive(pass));
    Wait(2);
    EXPECT_FALSE(Passes().IsPassActive(pass));
    EXPECT_EQ(Claim(), 5) << "the last day's gems were the player's already";
    EXPECT_EQ(Claim(), 0);
}

/// What grows while the game is closed is counted with the first update, too.
TEST_F(VipPasses, CountForTheTimeInWhichTheGameWasClosed)
{
    Get(setting);
    auto& time = game.Service<ITimeService>();
    time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(11));
    game.Run(static_cast<IActivate&>(Passes()).SetupBeforeActivate({})); // as at a start
    EXPECT_TRUE(Passes().IsPassActive(pass));
    Wait(0);
    EXPECT_FALSE(Passes().IsPassActive(pass));
}

TEST_F(VipPasses, LastLongerWhenBoughtAgain)
{
    Get(setting);
    Wait(5);
    Get(setting);
    EXPECT_EQ(Inventory().GetItems(ItemCategory::VipPass).size(), 1u);
    Wait(14);
    EXPECT_TRUE(Passes().IsPassActive(pass));
    Wait(2);
    EXPECT_FALSE(Passes().IsPassActive(pass));
}

TEST_F(VipPasses, LastTheirWholeTimeWhenTheOldOneIsJustOver)
{
    Get(setting);
    auto& services = game.Context.Service<GameDependencyManager>();
    services.OnGameplayRunning(true); // passes end after the battle
    Wait(14);
    Get(setting);
    services.OnGameplayRunning(false);
    Wait(9);
    EXPECT_TRUE(Passes().IsPassActive(pass));
}

TEST_F(VipPasses, BringOneDieADayAlsoWhenBoughtInABattle)
{
    const ItemSettingsID die(game.Add<CurrencySettings>("die"));
    game.Settings<VipSystemCommonSetting>().m_DailyDropSettingId = die;
    game.Start();
    auto& services = game.Context.Service<GameDependencyManager>();
    services.OnGameplayRunning(true);
    Get(setting);
    EXPECT_TRUE(Inventory().Consume({{die, 1}}));
    services.OnGameplayRunning(false);
    Wait(0);
    EXPECT_EQ(Inventory().GetItemsCountByID(die), 0);
    Wait(1);
    EXPECT_EQ(Inventory().GetItemsCountByID(die), 1);
}

TEST_F(VipPasses, BringNoSecondDieWhereItIsStillYesterday)
{
    const ItemSettingsID die(game.Add<CurrencySettings>("die"));
    game.Settings<VipSystemCommonSetting>().m_DailyDropSettingId = die;
    Get(setting);
    EXPECT_TRUE(Inventory().Consume({{die, 1}}));
    auto& zone = game.UserData<TimeProviderData>();
    const eng::TimeSpan west = zone.GetTimeZoneOffset() - eng::TimeSpan::ofHours(14);
    for (int start = 0; start < 20; ++start) // until the game believes it
        zone.UpdateTimeZone(west);
    Wait(0);
    EXPECT_EQ(Inventory().GetItemsCountByID(die), 0);
    Wait(2);
    EXPECT_EQ(Inventory().GetItemsCountByID(die), 1);
}

TEST_F(VipPasses, KeepTheFirstOnesPresentWhenBoughtAgain)
{
    setting.m_InstatRewards = {{gems, 100}};
    Get(setting);
    Get(setting);
    EXPECT_EQ(Claim(), 205) << "two presents, and the day's gems";
    Get(setting);
    EXPECT_EQ(Claim(), 100) << "the others were claimed";
}

TEST_F(VipPasses, BringWhatANewerVersionAdds)
{
    const ItemSettingsID crown(game.Add<CurrencySettings>("crown"));
    Get(setting);
    setting.m_RewardsToResetWithExpiration.emplace_back().m_Reward = {crown, 1};
    for (int start = 0; start < 2; ++start) {
        game.Run(static_cast<IActivate&>(Passes()).SetupBeforeActivate({}));
        EXPECT_EQ(Inventory().GetItemsCountByID(crown), 1);
    }
}

TEST_F(VipPasses, GiveWhenTheirOwnTimeSaysSo)
{
    setting.m_DailyRewardResetTimeCondition = eng::makeFromJson<Condition>(eng::Json::parse(
        R"({"$type": "ConditionTimeTodayStartOfDay", "m_Duration": 2592000000000})")); // 3 days
    Get(setting);
    EXPECT_EQ(Claim(), 5);
    Wait(1.5);
    EXPECT_EQ(Claim(), 0);
    Wait(1.5);
    EXPECT_EQ(Claim(), 5);
}

TEST_F(VipPasses, TellWhenASealKeepsThem)
{
    struct Page {
        int Refreshed = 0;
        eng::LifeMark Life;
        const eng::LifeMark& lifeMark() const { return Life; }
        void Refresh() { ++Refreshed; }
    } page;
    Get(setting);
    Passes().PassesChanged.add({&page, &Page::Refresh});
    Get(seal);
    EXPECT_EQ(page.Refreshed, 1);
    EXPECT_TRUE(Passes().IsPassActiveLifeTime(pass));
}

TEST_F(VipPasses, StayWithASeal)
{
    setting.m_InstatRewards = {{gems, 100}};
    Get(seal);
    EXPECT_TRUE(Passes().IsPassActiveLifeTime(pass));
    EXPECT_EQ(Claim(), 105);
    Wait(100);
    EXPECT_TRUE(Passes().IsPassActiveLifeTime(pass));
    EXPECT_EQ(Claim(), 105);
}

TEST_F(VipPasses, ComeBackAfterAVersionThatDoesntKnowTheirSeal)
{
    Get(seal);
    setting.m_LifeTimeTokenSettingId = {};
    Wait(11);
    EXPECT_FALSE(Passes().IsPassActive(pass));
    setting.m_LifeTimeTokenSettingId = VipTokenSettingId(seal);
    game.Run(static_cast<IActivate&>(Passes()).SetupBeforeActivate({}));
    EXPECT_TRUE(Passes().IsPassActiveLifeTime(pass));
}

} // namespace
} // namespace Corvane
