/*
 * Checks the inventory from paying and stacking to grants that can be undone. A RewardGrant is
 * applied first and told to listeners only by Notify; until then it can be rolled back, so the
 * tests look at both the counts and the list of what was heard. Prices are taken whole or not at
 * all, and an exchange gives its price back when the goods fail. Later tests let listeners change
 * the inventory while they're being told, and cover gems and merged rewards.
 */
#include "Reports.h"
#include "TestGame.h"

#include "inventory/Exchange.h"
#include "inventory/InventoryController.h"
#include "inventory/RewardGrant.h"
#include "inventory/items/CurrencySettings.h"
#include "inventory/items/GemInventory.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {
namespace {

struct InventoryTest : testing::Test {
    // Stands first because the members below are initialized from it.
    TestGame game;
    Reports reports;
    InventoryController& controller = game.Service<InventoryController>();
    // The same object through its interface; RewardGrant and GetUserInventory need the class
    // itself.
    IInventoryController& inventory = controller;
    // No settings exist for "gone", which makes it the entry on which a grant fails.
    const ItemSettingsID coins{game.Add<CurrencySettings>("coins")}, gems{game.Add<CurrencySettings>("gems")},
        archer{game.Add<BaseUnitSetting>("archer")}, gone{eng::Guid::random()};
    std::vector<std::string> heard;

    void SetUp() override
    {
        const_cast<BaseUnitSetting&>(*UnitSettingId(archer.GetGuid()).GetSettings()).m_CanBeUnlocked = true;
    }
    void Grant(const ItemList& items) { inventory.ClaimReward(items); }
    int Count(const ItemSettingsID& id) const { return inventory.GetItemsCountByID(id, false); }
    void Hear(const ItemPointer& item, ItemChangeStatus status, int diff)
    {
        // The item may be null, as when a listener registers for a kind that the player doesn't
        // own.
        heard.push_back((item ? item->GetSettings<SettingObject>()->GetName() : "nothing") + " "
            + eng::nameOf(status) + " " + std::to_string(diff));
    }
    IInventoryController::ChangeListener Listener() { return {this, &InventoryTest::Hear}; }
};

TEST_F(InventoryTest, TakesAllOrNothing)
{
    struct Case {
        const char* Why;
        ItemList Price;
        int Missing, Coins, Gems;
    };
    // Entries of one kind are summed before the check: 30 + 30 against 40 coins lacks 20, though
    // each entry alone could be paid. If a later entry fails, the earlier ones stay unpaid too.
    const Case cases[] = {
        {"the last coin", {{coins, 40}}, 0, 0, 10},
        {"one short in the second", {{coins, 40}, {gems, 11}}, 1, 40, 10},
        {"one kind twice is one sum", {{coins, 30}, {coins, 30}}, 20, 40, 10},
        {"what the player never had", {{gems, 5}, {archer, 1}}, 1, 40, 10},
        {"nothing", {}, 0, 40, 10},
        {"free, also for who has never had one", {{archer, 0}, {coins, 1}}, 0, 39, 10},
    };
    for (const Case& c : cases) {
        controller.GetUserInventory().DeleteAllItems();
        Grant({{coins, 40}, {gems, 10}});
        const InventoryItemCreateData missing = inventory.GetMissingItem(c.Price);
        // An empty Sid means that nothing is missing, whatever the count says.
        EXPECT_EQ(missing.Sid.IsEmpty() ? 0 : missing.Count, c.Missing) << c.Why;
        EXPECT_EQ(inventory.Consume(c.Price), c.Missing == 0) << c.Why;
        EXPECT_EQ(Count(coins), c.Coins) << c.Why;
        EXPECT_EQ(Count(gems), c.Gems) << c.Why;
    }
}

TEST_F(InventoryTest, GivesFreedIdsAgainAndKeepsUnitsAtNothing)
{
    Grant({{coins, 1}, {archer, 2}, {gems, 1}});
    const auto uid = [this](const ItemSettingsID& id) { return inventory.GetFirstItemByID(id)->ItemUID(); };
    const int ofCoins = uid(coins), ofArcher = uid(archer);
    // Spending the last coin deletes the item and frees its id, while the archer stays with a
    // count of 0. The next new stack of coins gets the freed id.
    EXPECT_TRUE(inventory.Consume(ofCoins, 1));
    EXPECT_TRUE(inventory.Consume(ofArcher, 2));
    EXPECT_EQ(inventory.GetItem(ofCoins), nullptr);
    EXPECT_TRUE(inventory.HasItem(archer));
    EXPECT_EQ(Count(archer), 0);
    Grant({{coins, 7}});
    EXPECT_EQ(uid(coins), ofCoins);
    EXPECT_FALSE(inventory.Consume(ofCoins, 8));
    // A negative amount is refused as well; subtracting it would add 8 coins.
    EXPECT_FALSE(inventory.Consume(ofCoins, -8));
    EXPECT_EQ(Count(coins), 7);
}

TEST_F(InventoryTest, StacksStopAtTheLargestNumber)
{
    // The sum would be 5 above the largest int; the stack stops there and doesn't wrap to a
    // negative number.
    Grant({{coins, INT32_MAX - 5}, {coins, 10}});
    EXPECT_EQ(Count(coins), INT32_MAX);
}

TEST_F(InventoryTest, AGrantThatFailsHalfWayLeavesNoTrace)
{
    Grant({{coins, 10}});
    inventory.RegisterAnyItemChange(Listener());
    // The bad entry comes last, so there are changes of three kinds to undo: a raised stack, a new
    // item and a new unit.
    RewardGrant grant(controller, {{coins, 50}, {gems, 5}, {archer, 1}, {gone, 1}}, {});
    EXPECT_THROW(grant.Apply(), eng::Error);
    EXPECT_EQ(grant.Result().LostRewards.size(), 1u);
    grant.Rollback();
    EXPECT_EQ(Count(coins), 10);
    EXPECT_FALSE(inventory.HasItem(gems));
    EXPECT_FALSE(inventory.HasItem(archer)) << "though units are never deleted otherwise";
    // After a rollback there is nothing left to tell, so Notify stays silent.
    grant.Notify();
    EXPECT_EQ(heard, std::vector<std::string>());
    EXPECT_EQ(controller.GetUserInventory().GetAllUIDs().size(), 1u);
}

TEST_F(InventoryTest, GoodsAreGivenForTheirPriceOrNotAtAll)
{
    struct Case {
        const char* Why;
        ItemList Price, Goods;
        bool Done;
        int Coins, Gems;
    };
    // The price is checked against what is owned before the goods arrive: 50 new coins can't help
    // to pay 11 out of 10. In the last case the gems are taken back and the 10 coins returned.
    const Case cases[] = {
        {"one for the other", {{coins, 10}}, {{gems, 3}}, true, 0, 3},
        {"a coin short", {{coins, 11}}, {{gems, 3}}, false, 10, 0},
        {"goods don't pay for themselves", {{coins, 11}}, {{coins, 50}}, false, 10, 0},
        {"goods that there aren't", {{coins, 10}}, {{gems, 3}, {gone, 1}}, false, 10, 0},
    };
    for (const Case& c : cases) {
        controller.GetUserInventory().DeleteAllItems();
        Grant({{coins, 10}});
        // Here the name still means the function. The struct Exchange further down would hide it,
        // so this test has to stay above that struct.
        EXPECT_EQ(Exchange(game.Context, c.Price, c.Goods, {}).has_value(), c.Done) << c.Why;
        EXPECT_EQ(Count(coins), c.Coins) << c.Why;
        EXPECT_EQ(Count(gems), c.Gems) << c.Why;
    }
}

TEST_F(InventoryTest, AGrantIsToldOnceItIsSaved)
{
    inventory.RegisterItemChange(coins, Listener());
    // Registering for one item tells its present state at once; without coins that is a null item
    // and a difference of 0.
    EXPECT_EQ(heard, std::vector<std::string>{"nothing UpdateItem 0"});
    heard.clear();
    {
        RewardGrant grant(controller, {{coins, 5}, {coins, 2}, {gems, 1}}, {});
        grant.Apply();
        // Two grants may be open at the same time, and rolling back the second takes away only its
        // own coin.
        RewardGrant other(controller, {{coins, 1}}, {});
        EXPECT_NO_THROW(other.Apply()) << "the first one is applied already";
        other.Rollback();
        EXPECT_TRUE(heard.empty());
        grant.Notify();
        EXPECT_THROW(grant.Apply(), eng::Error);
    }
    // Each entry is told by itself, in order. The gem is left out because this listener is
    // registered for coins alone.
    EXPECT_EQ(heard, (std::vector<std::string>{"coins NewItem 5", "coins IncreasedCount 2"}));
    EXPECT_EQ(Count(coins), 7);
    {
        // Without Notify the grant is undone when it leaves the block, so the count stays at 7.
        RewardGrant dropped(controller, {{coins, 5}}, {});
        dropped.Apply();
    }
    EXPECT_EQ(Count(coins), 7);
}

/// Spends what has just come, and gives something else for it.
struct Exchange {
    InventoryTest& test;
    void OnChange(const ItemPointer& item, ItemChangeStatus status, int diff)
    {
        // Skips the empty report on registering and also the removal caused by its own Consume,
        // which would otherwise be exchanged again.
        if (!item || diff <= 0)
            return;
        test.inventory.Consume(item->ItemUID(), diff);
        test.Grant({{test.gems, diff}});
        // Consume may have deleted the item by now, but it must stay readable for as long as
        // listeners are told.
        EXPECT_EQ(item->GetSettings<SettingObject>()->GetName(), "coins") << eng::nameOf(status);
    }
};

TEST_F(InventoryTest, ListenersMaySpendAndGrantWhileTheyAreTold)
{
    Exchange exchange{*this};
    // Registered before the category listener, so it acts first. Its own changes are told in the
    // middle of the outer one, which is why the removal of 3 coins is heard before their arrival.
    inventory.RegisterItemChange(coins, {&exchange, &Exchange::OnChange});
    inventory.RegisterCategoryChange(ItemCategory::Currency, Listener());
    const RewardInfo info = inventory.ClaimReward({{coins, 3}, {coins, 4}});
    EXPECT_EQ(Count(coins), 0);
    EXPECT_EQ(Count(gems), 7);
    EXPECT_EQ(info.Rewards.size(), 2u);
    EXPECT_EQ(heard,
        (std::vector<std::string>{"coins DeleteItem -3", "gems NewItem 3", "coins NewItem 3",
            "coins DeleteItem -4", "gems IncreasedCount 4", "coins NewItem 4"}));
}

TEST_F(InventoryTest, GemsKnowTheGearThatTheyFit)
{
    auto& ruby = game.Add<GemSetting>("ruby");
    const RaritySettingId rare(game.Add<RaritySetting>("rare")), epic(game.Add<RaritySetting>("epic"));
    ruby.m_RI.resize(2);
    ruby.m_RI[0].RId = rare;
    // The rare ruby fits rings alone, while the epic one keeps the default and can change its
    // slot.
    ruby.m_RI[0].AllEquipSlots = false;
    ruby.m_RI[0].AvailableSlots = {EquipmentSlotType::Ring};
    ruby.m_RI[1].RId = epic;
    const RewardInfo won
        = inventory.ClaimReward({{ItemSettingsID(ruby), 1, rare}, {ItemSettingsID(ruby), 1, epic}});
    const auto gem = [&](size_t index) -> GemInventoryItem& {
        return dynamic_cast<GemInventoryItem&>(*inventory.GetItem(won.RewardInventoryUids.at(index)));
    };
    EXPECT_EQ(gem(0).GetEquipSlot(), EquipmentSlotType::Ring);
    // Ring is the only slot it has, so neither excluding it nor asking for Head can work: the slot
    // stays and a report is made each time.
    gem(0).SetRandomSlotTypeExclude(EquipmentSlotType::Ring);
    gem(0).SetSlotType(EquipmentSlotType::Head);
    EXPECT_EQ(gem(0).GetEquipSlot(), EquipmentSlotType::Ring);
    EXPECT_TRUE(reports.tell("doesn't support different slot type than Ring"));
    EXPECT_TRUE(reports.tell("doesn't support slot type Head"));
    // The slot is drawn at random, so one draw would prove little.
    for (int i = 0; i < 50; ++i) {
        gem(1).SetRandomSlotTypeExclude(EquipmentSlotType::Head);
        ASSERT_NE(gem(1).GetEquipSlot(), EquipmentSlotType::Head);
    }
    EXPECT_FALSE(gem(0).IsSameGem(gem(1)));
}

TEST_F(InventoryTest, MergedRewardsKeepKindsOfOneIdApart)
{
    RewardInfo sum = inventory.ClaimReward({{coins, 10}});
    sum.AddMerge(inventory.ClaimReward({{coins, 15}}));
    // Removes the coins so that the gem gets their freed id. Both rewards then have the same id,
    // and merging by id alone would add the gem to the coins.
    inventory.Consume({{coins, 25}});
    sum.AddMerge(inventory.ClaimReward({{gems, 1}}));
    ASSERT_EQ(sum.Rewards.size(), 2u);
    EXPECT_EQ(sum.Rewards[0].Count, 25);
    EXPECT_EQ(sum.Rewards[1].Count, 1);
    EXPECT_EQ(sum.RewardInventoryUids[0], sum.RewardInventoryUids[1]);
}

} // namespace
} // namespace Corvane
