/*
 * Checks what a stage pays out: its loot after a battle, a chest for each star, and the reward of
 * an act whose stages have all their stars. The fixture fills roll tables with guaranteed items
 * only, so that each roll has a known result. The stage's own table stays empty until a test fills
 * it, so coins elsewhere come from chests at ten apiece, or from an act. Failure gets as much
 * attention as success: a chest that can't be rolled must stay unopened, both on the stage and in
 * the inventory.
 */
#include "CampaignFixture.h"

#include "abilities/loot/ChestService.h"
#include "abilities/loot/ChestSetting.h"
#include "castle/campaign/CampaignMessages.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "engine/data/DescribedJson.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/CurrencyCollections.h"
#include "shop/ShopCommonSetting.h"
#include "ui/sceneries/GameScenerySettingCollection.h"

namespace Corvane {
namespace {

using enum StageClearRewardType;
using enum StageClearRewardState;

/// A first stage that drops what `Drop` says, with a chest of coins for each star.
struct StageRewardsTest : CampaignFixture {
    // Drops is the loot of the stage, Coffer the content of the chest.
    RollTableSetting &Drops = Table("Drops"), &Coffer = Table("Coffer");
    const ItemSettingsID Coins{Game.Add<CurrencySettings>("coins")},
        Experience{Game.Add<CurrencySettings>("experience")}, Head{Game.Add<ScrollSetting>("head")},
        Boots{Game.Add<ScrollSetting>("boots")};
    ChestSetting& Chest = Game.Add<ChestSetting>("Chest");
    std::string Opened;

    StageRewardsTest()
    {
        // Tells the rewards which item is experience, since doubled and raided loot leave it out.
        Game.Settings<ItemSettingsCollection>().ExperienceID = Experience;
        const ScenerySetting& rewards = Game.Add<ScenerySetting>("Rewards"); // nobody sees it here
        Game.Settings<ChestSettingCollection>().ChestScenery = rewards;
        Game.Settings<GameScenerySettingCollection>().ItemReward = rewards;
        StageSetting& stage = *Stages[0];
        stage.Drops = Drops;
        Chest.m_RollTableId = Coffer;
        Drop(Coffer, {{Coins, 10}});
        // All four stars lead to the same chest, so the coins tell how many were opened, and only
        // the message tells which.
        for (ChestSettingId* chest :
            {&stage.ClearRewards, &stage.ClearRewardsHalf, &stage.ClearRewardsFull, &stage.ClearRewardsEpic})
            *chest = Chest;
    }
    // Makes a table with a single group and rules of its own. The rules and the rarity carry the
    // table's name, so that several tables don't share settings.
    RollTableSetting& Table(const char* name)
    {
        RollTableSetting& table = Game.Add<RollTableSetting>(name);
        table.m_Groups.resize(1);
        auto& rules = Game.Add<CommonRollRulesSetting>(std::string(name) + " rules");
        rules.FallbackRarity = Game.Add<RaritySetting>(std::string(name) + " rarity");
        table.m_Groups[0].m_CommonRules = rules;
        return table;
    }
    // Replaces what the table held before. Each setup has just one possible item with a single
    // amount, which leaves nothing to chance.
    static void Drop(RollTableSetting& table, const ItemList& items)
    {
        std::vector<GuaranteedItemRollSetup>& sure = table.m_Groups[0].m_GuaranteedItems;
        sure.clear();
        for (const InventoryItemCreateData& item : items) {
            GuaranteedItemRollSetup& setup = sure.emplace_back();
            setup.PossibleItems.resize(1);
            setup.PossibleItems[0].Item = item.Sid;
            setup.Amount = eng::Int2(item.Count);
        }
    }
    // Keeps the order of the items, so comparing texts also checks the order in which rewards are
    // listed.
    static std::string Text(const ItemList& items)
    {
        std::string text;
        for (const InventoryItemCreateData& item : items)
            text += item.Sid.ToString() + " " + std::to_string(item.Count) + "; ";
        return text;
    }
    StageRewards& Rewards() { return Game.Service<StageRewards>(); }
    int Has(const ItemSettingsID& item)
    {
        return Game.Service<IInventoryController>().GetItemsCountByID(item);
    }
    void OnOpened(StageClearRewardType chest) { Opened += std::string(eng::nameOf(chest)) + ";"; }
};

TEST_F(StageRewardsTest, ADefeatGivesItsShareOfTheLoot)
{
    struct Case {
        const char* Why;
        ItemList Drops;
        float Completion;
        const char* Granted;
    };
    // Coins and scrolls are cut in different ways. Each currency is scaled by itself, while
    // scrolls share one total: 3 and 2 make 5, half of that is 2.5, rounded to 2, and the boots at
    // the end of the list use it up. Items that come to zero aren't listed at all.
    const Case cases[] = {
        {"all of it", {{Coins, 5}, {Head, 3}}, 1, "coins 5; head 3; "},
        {"halves go to the even number: 2.5", {{Coins, 5}}, 0.5f, "coins 2; "},
        {"... and 3.5", {{Coins, 7}}, 0.5f, "coins 4; "},
        {"scrolls share 2.5, from the end on", {{Coins, 10}, {Head, 3}, {Boots, 2}}, 0.5f,
            "coins 5; boots 2; "},
        {"nothing", {{Coins, 10}, {Head, 3}}, 0, ""},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        Drop(Drops, c.Drops);
        EXPECT_EQ(Text(Rewards().ClaimStageReward(Stage(1), StageDifficulty::Common, c.Completion).Rewards),
            c.Granted);
    }
    Drop(Drops, {{Coins, 20}, {Experience, 50}});
    const RewardInfo won = Rewards().ClaimStageReward(Stage(1), StageDifficulty::Common, 1);
    // Returns just the second helping: 20 coins, not 40, and no experience.
    EXPECT_EQ(Text(Rewards().ClaimStageRewardDoubled(won, StageDifficulty::Common).Rewards), "coins 20; ");
    EXPECT_EQ(Text(Rewards().ClaimStageRewardRaid(Stage(1)).Rewards), "coins 20; ");
}

TEST_F(StageRewardsTest, ChestsWithABrokenTableStayClosed)
{
    const ItemSettingsID chest(Chest);
    auto& inventory = Game.Service<IInventoryController>();
    auto& chests = Game.Service<ChestService>();
    // Two chests in the inventory and one on the stage take different paths to the same table, and
    // both have to survive the failure.
    inventory.ClaimReward({{chest, 2}});
    Play(1, 0.5f);
    const auto openAll = [&] {
        EXPECT_EQ(Rewards().GetStageClearRewardState(Stage(1), First), Unlocked);
        // Collecting may throw on the broken table; the guard lets the test go on to the
        // inventory's chests.
        eng::guard(nullptr, [&] { Rewards().CollectStageReward(Stage(1), First); });
        eng::detach(
            chests.CollectAllChestFromInventory(Game.Settings<ChestSettingCollection>().ChestScenery));
    };
    // An id that looks valid but belongs to no table, unlike the empty one in a later test.
    Chest.m_RollTableId = RollTableSettingId(eng::Guid::random());
    openAll();
    EXPECT_EQ(Has(chest), 2);
    EXPECT_EQ(Has(Coins), 0);
    Chest.m_RollTableId = Coffer;
    // The check inside runs a second time here: the first star's chest must still be unlocked
    // after the failed attempt. One chest from the stage and two from the inventory then make 30
    // coins.
    openAll();
    EXPECT_EQ(Has(chest), 0);
    EXPECT_EQ(Has(Coins), 30);
}

TEST_F(StageRewardsTest, EachStarBringsAChestThatOpensOnce)
{
    Messages::Subscribe(CampaignMessages::STAGE_CHEST_OPENED, {this, &StageRewardsTest::OnOpened});
    // One letter for each chest in the order of AllChests, taken from the name of its state, such
    // as U for Unlocked.
    const auto states = [this] {
        std::string text;
        for (const StageClearRewardType chest : AllChests)
            text += eng::nameOf(Rewards().GetStageClearRewardState(Stage(1), chest))[0];
        return text;
    };
    EXPECT_EQ(states(), "LLLL");
    // Half completion is worth two stars, so two chests unlock.
    Play(1, 0.5f);
    EXPECT_EQ(states(), "UULL");
    Rewards().CollectStageReward(Stage(1), Second);
    // The second call must neither pay nor send a message again; the coins stay at 10.
    Rewards().CollectStageReward(Stage(1), Second);
    EXPECT_EQ(states(), "UCLL");
    EXPECT_EQ(Has(Coins), 10);

    Play(1, 1);
    Play(1, 1, StageDifficulty::Epic);
    EXPECT_EQ(states(), "UCUU");
    // Without a difficulty it opens the normal chests only. The second one was taken already, so
    // the first and third add 20 coins.
    Rewards().CollectAllStageReward(Stage(1));
    EXPECT_EQ(states(), "CCCU") << "the one of the hard difficulty stays";
    EXPECT_EQ(Has(Coins), 30);
    EXPECT_EQ(Opened, "Second;First;Third;");
}

TEST_F(StageRewardsTest, AChestStaysClosedWhenItsContentsCantBeRolled)
{
    Play(1, 1);
    Chest.m_RollTableId = {};
    // The roll has to come before the chest is marked as collected, or the player would lose it
    // with the exception.
    EXPECT_ANY_THROW(Rewards().CollectStageReward(Stage(1), First));
    EXPECT_EQ(Rewards().GetStageClearRewardState(Stage(1), First), Unlocked);

    auto& inventory = Game.Service<IInventoryController>();
    inventory.ClaimReward({{ItemSettingsID(Chest), 3}});
    // The inventory follows the same rule: chests are taken out only if their contents could be
    // rolled.
    Game.Run(Game.Service<ChestService>().CollectAllChestFromInventory(
        Game.Settings<ChestSettingCollection>().ChestScenery));
    EXPECT_EQ(Has(ItemSettingsID(Chest)), 3);
}

TEST_F(StageRewardsTest, ChestsInChestsOpenWithThem)
{
    ChestSetting& crate = Game.Add<ChestSetting>("Crate");
    RollTableSetting& table = Table("Crate table");
    crate.m_RollTableId = table;
    Drop(table, {{ItemSettingsID(Chest), 3}, {Head, 1}});
    const auto& chests = Game.Service<ChestService>();
    EXPECT_EQ(Text(chests.GetRewards(crate, ChestService::Nested::Keep)), "Chest 3; head 1; ");
    // Opened contents go behind the plain items. The three chests are rolled once together and
    // give 10 coins, not 30.
    EXPECT_EQ(Text(chests.GetRewards(crate, ChestService::Nested::Open)), "head 1; coins 10; ")
        << "a stack is one roll";
    // A crate that holds itself would open forever. At a certain depth the service gives up,
    // reports it, and hands out the crate unopened.
    Drop(table, {{ItemSettingsID(crate), 1}});
    EXPECT_EQ(Text(chests.GetRewards(crate, ChestService::Nested::Open)), "Crate 1; ") << "it ends at last";
    EXPECT_TRUE(Told.tell("packed too deep"));
}

TEST_F(StageRewardsTest, BoughtChestsOpenAtOnce)
{
    Chest.m_ChestSceneryId = Game.Settings<ChestSettingCollection>().ChestScenery;
    ShopCommonSetting shop;
    // The step after a purchase is created from its type name, just as it would be read from data.
    eng::fromJson(eng::Json::parse(R"({"m_RPP": [{"$type": "BuyChestRewardPostProcess"}]})"), shop);
    // Claims the goods into the inventory first and hands the result to the step, which then finds
    // the chests there to open.
    const auto buy = [&](const ItemList& goods) {
        const RewardInfo bought = Game.Service<IInventoryController>().ClaimReward(goods);
        Game.Run(shop.m_RPP.front()->ProcessReward(Game.Context, {bought}));
    };
    buy({{Head, 1}});
    EXPECT_EQ(Has(Coins), 0);
    // Each bought chest is rolled by itself, so two give 20 coins, unlike a stack inside another
    // chest.
    buy({{ItemSettingsID(Chest), 2}});
    EXPECT_EQ(Has(Coins), 20);
    EXPECT_EQ(Has(ItemSettingsID(Chest)), 0);
}

TEST_F(StageRewardsTest, AnActPaysOnceAndForAllOfItsStars)
{
    StoryActSetting& act = Game.Add<StoryActSetting>("Act", Game.Settings<StoryActSettingCollection>());
    act.Stages = {Stage(1)};
    act.Rewards = {{Coins, 7}};
    // Two of three stars aren't enough for the act, so the claim is refused and pays nothing.
    Play(1, 0.5f);
    EXPECT_FALSE(Rewards().ClaimActReward(act));
    Play(1, 1);
    EXPECT_EQ(Rewards().GetActStageRewardsState(act, First), Unlocked);
    EXPECT_TRUE(Rewards().ClaimActReward(act));
    EXPECT_FALSE(Rewards().ClaimActReward(act));
    EXPECT_EQ(Has(Coins), 7);
}

} // namespace
} // namespace Corvane
