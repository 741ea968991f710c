/*
 * Checks roll tables: first the arithmetic that turns a type, two values and a level into an
 * amount or a weight, then whole tables that RollTableService rolls or previews. The fixture
 * builds a fresh game for each test, with a few settings and one table whose group 0 the tests
 * fill before they roll. Rolled lists are mostly compared as text, which checks item, rarity,
 * count and order at once. Tests that need another kind of table add it themselves and ask the
 * service for it by id.
 */
#include "Reports.h"
#include "TestGame.h"

#include "abilities/loot/RollTableService.h"
#include "cards/BaseUnitSetting.h"
#include "cards/CardService.h"
#include "cards/gems/GemSetting.h"
#include "engine/data/Random.h"
#include "inventory/InventoryController.h"
#include "inventory/items/CurrencyCollections.h"
#include "inventory/items/TokenSettings.h"
#include "inventory/items/UnitInventory.h"

#include <map>

namespace Corvane {
namespace {

using enum ItemAmountCalculationType;

TEST(RollTableMath, GivesTheFiguresThatTablesAreBalancedOn)
{
    struct Case {
        const char* Why;
        ItemAmountCalculationType Type;
        eng::Int2 Values;
        int Level;
        eng::Int2 Amount;
        double Weight;
    };
    // Apart from the peak, the formulas add their part to X: the line gives 2 + 4 * 3 = 14, and
    // gold at level 50 gives 10 + 5 * floor(8.78) = 50. An amount as it stands ignores the level,
    // and its weight is the lower value, 3. Around a peak the amount is a hundred times the
    // weight, which halves two levels away from level 7 at a size of 4.
    const Case cases[] = {
        {"an amount as it stands", UseAmount, {3, 7}, 9, {3, 7}, 3},
        {"gold at the start", BF_Stage_Drop_Gold_X_p_Equation_YisLogOffset, {10, 0}, 1, {10, 10}, 10},
        {"5 * floor(log10(10.8) * 8.5)", BF_Stage_Drop_Gold_X_p_Equation_YisLogOffset, {10, 0}, 50, {50, 50},
            50},
        {"a formula may begin below 0", BF_Stage_Drop_Scrolls_X_p_Equation, {5, 0}, 1, {4, 4}, 4},
        {"a line", BF_Stage_X_p_StageLevel_x_Y, {2, 3}, 4, {14, 14}, 14},
        {"amounts stop at 0, weights don't", BF_Stage_X_p_StageLevel_x_Y, {-10, 1}, 4, {0, 0}, -6},
        {"3 * floor(log10(4) * 30 - 9)", BF_Stage_Drop_Units_X_p_Equation, {1, 0}, 25, {28, 28}, 28},
        {"the peak", BF_Stage_Rarity_XpeakLevel_YsizeOfPeak, {-7, 4}, 7, {100, 100}, 1},
        {"two levels beside it", BF_Stage_Rarity_XpeakLevel_YsizeOfPeak, {-7, 4}, 9, {50, 50}, 0.5},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        EXPECT_EQ(RollTableMath::CalculateAmount(c.Type, c.Values, c.Level), c.Amount);
        EXPECT_DOUBLE_EQ(RollTableMath::CalculateWeight(c.Type, c.Values, c.Level), c.Weight);
    }
}

/// A table with rubies, that are rare or epic, and with coins.
struct RollTableTest : testing::Test {
    // Declared first, because the initialisers below add their settings to it, and members are
    // made in the order of declaration.
    TestGame game;
    Reports reports;
    const RaritySettingId rare{game.Add<RaritySetting>("rare")}, epic{game.Add<RaritySetting>("epic")};
    GemSetting& rubySetting = game.Add<GemSetting>("ruby");
    const ItemSettingsID ruby{rubySetting}, coins{game.Add<CurrencySettings>("coins")},
        dust{game.Add<CurrencySettings>("dust")};
    CommonRollRulesSetting& rules = game.Add<CommonRollRulesSetting>("rules");
    RollTableSetting& table = game.Add<RollTableSetting>("table");

    void SetUp() override
    {
        rubySetting.m_RI.resize(2);
        rubySetting.m_RI[0].RId = rare;
        rubySetting.m_RI[1].RId = epic;
        // Rare comes three times in four where both are open. Tests replace this list later and
        // still see the effect, since the group refers to the rules and holds no copy of them.
        rules.Rarities = {Often(rare, 3), Often(epic, 1)};
        rules.FallbackRarity = rare;
        Group(table);
    }
    RollGroup& Group(RollTableSetting& of)
    {
        of.m_Groups.emplace_back().m_CommonRules = rules;
        return of.m_Groups.back();
    }
    static RarityOccurence Often(const RaritySettingId& rarity, double weight)
    {
        RarityOccurence occurence;
        occurence.Rarity = rarity;
        occurence.Weight = weight;
        return occurence;
    }
    static ItemRoll Of(const ItemSettingsID& item, double weight = 1, eng::Int2 amount = {1, 1})
    {
        ItemRoll roll;
        roll.Item = item;
        roll.Weight = weight;
        roll.Amount = amount;
        return roll;
    }
    // The amount given here is the one that counts for a guaranteed roll, not the amount of the
    // item inside it. TellsGroupsAsOneThing relies on this.
    static GuaranteedItemRollSetup Surely(const std::vector<ItemRoll>& items, eng::Int2 amount = {1, 1})
    {
        GuaranteedItemRollSetup setup;
        setup.PossibleItems = items;
        setup.Amount = amount;
        return setup;
    }
    RollTableService& Service() { return game.Service<RollTableService>(); }
    ItemList Roll(const RollSetupData& data = {})
    {
        return Service().GetItems(RollTableSettingId(table), data);
    }
    static std::string Text(const ItemList& items)
    {
        // Keeps the order of the list and ends each entry with a semicolon and a space, so an
        // empty list gives an empty text.
        std::string text;
        for (const InventoryItemCreateData& item : items)
            text += item.Sid.ToString() + (item.Rid.IsEmpty() ? "" : "/" + item.Rid.ToString()) + " "
                + std::to_string(item.Count) + "; ";
        return text;
    }
};

TEST_F(RollTableTest, DropsByItsWeights)
{
    table.m_Groups[0].m_GenericItems.Items = {Of(ruby, 1), Of(coins, 4, {2, 3})};
    // A fixed seed makes the tally the same on each run, so chance can't fail the test now and
    // then.
    eng::sharedRandom().seed(1);
    constexpr int Rolls = 100'000;
    std::map<std::string, int> drops;
    for (int i = 0; i < Rolls; ++i)
        ++drops[Text(Roll({.Count = 1}))];
    // Coins have 4 of 5 parts of the weight, halved between the counts 2 and 3: 0.4 each. Rubies
    // have the fifth part, split 3 to 1 by rarity: 0.2 * 0.75 = 0.15 and 0.2 * 0.25 = 0.05.
    const std::map<std::string, double> shares
        = {{"coins 2; ", 0.4}, {"coins 3; ", 0.4}, {"ruby/rare 1; ", 0.15}, {"ruby/epic 1; ", 0.05}};
    // With equal sizes, an unexpected drop means that a listed one is missing. The loop then reads
    // that one as 0 and fails.
    ASSERT_EQ(drops.size(), shares.size());
    for (const auto& [drop, share] : shares)
        EXPECT_NEAR(drops[drop] / double(Rolls), share, 0.005) << drop; // three times the deviation at most
}

TEST_F(RollTableTest, AvoidsRepeatsAsTheTableWants)
{
    // Merging would join equal items into one entry and hide the repeats that are counted here.
    table.m_MergeStackableItems = false;
    RollGroup& group = table.m_Groups[0];
    group.m_GenericItems.Items = {Of(coins), Of(dust)};
    rules.Rarities = {Often(rare, 1)};
    // Three rolls out of two kinds must repeat one, so the size tells whether repeats were let
    // through.
    const auto kinds = [&](RollUniqueType unique) {
        group.m_RollUniqueItems = unique;
        return Roll({.Count = 3});
    };
    EXPECT_EQ(kinds(RollUniqueType::None).size(), 3u);
    EXPECT_EQ(kinds(RollUniqueType::TestSearchFast).size(), 3u);
    const ItemList unique = kinds(RollUniqueType::TrueUniqueSlow);
    // The third roll yields nothing, for both kinds are taken by then. This is an ASSERT because
    // the next line reads both entries.
    ASSERT_EQ(unique.size(), 2u);
    EXPECT_FALSE(unique[0].Sid == unique[1].Sid);
}

TEST_F(RollTableTest, GivesWhatIsGuaranteedWhereTheTableSays)
{
    RollGroup& group = table.m_Groups[0];
    group.m_GenericItems.Items = {Of(dust)};
    // The last setup has nothing to choose from: it adds no item to the result, and a report tells
    // of it.
    group.m_GuaranteedItems = {Surely({Of(coins)}, {7, 7}), Surely({Of(coins)}, {5, 5}), Surely({})};
    // Generic items come first unless the group says otherwise, and the two lots of coins merge: 7
    // + 5 = 12.
    EXPECT_EQ(Text(Roll({.Count = 2})), "dust 2; coins 12; ");
    EXPECT_TRUE(reports.tell("guaranteed items"));
    group.m_GuaranteedFirst = true;
    EXPECT_EQ(Text(Roll({.Count = 1, .MergeResults = false})), "coins 7; coins 5; dust 1; ");

    table.m_AddToProgressLevel = 5;
    group.m_GuaranteedItems = {Surely({Of(coins)}, {0, 2})};
    group.m_GuaranteedItems[0].MathType = BF_Stage_X_p_StageLevel_x_Y;
    // The table adds 5 to progress level 3, so the line gives 0 + 8 * 2 = 16 coins. A count of 0
    // leaves out the generic dust, but not what is guaranteed.
    EXPECT_EQ(Text(Roll({.ProgressLevel = 3, .Count = 0})), "coins 16; ");
}

TEST_F(RollTableTest, RaritiesAndItemsOpenWithThePlayersLevel)
{
    auto& unlocks = game.Add<RarityRuleSetting>("unlocks");
    unlocks.UnlockRules.resize(1);
    unlocks.UnlockRules[0].Rarity = epic;
    unlocks.UnlockRules[0].UnlockLvl = 10;
    rules.RarityRules = unlocks;
    // Epic is the only choice, so below its unlock level no rarity is left, and that is when
    // FallbackRarity steps in. The unlock level itself is enough to open it.
    rules.Rarities = {Often(epic, 1)};
    table.m_Groups[0].m_GuaranteedItems = {Surely({Of(ruby)})};
    EXPECT_EQ(Text(Roll({.PlayerLevel = 9})), "ruby/rare 1; ") << "the fallback";
    EXPECT_EQ(Text(Roll({.PlayerLevel = 10})), "ruby/epic 1; ");
    table.m_AddToPlayerLevel = 2;
    EXPECT_EQ(Text(Roll({.PlayerLevel = 8})), "ruby/epic 1; ") << "a table for those who are further";
    table.m_AddToPlayerLevel = 0;
    // A locked item has no fallback as a rarity has: the roll gives nothing.
    rubySetting.m_UnlocksAfter = 11;
    EXPECT_EQ(Text(Roll({.PlayerLevel = 10})), "");
}

TEST_F(RollTableTest, GivesOnlyWhatThePlayerLacks)
{
    auto& skins = game.Add<RollTableUnownedItemsSetting>("skins");
    Group(skins).m_GuaranteedItems = {Surely({Of(coins), Of(dust)})};
    skins.m_FallbackItem = InventoryItemCreateData(ruby);
    const RollTableSettingId id(skins);
    game.Service<InventoryController>().ClaimReward({{coins}}, {});
    // If coins could still come as often as dust, 20 rolls would miss them about once in a million
    // runs.
    for (int i = 0; i < 20; ++i)
        ASSERT_EQ(Text(Service().GetItems(id)), "dust 1; ");
    game.Service<InventoryController>().ClaimReward({{dust}}, {});
    EXPECT_EQ(Text(Service().GetItems(id)), "ruby 1; ");
}

TEST_F(RollTableTest, LeavesOutLockedCardsWhereTheTableSays)
{
    auto& units = game.Settings<UnitsSettingCollection>();
    auto& archer = game.Add<BaseUnitSetting>("archer", units);
    archer.m_CanBeUnlocked = true;
    ItemRoll cards;
    cards.Group = units;
    auto& pack = game.Add<RollTableRemovesLockedUnits>("pack", game.Settings<RollTableSettingCollection>());
    // Both tables get the same roll, so only their types can make the results differ. The
    // fixture's table already has its group, while the pack needs one.
    for (RollTableSetting* each : {&table, static_cast<RollTableSetting*>(&pack)})
        (each == &table ? table.m_Groups[0] : Group(pack)).m_GuaranteedItems = {Surely({cards})};
    EXPECT_EQ(Text(Roll()), "archer 1; ");
    EXPECT_EQ(Text(Service().GetItems(RollTableSettingId(pack))), "");
    EXPECT_THROW(Service().RegisterRollOverride(RollTableSettingId(pack), {}), eng::Error);
}

TEST_F(RollTableTest, PrefersCardsThatCanStillRise)
{
    auto& units = game.Settings<UnitsSettingCollection>();
    auto &grown = game.Add<BaseUnitSetting>("grown", units),
         &growing = game.Add<BaseUnitSetting>("growing", units);
    grown.m_CanBeUnlocked = growing.m_CanBeUnlocked = true;
    grown.m_UpgradePriceData.resize(1); // level 1 is its highest
    growing.m_UpgradePriceData.resize(2);
    ItemRoll cards;
    cards.Group = units;
    auto& pack = game.Add<RollTableRemovesLockedUnits>("pack", game.Settings<RollTableSettingCollection>());
    Group(pack).m_GuaranteedItems = {Surely({cards})};
    const auto unlock = [&](const BaseUnitSetting& unit) {
        auto& token = game.Add<UnitCardUnlockTokenSetting>("token of " + unit.GetName());
        token.m_UnitSettingIdToUnlock = unit;
        game.Service<CardService>().UseUnlockToken(token, 1);
    };
    // Growing is still locked here and left out, so the card at its highest level is all that
    // remains.
    unlock(grown);
    EXPECT_EQ(Text(Service().GetItems(RollTableSettingId(pack))), "grown 1; ") << "better than nothing";
    unlock(growing);
    int useful = 0;
    for (int i = 0; i < 50; ++i)
        useful += Text(Service().GetItems(RollTableSettingId(pack))) == "growing 1; ";
    // With both cards unlocked, an even choice would give about 25. Two misses are allowed, so the
    // preference has to be strong but not absolute.
    EXPECT_GE(useful, 48);
}

TEST_F(RollTableTest, GivesCardsOfAllWeaponsAlike)
{
    auto& units = game.Settings<UnitsSettingCollection>();
    ItemRoll cards;
    cards.Group = units;
    auto& pack = game.Add<RollTableRemovesLockedUnits>("pack", game.Settings<RollTableSettingCollection>());
    Group(pack).m_GuaranteedItems = {Surely({cards})};
    // The order matters: the weapon equipped last is the one in hand. Both have a level left to
    // reach, so the preference for cards that can rise doesn't tip the choice.
    for (const char* name : {"at home", "in hand"}) {
        auto& weapon = game.Add<BaseUnitSetting>(name, units);
        weapon.m_CanBeUnlocked = true;
        weapon.m_CardType = UnitCardType::Weapon;
        weapon.m_UpgradePriceData.resize(2);
        auto& token = game.Add<UnitCardUnlockTokenSetting>("token of " + weapon.GetName());
        token.m_UnitSettingIdToUnlock = weapon;
        auto& service = game.Service<CardService>();
        service.UseUnlockToken(token, 1);
        service.Equip(service.GetCard(UnitSettingId(weapon))->ItemUID());
    }
    int useful = 0;
    for (int i = 0; i < 100; ++i)
        useful += Text(Service().GetItems(RollTableSettingId(pack))) == "in hand 1; ";
    // An even choice has a standard deviation of 5 in 100 rolls, so 15 allows three of them.
    EXPECT_NEAR(useful, 50, 15) << "one may save for another weapon";
}

TEST_F(RollTableTest, TellsGroupsAsOneThing)
{
    auto& units = game.Settings<UnitsSettingCollection>();
    ItemRoll cards;
    cards.Group = units;
    cards.Amount = {1, 4};
    RollGroup& group = table.m_Groups[0];
    group.m_GuaranteedItems = {Surely({cards}, {1, 2}), Surely({Of(coins)}, {9, 9})};
    group.m_GenericItems.Items = {cards};
    group.m_GenericItems.RollCount.resize(1);
    group.m_GenericItems.RollCount[0].Count = 3;
    const RewardPreview preview = Service().GetRewardPreview(RollTableSettingId(table));
    // The guaranteed and the generic cards name the same group and are joined in one entry, with
    // coins in the other.
    ASSERT_EQ(preview.size(), 2u);
    EXPECT_EQ(preview[0].Least, 4); // 1 and 3 times 1
    // At most 2 guaranteed cards, and 3 generic rolls of up to 4 each: 2 + 3 * 4 = 14.
    EXPECT_EQ(preview[0].ItemCount, 14);
    EXPECT_EQ(preview[1].Least, 9);
    EXPECT_EQ(preview[1].ItemCount, 9);
}

TEST_F(RollTableTest, PromisesNoneOfSeveralCurrencies)
{
    CurrencyMix& either = game.Settings<CurrencySettingsCollection>().Mixes.emplace_back();
    // Listed in another order than in the setup below, which still has to find this mix.
    either.Items = {coins, dust};
    either.Icon = eng::AssetAddress("icons/either");
    either.TooltipText = LocalizedTermId("OK");
    table.m_Groups[0].m_GuaranteedItems = {Surely({Of(coins)}), Surely({Of(dust), Of(coins)}, {4, 8})};
    const RewardPreview preview = Service().GetRewardPreview(RollTableSettingId(table));
    ASSERT_EQ(preview.size(), 2u);
    EXPECT_EQ(preview[0].ItemIcon, coins->ItemIcon());
    EXPECT_EQ(preview[1].ItemIcon, either.Icon);
    EXPECT_EQ(preview[1].ItemTooltip, either.TooltipText.GetTranslation());
    EXPECT_EQ(preview[1].Least, 4);
    EXPECT_EQ(preview[1].ItemCount, 8);
}

TEST_F(RollTableTest, PromisesNothingThatCanNotCome)
{
    table.m_Groups[0].m_GuaranteedItems = {Surely({Of(dust)}), Surely({Of(dust), Of(coins)})};
    // At weight 0 dust can't be drawn. That empties the first setup and leaves coins alone in the
    // second, so one entry remains, with the icon of coins. The service belongs to the fixture's
    // own game, so the captured pointer stays good while the override is in use.
    Service().RegisterRollOverride(RollTableSettingId(table),
        [this](const ItemSettingsID& item, double weight) { return item == dust ? 0 : weight; });
    const RewardPreview preview = Service().GetRewardPreview(RollTableSettingId(table));
    ASSERT_EQ(preview.size(), 1u);
    EXPECT_EQ(preview[0].ItemIcon, coins->ItemIcon());
}

} // namespace
} // namespace Corvane
