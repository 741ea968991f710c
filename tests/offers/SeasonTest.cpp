#include "Reports.h"
#include "TestGame.h"

#include "castle/buildings/ResourcesVendorSetting.h"
#include "engine/data/DescribedJson.h"
#include "events/leagues/LeagueMessages.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/CurrencySettings.h"
#include "offers/passes/BattlePassService.h"
#include "offers/passes/DailyRewardPassService.h"
#include "settings/CheckedClass.h"
#include "shop/IPurchaseService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

struct Seasons : testing::Test {
    TestGame game;
    const ItemSettingsID medals{game.Add<CurrencySettings>("medals")};
    const ItemSettingsID gems{game.Add<CurrencySettings>("gems")};
    const ItemSettingsID crown{game.Add<CurrencySettings>("crown")};

    IInventoryController& Inventory() { return game.Service<IInventoryController>(); }
    int Gems() { return Inventory().GetItemsCountByID(gems, false); }
    void Wait(double days)
    {
        auto& time = game.Service<ITimeService>();
        time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(days));
        game.Advance(6);
    }
};

/// Two levels of ten medals each, for two weeks: five gems for everybody, fifty for who has a crown.
struct BattlePasses : Seasons {
    BattlePassSettingCollection& passes = game.Add<BattlePassSettingCollection>("passes");
    BattlePassSetting& free = game.Add<BattlePassSetting>("free", passes);
    BattlePassSetting& royal = game.Add<BattlePassSetting>("royal", passes);
    BattlePassVendorSetting& setting
        = game.Add<BattlePassVendorSetting>("seasons", game.Settings<BattlePassVendorSettingCollection>());
    const BattlePassVendorSettingId vendor{setting};

    void SetUp() override
    {
        free.m_Rewards = {{gems, 5}, {gems, 5}, {gems, 5}};
        royal.m_Rewards = {{gems, 50}, {gems, 50}, {gems, 50}};
        royal.m_UnlockItem = crown;
        setting.m_BattlePasses = {BattlePassSettingId(free), BattlePassSettingId(royal)};
        setting.m_LevelDatas = {10, 10};
        setting.TimeCondition = eng::makeFromJson<Condition>(
            eng::Json::parse(R"({"$type": "ConditionTimeNow", "m_Duration": 12096000000000})"));
        setting.m_Counts = eng::makeFromJson<GoalSettings>(
            eng::Json::parse(R"({"$type": "CountingGoalSettings", "What": "ItemEarned", "Of": [")"
                + medals.toText() + "\"]}"));
        game.Start();
        game.Advance(6);
    }
    BattlePassService& Pass() { return game.Service<BattlePassService>(); }
};

TEST_F(BattlePasses, RewardEachLevelOnceAndWhoGoesRoyalLaterMissesNothing)
{
    Pass().ClaimAllRewards(vendor);
    EXPECT_EQ(Gems(), 5) << "the first level is there from the start";
    Inventory().ClaimReward({{medals, 15}});
    Pass().ClaimAllRewards(vendor);
    Pass().ClaimAllRewards(vendor);
    EXPECT_EQ(Gems(), 10);
    Inventory().ClaimReward({{crown, 1}});
    Pass().ClaimAllRewards(vendor);
    EXPECT_EQ(Gems(), 110);
}

TEST_F(BattlePasses, RiseWithTheLastMedalThatALevelCosts)
{
    setting.m_LevelDatas = {10, 10, 10};
    const std::pair<int, int> cases[] = {{9, 0}, {1, 1}, {9, 1}, {1, 2}}; // medals more, the level then
    for (const auto& [more, level] : cases) {
        Inventory().ClaimReward({{medals, more}});
        EXPECT_EQ(Pass().GetSeason(vendor)->Progress.Level, level);
    }
}

TEST_F(BattlePasses, RiseByDeeds)
{
    setting.m_LevelDatas = {10, 10, 10};
    setting.m_Counts = eng::makeFromJson<GoalSettings>(
        eng::Json::parse(R"({"$type": "CountingGoalSettings", "What": "TrophiesMoved"})"));
    for (const auto& [trophies, level] : {std::pair{10, 1}, {-10, 2}}) { // who loses has fought, too
        Messages::Publish(LeagueMessages::ARENA_SCORE_CHANGED, trophies);
        EXPECT_EQ(Pass().GetSeason(vendor)->Progress.Level, level);
    }
}

TEST_F(BattlePasses, FollowTheHighestFloor)
{
    setting.m_LevelDatas = std::vector(10, 1);
    setting.m_CountsFrom = 3;
    setting.m_Counts = eng::makeFromJson<GoalSettings>(eng::Json::parse(
        R"({"$type": "CountingGoalSettings", "What": "DungeonFloorWon", "Farthest": true})"));
    struct Case {
        int Floor, Level;
        const char* Why;
    };
    const Case cases[] = {{13, 0, "past the last level already"}, {3, 0, "the first level's own"}, {6, 3, ""},
        {5, 3, "no record"}, {7, 4, ""}, {12, 9, "the last level"}, {13, 9, ""}};
    for (const Case& c : cases) {
        Deed won{DeedKind::DungeonFloorWon};
        won.Reached = c.Floor;
        Messages::Publish(DEED_DONE, won);
        game.Advance(6);
        EXPECT_EQ(Pass().GetSeason(vendor)->Progress.Level, c.Level) << c.Floor << ' ' << c.Why;
    }
}

TEST_F(BattlePasses, FollowWhatThePlayerHasReachedBefore)
{
    Wait(15);
    setting.m_LevelDatas = {1, 1, 1};
    setting.m_CountsFrom = -1;
    setting.m_Counts = eng::makeFromJson<GoalSettings>(
        eng::Json::parse(R"({"$type": "MeasuringGoalSettings", "What": "PlayerLevel"})"));
    game.Advance(6);
    EXPECT_EQ(Pass().GetSeason(vendor)->Progress.Level, 2) << "a player's first level is 1";
    EXPECT_TRUE(MistakesOf(setting).empty());
    setting.ManualReset = true;
    EXPECT_EQ(MistakesOf(setting).size(), 1u) << "all rewards at once, again and again";
}

TEST_F(BattlePasses, KeepWhatWasLeftWhenTheyBeginAnewByThemselves)
{
    setting.ManualReset = true;
    setting.ManualResetDuration = eng::TimeSpan::ofDays(2);
    Inventory().ClaimReward({{medals, 20}});
    Wait(0);
    Wait(3);
    EXPECT_EQ(Pass().GetSeason(vendor)->Progress.Level, 0);
    Pass().ClaimUnclaimedRewards();
    EXPECT_EQ(Gems(), 10);
    Inventory().ClaimReward({{medals, 20}});
    Pass().ResetManually(vendor); // the player is faster
    Pass().ClaimUnclaimedRewards();
    EXPECT_EQ(Gems(), 20);
}

/// Live settings come and go: what they have added to a season is there again with them.
TEST_F(BattlePasses, KeepLevelsAndDaysThatOnlyLiveSettingsHave)
{
    setting.m_LevelDatas = {10, 10, 10, 10};
    Inventory().ClaimReward({{medals, 30}, {crown, 1}});
    setting.m_LevelDatas = {10, 10};
    game.Advance(6);
    EXPECT_EQ(Pass().GetSeason(vendor)->GetKnownLevel(), 1);
    setting.ManualReset = true;
    EXPECT_FALSE(Pass().CanUserManualReset(vendor)) << "he is farther than these levels go";
    setting.m_LevelDatas = {10, 10, 10, 10};
    game.Advance(6);
    EXPECT_EQ(Pass().GetSeason(vendor)->GetKnownLevel(), 3);

    BattlePassVendorData& season = game.UserData<BattlePassUserData>().m_Vendors.front();
    season.StartTime = {2024, 5, 1}; // a Wednesday
    season.ResetTime = eng::DateTime(2024, 5, 3);
    setting.TimeCondition = eng::makeFromJson<Condition>(eng::Json::parse(
        R"({"$type": "ConditionTimeDayOfWeek", "m_Day": "Wednesday", "m_Duration": 4320000000000})"));
    Wait(3);
    EXPECT_EQ(season.Progress.Level, 3) << "it has got three days more";
    EXPECT_TRUE(Pass().IsPassUnlocked(BattlePassSettingId(royal)));
}

TEST_F(BattlePasses, KeepWhatWasLeftWhenASeasonEnds)
{
    Inventory().ClaimReward({{medals, 15}, {crown, 1}});
    Wait(15);
    EXPECT_EQ(Pass().GetSeason(vendor)->Progress.Level, 0) << "a new season has begun";
    EXPECT_FALSE(Pass().IsPassUnlocked(BattlePassSettingId(royal))) << "a crown holds for one";
    Pass().ClaimUnclaimedRewards();
    EXPECT_EQ(Gems(), 110);
    Pass().ClaimUnclaimedRewards();
    EXPECT_EQ(Gems(), 110);
}

TEST_F(BattlePasses, LeaveANewerVersionItsRewards)
{
    ItemList& left = game.UserData<BattlePassUserData>().m_UnclaimedRewards;
    left = {{gems, 3}, {ItemSettingsID(eng::Guid::random()), 7}, {gems, 4}};
    Wait(15);
    EXPECT_TRUE(Pass().HasUnclaimedRewards());
    Pass().ClaimUnclaimedRewards();
    EXPECT_EQ(Gems(), 12) << "with the first level's";
    EXPECT_FALSE(Pass().HasUnclaimedRewards());
    ASSERT_EQ(left.size(), 1u);
    EXPECT_EQ(left[0].Count, 7);
}

/// Three days that bring five gems each, and fifty more for who has a crown.
struct DayPasses : Seasons {
    ShopProductSettings& golden = game.Add<ShopProductSettings>("golden days");

    void SetUp() override
    {
        golden.m_PriceTiers.emplace_back().Data = {static_cast<int>(PriceType::Free), 0, 1, 0};
        golden.ItemRewards = true;
        golden.Rewards = {{crown, 1}};
        auto& setting = game.Settings<DailyRewardPassSetting>();
        setting.m_PaidRewards.resize(2);
        setting.m_PaidRewards[1].PaidItemId = crown;
        setting.m_PaidRewards[1].Product = ShopProductSettingsId(golden);
        setting.m_Tiers.resize(3);
        for (DailyRewardPassTier& day : setting.m_Tiers) {
            day.RewardSlots.resize(2);
            day.RewardSlots[0].Rewards = {{gems, 5}};
            day.RewardSlots[1].Rewards = {{gems, 45}, {gems, 5}};
            day.UnlockPrice = {gems, 2};
        }
        game.Start();
        game.Advance(6);
    }
    DailyRewardPassService& Days() { return game.Service<DailyRewardPassService>(); }
};

/// Whatever designers ask: also services that start after the pass.
TEST(DayPass, WaitsForItsCondition)
{
    for (const bool asksBuilding : {true, false}) {
        TestGame game;
        const Reports reports;
        game.Settings<ItemSettingsCollection>().m_TrackedBalancesItems
            = {ItemSettingsID(game.Add<CurrencySettings>("gems"))}; // without any it complains
        const auto& mine
            = game.Add<ResourcesVendorSetting>("mine", game.Settings<ResourcesVendorSettingCollection>());
        auto& setting = game.Settings<DailyRewardPassSetting>();
        setting.m_Tiers.resize(1);
        setting.ActivateCondition = eng::makeFromJson<Condition>(eng::Json::parse(asksBuilding
                ? R"({"$type": "ConditionBuildingWorks", "m_Building": ")" + mine.GetId() + "\"}"
                : R"({"$type": "ConditionArenaNews"})"));
        game.Start();
        EXPECT_FALSE(game.Service<DailyRewardPassService>().IsActive());
        EXPECT_EQ(reports.text(), "");
    }
}

TEST_F(DayPasses, LetPlayersBuyADayThatTheyMissed)
{
    DailyRewardPassService& days = Days();
    EXPECT_EQ(days.GetTierState(1), DailyRewardPassTierState::NotAvailable);
    days.TakeTier(0);
    days.TakeTier(0);
    EXPECT_EQ(Gems(), 5);
    Wait(2);
    Inventory().Consume(ItemList{{gems, 5}});
    EXPECT_TRUE(days.TakeTier(1).Rewards.empty());
    EXPECT_EQ(days.GetTierState(1), DailyRewardPassTierState::Buy) << "who can't pay may come back";
    Inventory().ClaimReward({{gems, 5}});
    days.TakeTier(2);
    EXPECT_EQ(Gems(), 10);
    days.TakeTier(1);
    EXPECT_EQ(Gems(), 13);
    Wait(1);
    EXPECT_EQ(days.GetTierState(0), DailyRewardPassTierState::SignIn) << "it begins anew";
}

TEST_F(DayPasses, HandOverWhatWasReadyWhenTheyEnd)
{
    Days().TakeTier(0);
    EXPECT_EQ(Gems(), 5);
    Inventory().ClaimReward({{crown, 1}});
    Wait(2);
    EXPECT_EQ(Gems(), 5);
    Wait(1);
    EXPECT_EQ(Gems(), 110) << "the first day's fifty, all of the last, nothing of the one that was missed";
    EXPECT_FALSE(Days().HasPaidReward(1)) << "a crown holds for one round";
}

TEST_F(DayPasses, LeaveWhatWasBoughtByAnOldClockForTheDaysThatBegin)
{
    auto& shop = game.Service<IPurchaseService>();
    for (const bool isOldClock : {true, false}) { // from the first wait on, the time is known
        ASSERT_EQ(game.Run(shop.BuyShopProduct(golden)), PurchaseStatus::Success);
        Wait(3);
        EXPECT_EQ(Days().HasPaidReward(1), isOldClock);
        Wait(3);
        EXPECT_FALSE(Days().HasPaidReward(1));
    }
}

/// The store may hand over what it owes before the game has looked at the clock.
TEST_F(DayPasses, LeaveWhatCameWhenTheyWereOverForTheDaysThatBegin)
{
    game.UserData<DailyRewardPassUserData>().m_EndDate = game.Service<ITimeService>().Now();
    Inventory().ClaimReward({{crown, 1}});
    game.Service<IPurchaseService>().Delivered.tell(ShopProductSettingsId(golden));
    game.Advance(2);
    EXPECT_TRUE(Days().HasPaidReward(1));
}

} // namespace
} // namespace Corvane
