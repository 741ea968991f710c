/*
 * Checks what happens to gems outside a battle: melting five into a better one, refining one into
 * another kind, the jeweller's gamble, and the crystal that recharges with time. The fixture has
 * two kinds in two rarities. Tests hand out gems with Give, let GemForge, BestGems or
 * RefineCrystalService work on the same inventory, and count by rarity afterwards. Whether a gem
 * may be melted depends on the ring as well, so what is equipped before a call changes its result.
 */
#include "Reports.h"
#include "TestGame.h"

#include "abilities/attributes/BonusAttributeSetting.h"
#include "cards/CharacterInventoryService.h"
#include "cards/GemForge.h"
#include "cards/GemTexts.h"
#include "cards/RefineCrystalService.h"
#include "cards/RingGem.h"
#include "cards/estimates/BestGems.h"
#include "cards/gems/JewelerSetting.h"
#include "framework/ITimeCondition.h"
#include "inventory/GameRaritySetting.h"
#include "inventory/InventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// Rubies and topazes for the ring, both rare or epic; topazes fit gloves, too.
struct GemForgeTest : testing::Test {
    TestGame game;
    Reports reports;
    GameRaritySetting &rare = game.Add<GameRaritySetting>("rare"),
                      &epic = game.Add<GameRaritySetting>("epic");
    GemSettingCollection& kinds = game.Settings<GemSettingCollection>();
    // The order of the rarities matters: a test below reaches the epic entry of each kind as
    // m_RI[1].
    const ItemSettingsID ruby = MakeRingGem(game.Add<GemSetting>("ruby", kinds), {rare, epic}),
                         topaz = MakeRingGem(game.Add<GemSetting>("topaz", kinds), {rare, epic}),
                         coins{game.Add<CurrencySettings>("coins")};

    void SetUp() override
    {
        // Names what rare gems are melted into. Epic gets no next rarity here.
        rare.NextRarityId = epic;
        rare.SortOrder = 3;
        epic.SortOrder = 4;
        auto& jeweler = game.Settings<JewelerSetting>();
        jeweler.RefineCosts.resize(1);
        jeweler.RefineCosts[0].Rarity = rare;
        jeweler.RefineCosts[0].Cost = {coins, 50};
        jeweler.m_JewelerReward = {ruby, 1, rare};
        jeweler.m_FinishNowPrice = {coins, 3};
        jeweler.m_CrystalRechargeTime = eng::TimeSpan::ofHours(5.2);
    }
    IInventoryController& Inventory() { return game.Service<InventoryController>(); }
    // Claims count entries of one gem each, not one entry with a count, and returns their uids in
    // a list for tests that need a certain gem.
    std::vector<int> Give(const ItemSettingsID& kind, const RaritySetting& rarity, int count)
    {
        return Inventory()
            .ClaimReward(ItemList(static_cast<size_t>(count), {kind, 1, rarity}))
            .RewardInventoryUids;
    }
    // Counts both kinds together, including gems that are locked or in a socket.
    int Count(const RaritySetting& rarity)
    {
        return static_cast<int>(std::ranges::count_if(Inventory().GetItems(ItemCategory::Gem),
            [&](const ItemPointer& gem) { return gem->GetRarity() == RaritySettingId(rarity); }));
    }
};

TEST_F(GemForgeTest, MeltsEveryFiveIntoABetterOneAndLeavesWhatIsInUse)
{
    // 14 less the locked one and the one in the ring are 12. Ten of them melt into two epic gems,
    // and 2 + 1 + 1 = 4 rare ones remain. The ruby in the ring also matters for the 12: without
    // it, one more would be held back for the socket.
    const std::vector<int> rubies = Give(ruby, rare, 14);
    dynamic_cast<GemInventoryItem&>(*Inventory().GetItem(rubies[0])).SetLocked(true);
    game.Service<CharacterInventoryService>().TryToEquipGem(rubies[1]);
    GemForge forge(game.Context);
    ASSERT_EQ(forge.GetCombinableGems().size(), 1u);
    EXPECT_EQ(forge.GetCombinableGems()[0].size(), 12u) << "with those that will be left over";
    EXPECT_EQ(GemForge::CountMelted(forge.GetCombinableGems()[0]), 10u);
    const RewardInfo reward = forge.CombineAllGems();
    EXPECT_EQ(reward.Rewards.size(), 2u);
    EXPECT_EQ(Count(rare), 4) << "two that are left over, one locked, one in a socket";
    EXPECT_EQ(Count(epic), 2);
    EXPECT_NE(Inventory().GetItem(rubies[0]), nullptr);
    EXPECT_NE(Inventory().GetItem(rubies[1]), nullptr);
    EXPECT_TRUE(forge.GetCombinableGems().empty());
}

TEST_F(GemForgeTest, MakesOnlyGemsThatMayBeWon)
{
    // Settings are handed out as const, but game.Add made these as ordinary objects, so the const
    // may be cast away to change them.
    for (const ItemSettingsID& kind : {ruby, topaz})
        const_cast<GemSetting&>(dynamic_cast<const GemSetting&>(*kind.GetSettings())).m_RI[1].EFR = false;
    // Six, so that five are left even if one is held back for the ring. It's the lack of an epic
    // gem that stops the melting, not the number.
    Give(ruby, rare, 6);
    GemForge(game.Context).CombineAllGems();
    EXPECT_EQ(Count(rare), 6) << "there is no epic one to become";
}

TEST_F(GemForgeTest, MeltsNoneThatWouldBeBetterInASocket)
{
    Give(ruby, rare, 5);
    GemForge(game.Context).CombineAllGems();
    EXPECT_EQ(Count(rare), 5) << "one is for the ring, and four are too few";
    // Once a ruby is in the ring, no other has to be held back: the four spare ones and a new one
    // make five.
    game.Service<BestGems>().Equip();
    Give(ruby, rare, 1);
    GemForge(game.Context).CombineAllGems();
    EXPECT_EQ(Count(rare), 1);
    EXPECT_EQ(Count(epic), 1);
}

TEST_F(GemForgeTest, WeighsANewGemThoughItHasTheIdOfAMeltedOne)
{
    const auto& best = game.Service<BestGems>();
    game.Service<CharacterInventoryService>().TryToEquipGem(Give(ruby, epic, 1)[0]);
    // A rare ruby gains nothing while an epic one is in the ring, so there is nothing to plan.
    const int spare = Give(ruby, rare, 1)[0];
    EXPECT_TRUE(best.Plan().empty());
    Inventory().Consume(spare, 1);
    // The case exists only if the inventory hands out the freed uid again, hence the ASSERT. A
    // judgement remembered by uid alone would still be that of the ruby, and the plan would stay
    // empty although a topaz is of use.
    ASSERT_EQ(Give(topaz, rare, 1)[0], spare);
    EXPECT_FALSE(best.Plan().empty());
}

TEST_F(GemForgeTest, GemsOfOneKindTellWhatTheyDoTogether)
{
    auto& health = game.Add<BonusAdditiveAttributeSetting>("health");
    for (const ItemSettingsID& kind : {ruby, topaz})
        for (GemRarityInfo& info :
            const_cast<GemSetting&>(dynamic_cast<const GemSetting&>(*kind.GetSettings())).m_RI) {
            info.m_GroupType = AttributeGroupType::MainGroup;
            info.ItemAttributeData.resize(1);
            info.ItemAttributeData[0].Sid = health;
            info.ItemAttributeData[0].V = info.RId == RaritySettingId(epic) ? 30 : 4;
        }
    auto& gear = game.Service<CharacterInventoryService>();
    // TryToEquipGem would put the second ruby in place of the first, but here both have to be
    // equipped, so each gem goes to an empty socket, which is -1. The rubies then add up to 4 + 30
    // = 34, and the topaz stands alone with 4.
    gear.ReplaceGem(Give(ruby, rare, 1)[0], -1);
    gear.ReplaceGem(Give(topaz, rare, 1)[0], -1);
    gear.ReplaceGem(Give(ruby, epic, 1)[0], -1);
    const auto texts = DescribeEquippedGems(gear);
    ASSERT_EQ(texts.size(), 2u);
    EXPECT_EQ(texts[0].Text, health.GetLongDescription(34, 1));
    EXPECT_EQ(texts[1].Text, health.GetLongDescription(4, 1));
}

TEST_F(GemForgeTest, RefinesForTheFullPriceOrNotAtAll)
{
    const int gem = Give(ruby, rare, 1)[0];
    GemForge forge(game.Context);
    // One coin below the cost of 50. With the 51 that follow it's 100, of which refining takes 50.
    Inventory().ClaimReward({{coins, 49}});
    EXPECT_FALSE(forge.RefineGem(gem));
    EXPECT_NE(Inventory().GetItem(gem), nullptr);
    Inventory().ClaimReward({{coins, 51}});
    const auto refined = forge.RefineGem(gem);
    ASSERT_TRUE(refined);
    // The new gem is of another kind, and there are only two, so a ruby has to become a topaz.
    EXPECT_EQ(Inventory().GetItem(refined->GetFirstRewardUid())->GetSettingsID(), topaz);
    EXPECT_EQ(Inventory().GetItemsCountByID(coins), 50);
    EXPECT_EQ(Count(rare), 1);

    // With rubies out of the draw, a topaz has nothing to turn into. The 50 coins left would pay
    // for it, so the price isn't the reason, and neither they nor the gem may be taken.
    const_cast<GemSetting*>(dynamic_cast<const GemSetting*>(ruby.GetSettings()))->m_EnabledForRoll = false;
    EXPECT_FALSE(forge.RefineGem(refined->GetFirstRewardUid())) << "there is no other kind";
    EXPECT_EQ(Inventory().GetItemsCountByID(coins), 50);
    EXPECT_EQ(Count(rare), 1);
}

TEST_F(GemForgeTest, TheJewellersRiskGrowsWithFewerGems)
{
    GemForge forge(game.Context);
    EXPECT_FALSE(forge.JeweleryCombineGems(Give(ruby, rare, 1)).Success);
    EXPECT_EQ(Count(rare), 1) << "one gem can't become a better one: it's kept";
    const auto attempt = forge.JeweleryCombineGems(Give(ruby, rare, 5));
    EXPECT_TRUE(attempt.Success);
    EXPECT_EQ(Count(epic), 1);
    int successes = 0;
    constexpr int Attempts = 300;
    for (int i = 0; i < Attempts; ++i)
        successes += forge.JeweleryCombineGems(Give(ruby, rare, 3)).Success;
    // Three gems succeed about half the time. Chance strays by sqrt(300 / 4), about 8.7, and 60 is
    // roughly seven times that, so a failure here points to changed odds.
    EXPECT_NEAR(successes, Attempts / 2, 60) << "seven times what chance strays by";
    EXPECT_EQ(Count(rare), 1) << "lost or not, the gems are gone";
    EXPECT_EQ(Count(epic), 1 + successes);
}

TEST_F(GemForgeTest, TheCrystalComesByItselfOrForAPrice)
{
    auto& crystal = game.Service<RefineCrystalService>();
    crystal.OnSlowUpdate(1);
    EXPECT_TRUE(crystal.ClaimRefineCrystal()) << "the first one waits for new players";
    EXPECT_EQ(Count(rare), 1);
    EXPECT_FALSE(crystal.ClaimRefineCrystal());
    // 5.2 hours are charged as 6, at 3 coins each.
    EXPECT_EQ(crystal.GetFinishNowPrice().Count, 18) << "six hours have begun";
    EXPECT_EQ(crystal.GetChargesLeft(), 3);
    EXPECT_FALSE(crystal.FinishGemRecharge()) << "without coins";
    Inventory().ClaimReward({{coins, 100}});
    // Each pass buys a crystal and claims it, because another can't be bought while one waits.
    // Three passes use up the charges. 100 - 54 = 46 coins would still pay for a fourth, so the
    // refusal after the loop is due to the charges.
    for (int charges = 2; charges >= 0; --charges) {
        EXPECT_TRUE(crystal.FinishGemRecharge());
        EXPECT_FALSE(crystal.FinishGemRecharge()) << "one waits already";
        EXPECT_EQ(crystal.GetChargesLeft(), charges);
        EXPECT_TRUE(crystal.ClaimRefineCrystal());
    }
    EXPECT_FALSE(crystal.FinishGemRecharge());
    EXPECT_EQ(Inventory().GetItemsCountByID(coins), 100 - 3 * 18);
}

/// A span of time that designers choose.
struct Span final : Condition, ITimeCondition {
    eng::DateTime End;
    bool Holds(const IContext&) const override { return true; }
    // The window's start is left at its default; End is both the end of the window and the next
    // start.
    Window GetLatestWindow(eng::DateTime, const IContext&) const override { return {{}, End}; }
    eng::DateTime GetNextStart(eng::DateTime, const IContext&) const override { return End; }
};

TEST_F(GemForgeTest, PaidCrystalsComeBackWhenTheirTimeIsOver)
{
    auto& crystal = game.Service<RefineCrystalService>();
    const eng::DateTime now = game.Service<ITimeService>().UtcNow();
    auto span = std::make_unique<Span>();
    // Far longer than the fixture's 5.2 hours, so the expected time can come only from the
    // condition. End has to be set before the move, which leaves span empty.
    span->End = now + eng::TimeSpan::ofDays(5);
    game.Settings<JewelerSetting>().TimeCondition = std::move(span);
    crystal.OnSlowUpdate(1);
    EXPECT_EQ(crystal.GetFinishNowTime(), now + eng::TimeSpan::ofDays(5));
}

} // namespace
} // namespace Corvane
