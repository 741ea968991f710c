/*
 * Checks what raising a card costs and how dust is fused into shards. The fixture makes one fire
 * mage with one card and hands the currencies to the settings of both services. Tests set the
 * player's purse with Own, ask a service for a price or a number, let it act and count what is
 * left. The services live as long as the fixture's game, so a test can change a setting in between
 * and ask the same service again.
 */
#include "TestGame.h"

#include "abilities/attributes/ElementSetting.h"
#include "cards/CardUpgradeService.h"
#include "cards/ElementFusionService.h"
#include "cards/ICardService.h"
#include "inventory/InventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "inventory/items/TokenSettings.h"

namespace Corvane {
namespace {

/// Fire dust and dust for everything; ten of a kind become a shard, for two coins more.
struct CardUpgradeTest : testing::Test {
    // Has to stay the first member: those below are made with it, and members are initialised in
    // the order of their declaration.
    TestGame game;
    const ItemSettingsID fireDust{game.Add<CurrencySettings>("fire dust")},
        dust{game.Add<CurrencySettings>("dust")}, shard{game.Add<CurrencySettings>("shard")},
        coins{game.Add<CurrencySettings>("coins")};
    BaseUnitSetting& mage = game.Add<BaseUnitSetting>("mage", game.Settings<UnitsSettingCollection>());
    BonusAbilityAttributes& card
        = game.Add<BonusAbilityAttributes>("blaze", game.Settings<BonusAbilitySettingCollection>());

    void SetUp() override
    {
        mage.m_CanBeUnlocked = true;
        mage.m_ElementType = game.Add<ElementSetting>("fire");
        card.m_Unit = mage;
        // One tier, with nothing set in it: the price of 500 that the tests expect comes from
        // defaults.
        card.m_UpgradeTiers.resize(1);
        auto& settings = game.Settings<CardUpgradeSettings>();
        settings.Universal.Tier1 = dust;
        settings.Universal.Tier2 = shard;
        settings.Elements.resize(1);
        settings.Elements[0].Element = mage.m_ElementType;
        settings.Elements[0].Currencies.Tier1 = fireDust;
        auto& fusion = game.Settings<ElementFusionSettings>();
        fusion.DustToShard.PaymentCurrency = coins;
        fusion.DustToShard.PaymentAmount = 2;
    }
    IInventoryController& Inventory() { return game.Service<InventoryController>(); }
    // Clears the currencies first, so the player has exactly these items, whatever an earlier case
    // left.
    void Own(const ItemList& items)
    {
        game.Service<InventoryController>().GetUserInventory().DeleteAllItems(ItemCategory::Currency);
        Inventory().ClaimReward(items);
    }
    int Count(const ItemSettingsID& id) { return Inventory().GetItemsCountByID(id); }
};

TEST_F(CardUpgradeTest, TheElementsOwnDustGoesFirst)
{
    struct Case {
        const char* Why;
        int FireDust, Dust, FirePrice, Price;
    };
    // The price is 500. 120 + 380 just reach it and are split; 120 + 379 = 499 don't, and then the
    // whole price is named in fire dust.
    const Case cases[] = {
        {"enough of its own", 500, 900, 500, 0},
        {"the other makes up the rest", 120, 380, 120, 380},
        {"none of its own", 0, 500, 0, 500},
        {"both together fall short", 120, 379, 500, 0},
    };
    for (const Case& c : cases) {
        Own({{fireDust, c.FireDust}, {dust, c.Dust}});
        int firePrice = 0, price = 0;
        for (const InventoryItemCreateData& part : game.Service<CardUpgradeService>().GetPrice(card))
            (part.Sid == fireDust ? firePrice : price) += part.Count;
        EXPECT_EQ(firePrice, c.FirePrice) << c.Why;
        EXPECT_EQ(price, c.Price) << c.Why;
    }
}

TEST_F(CardUpgradeTest, CardsRiseOnceTheirUnitIsThere)
{
    auto& upgrades = game.Service<CardUpgradeService>();
    EXPECT_EQ(upgrades.GetCards(UnitSettingId(mage)).size(), 1u);
    // 700 is more than the price of 500, so the first refusal comes from the lock and not from a
    // lack of dust. The upgrade then leaves 200.
    Own({{fireDust, 700}});
    EXPECT_FALSE(upgrades.Upgrade(card)) << "the mage is locked";
    UnitCardUnlockTokenSetting token;
    token.m_UnitSettingIdToUnlock = mage;
    game.Service<ICardService>().UseUnlockToken(token, 1);
    EXPECT_TRUE(upgrades.Upgrade(card));
    EXPECT_EQ(upgrades.GetTier(card), 1);
    EXPECT_EQ(Count(fireDust), 200);
    EXPECT_FALSE(upgrades.Upgrade(card)) << "that was the last tier";
}

TEST_F(CardUpgradeTest, DustBecomesShardsAsLongAsItLasts)
{
    auto& fusion = game.Service<ElementFusionService>();
    // A shard takes 10 dust and 2 coins. 35 dust would do for three, but 5 coins only for two.
    Own({{dust, 35}, {coins, 5}});
    EXPECT_EQ(fusion.GetMaxFuses(dust), 2) << "the coins run out";
    EXPECT_EQ(fusion.GetMaxFuses(shard), 0) << "there are no orbs";
    // Refused as a whole, not cut down to the two that are possible. The counts below show that it
    // took nothing: 35 - 20 = 15 dust and 5 - 4 = 1 coin.
    EXPECT_FALSE(fusion.Fuse(dust, 3));
    EXPECT_TRUE(fusion.Fuse(dust, 2));
    EXPECT_EQ(Count(dust), 15);
    EXPECT_EQ(Count(coins), 1);
    EXPECT_EQ(Count(shard), 2);

    // Changed under a service that is already in use, which must therefore read the recipe anew.
    // With dust as payment a shard costs 10 + 2 = 12, and both parts are added up in the first
    // entry of the price.
    auto& recipe = game.Settings<ElementFusionSettings>().DustToShard;
    recipe.PaymentCurrency = dust;
    Own({{dust, 25}});
    EXPECT_EQ(fusion.GetMaxFuses(dust), 2) << "twelve each";
    EXPECT_EQ(fusion.GetPrice(dust, 2).at(0).Count, 24);
    // 12 times 2^30 is beyond the largest int, so the price is empty instead of a number that
    // wrapped round.
    EXPECT_TRUE(fusion.GetPrice(dust, 1 << 30).empty()) << "no count holds that";
}

} // namespace
} // namespace Corvane
