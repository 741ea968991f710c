#include "TestGame.h"

#include "abilities/loot/ChestSetting.h"
#include "cards/BaseUnitSetting.h"
#include "engine/data/DescribedJson.h"
#include "events/arena/ArenaSettings.h"
#include "inventory/InventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "inventory/items/TokenSettings.h"
#include "inventory/items/UnitInventory.h"
#include "quests/IUserLevelData.h"
#include "quests/awards/AwardUserData.h"
#include "userdata/Migrations.h"
#include "userdata/PlayerSettings.h"
#include "userdata/time/TimeProviderData.h"

namespace Corvane {
namespace {

/// A player of level 5 and an update that brings an archer for level 4.
struct MigrationsTest : testing::Test {
    TestGame game;
    BaseUnitSetting& archer = game.Add<BaseUnitSetting>("archer", game.Settings<UnitsSettingCollection>());
    UnitCardUnlockTokenSetting& token = game.Add<UnitCardUnlockTokenSetting>("archer token");
    const ItemSettingsID coins{game.Add<CurrencySettings>("coins")};

    void SetUp() override
    {
        archer.m_CanBeUnlocked = true;
        archer.m_UnlockLevel = 4;
        token.m_UnitSettingIdToUnlock = archer;
        auto& level = game.UserData<IUserLevelData>();
        level.SetLevel(5);
        level.SetLevelAsAnnounced(5);
    }
    UserInventory& Items() { return game.Service<InventoryController>().GetUserInventory(); }
    int Coins() { return game.Service<InventoryController>().GetItemsCountByID(coins, false); }
    /// Once more than the player should notice.
    void Run(const std::string& step)
    {
        const auto migration = eng::makeFromJson<MigrationModule>(eng::Json::parse(step));
        for (int start = 0; start < 2; ++start)
            migration->Migrate(game.Context);
    }
    bool HasArcher()
    {
        const ItemPointer item = Items().Inventory(ItemCategory::Unit).GetFirstItem(archer.GetGuid());
        return item && dynamic_cast<UnitInventoryItem&>(*item).IsUnlocked();
    }
};

TEST_F(MigrationsTest, OpenTheCardsOfLevelsThatThePlayerHasPassed)
{
    struct Case {
        const char* Why;
        int Announced, UnlockLevel;
        bool CanBeUnlocked, IsOpen;
    };
    const Case cases[] = {
        {"the level is yet to come", 5, 6, true, false},
        {"its reward is yet to come", 3, 4, true, false},
        {"nobody can have it now", 5, 4, false, false},
        {"its reward came before the archer", 4, 4, true, true},
    };
    for (const Case& c : cases) {
        game.UserData<IUserLevelData>().SetLevelAsAnnounced(c.Announced);
        archer.m_UnlockLevel = c.UnlockLevel;
        archer.m_CanBeUnlocked = c.CanBeUnlocked;
        Run(R"({"$type": "MigrationEverytime_UnlockUnits"})");
        EXPECT_EQ(HasArcher(), c.IsOpen) << c.Why;
    }
}

TEST_F(MigrationsTest, GiveNewStartingItemsToOldPlayersOnce)
{
    NewUserItem spent{{coins, 250}}, kept{{coins, 3}}, unlocked{{ItemSettingsID(token), 1}};
    spent.EnsureOwned = false;
    game.Settings<PlayerSettings>().UserSetup = {spent, kept, unlocked};
    Run(R"({"$type": "MigrationEverytime_UserDefaults"})");
    EXPECT_EQ(Coins(), 3);
    EXPECT_TRUE(HasArcher());
}

TEST_F(MigrationsTest, GrantWhatAnUpdateBringsToWhomeverIsOldEnough)
{
    const std::string item = R"({"Item": {"Sid": ")", token = this->token.GetGuid().toShortText(),
                      coin = coins.GetGuid().toShortText();
    Run(R"({"$type": "NewItemsOfUpdate", "AddItems": [)" + item + token
        + R"(", "Count": 2}, "UserLevel": 4},)" + item + coin + R"(", "Count": 10}, "UserLevel": 5},)" + item
        + coin + R"(", "Count": 1000}, "UserLevel": 6}]})");
    EXPECT_TRUE(HasArcher());
    EXPECT_EQ(Coins(), 20) << "the document remembers which of them ran";
}

TEST_F(MigrationsTest, TakeWhatIsTooManyOrGoneForGood)
{
    auto& arena = game.Settings<ArenaSettings>();
    arena.Ticket.Sid = coins;
    Items().AddItem({coins, 8});
    Run(R"({"$type": "Migration6_ArenaTicketAmountCapper"})");
    EXPECT_EQ(Coins(), arena.BaseTicketCapacity);

    const ItemSettingsID chest(game.Add<ChestSetting>("chest"));
    Items().AddItem({chest, 1});
    InventoryBase& chests = Items().Inventory(ItemCategory::Chest);
    const ItemPointer gone = chests.MakeItem();
    eng::fromJson(eng::Json::parse(R"({"Sid": "aaaaaaaaaaaaaaaaaaaaaA", "ID": {"x": 777, "y": 3}})"), *gone);
    chests.AddItem(gone);
    Run(R"({"$type": "Migration7_CleanUpDeletedChests"})");
    ASSERT_EQ(chests.GetSavedItems().size(), 1u);
    EXPECT_EQ(chests.GetSavedItems().front()->GetSettingsID(), chest);
}

TEST_F(MigrationsTest, PayNobodyAgainWhenAnAwardGetsAnEasierFirstTier)
{
    auto& award = game.Add<AwardSetting>("foes");
    award.Counts = eng::makeFromJson<GoalSettings>(
        eng::Json::parse(R"({"$type": "CountingGoalSettings", "What": "EnemyDefeated"})"));
    const auto setTiers = [&](const std::vector<int>& goals) {
        award.Tiers.clear();
        for (const int goal : goals)
            award.Tiers.push_back({goal, {{coins, goal}}});
    };
    struct Case {
        const char* Why;
        int Count;
        bool IsOneTime;
        int PaidBefore, PaidAfter;
    };
    const Case cases[] = {
        {"on the first tier", 400, false, 0, 0},
        {"on the last one", 2100, false, 500, 0},
        {"the last one has come again", 4600, false, 4500, 0},
        {"all is done", 4600, true, 2500, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        award.IsOneTime = c.IsOneTime;
        setTiers({500, 2000});
        auto& saved = game.UserData<AchievementUserData>();
        saved.Awards = {Award(AwardSettingId(award))};
        saved.Awards[0].SetCount(c.Count, award.Ladder());
        const auto claimAll = [&] {
            int paid = 0;
            while (const RewardStep* step = saved.Awards[0].Claim(award.Ladder()))
                paid += step->Goal;
            return paid;
        };
        EXPECT_EQ(claimAll(), c.PaidBefore);
        setTiers({100, 500, 2000});
        Run(R"({"$type": "Migration21_AchievementIntroductoryTiers", "Achievements": [")"
            + award.GetGuid().toShortText() + "\"]}");
        EXPECT_EQ(claimAll(), c.PaidAfter);
    }
}

TEST_F(MigrationsTest, GiveBackAFirstStartThatWasLost)
{
    struct Case {
        const char* Why;
        int SavedDays;
        eng::DateTime First, Expected;
    };
    const Case cases[] = {
        {"it is older than the fault", 100, {2026, 3, 1}, {2026, 3, 1}},
        {"so many days ago there was no fault yet", 100, {2026, 10, 20}, {2026, 7, 8}},
        {"the medal knows no more than the clock", 12, {2026, 10, 20}, {2026, 10, 20}},
        {"no medal was ever worked on", 0, {2026, 10, 20}, {2026, 10, 20}},
    };
    auto& medal = game.Add<AwardSetting>("days");
    medal.Counts = eng::makeFromJson<GoalSettings>(
        eng::Json::parse(R"({"$type": "MeasuringGoalSettings", "Measure": "DaysSinceStart"})"));
    auto& time = game.UserData<TimeProviderData>();
    for (const Case& c : cases) {
        Award award{AwardSettingId(medal)};
        award.SetCount(c.SavedDays, medal.Ladder());
        game.UserData<MedalUserData>().Awards = {award};
        time.SetFirstStartTime(c.First);
        time.Login({2026, 11, 1});
        Run(R"({"$type": "Migration22_FirstStartTime", "LifetimeDaysMedal": ")"
            + medal.GetGuid().toShortText() + "\"}");
        EXPECT_EQ(time.GetFirstStartTime(), c.Expected) << c.Why;
    }
}

} // namespace
} // namespace Corvane
