/*
 * Covers three kinds of gear apart from each other: the price of equipment levels, the texts and
 * lookups of gems by rarity, and the date from which an avatar frame is offered.
 */
#include "Reports.h"
#include "TestGame.h"

#include "abilities/attributes/BonusAttributeSetting.h"
#include "cards/AvatarItemSettings.h"
#include "cards/BaseUnitSetting.h"
#include "cards/gems/GemSetting.h"

namespace Corvane {
namespace {

TEST(EquipmentSetting, LevelsGrowDearer)
{
    // Levels of 0 and below cost nothing, and the step between neighbours grows: 4 from level 2 to
    // 3 would not do, it is 8, then 10, then 14.
    const std::pair<int, int> costs[] = {{-3, 0}, {0, 0}, {1, 102}, {2, 106}, {3, 114}, {4, 124}, {5, 138},
        {10, 250}, {25, 1038}, {26, 1104}, {30, 1400}};
    for (const auto& [level, cost] : costs)
        EXPECT_EQ(EquipmentSetting::GetCoinCostAt(level), cost) << level;
    // The argument is the present level: from 9 the price is that of level 10, 250 coins in the
    // first entry.
    const ItemList price = EquipmentSetting().GetUpgradeCost(9);
    EXPECT_EQ(price[0].Count, 250);
    EXPECT_EQ(price[1].Count, 10);
}

TEST(GemSetting, TellsWhatItDoesAtEachRarity)
{
    TestGame game;
    auto& bonus = game.Add<BonusMultiplyAttributeSetting>("bonus");
    GemRarityInfo rare, epic;
    rare.RId = game.Add<RaritySetting>("Rare");
    epic.RId = game.Add<RaritySetting>("Epic");
    epic.EFR = false;
    rare.m_GroupType = AttributeGroupType::MainGroup;
    epic.UnitId = game.Add<BaseUnitSetting>("archer");
    for (GemRarityInfo* info : {&rare, &epic}) {
        info->ItemAttributeData.resize(2);
        for (ItemAttribute& attribute : info->ItemAttributeData)
            attribute.Sid = bonus;
        // Values are fractions: 0.25 is shown as +25% and -0.5 as -50%, joined by a comma.
        info->ItemAttributeData[0].V = 0.25;
        info->ItemAttributeData[1].V = -0.5;
    }
    auto& gem = game.Add<GemSetting>("gem");
    gem.m_RI = {rare, epic};

    EXPECT_EQ(gem.GetFullDescription(rare.RId), " +25%,  -50%");
    EXPECT_TRUE(gem.GetFullDescription(epic.RId).starts_with(":  +25%")) << "the unit's name comes first";
    // The epic rarity is left out here, although GetFullDescription still answers for it.
    EXPECT_EQ(gem.GetSupportedRarities(), std::vector{rare.RId});
    const Reports reports;
    // An empty rarity falls back to the first entry and is reported; it doesn't throw.
    EXPECT_EQ(&gem.GetRarityInfo({}), &gem.m_RI[0]);
    EXPECT_TRUE(reports.tell("Gem: gem cant find rarity"));
    // Now two entries have the same rarity, which OnStart refuses.
    gem.m_RI.push_back(rare);
    EXPECT_THROW(gem.OnStart(), eng::Error);
}

TEST(AvatarItemSettings, AreOfferedFromTheirDateOn)
{
    TestGame game;
    const eng::DateTime now(eng::Time::current().utcTicks());
    AvatarFrameSetting frame;
    frame.m_EnabledSince = now + eng::TimeSpan::ofSeconds(60);
    EXPECT_FALSE(frame.IsCurrentlyEnabled());
    // Ends exactly on the date, which already counts as enabled. From then on a false m_IsEnabled
    // doesn't hold the frame back.
    game.Advance(60);
    frame.m_IsEnabled = false;
    EXPECT_TRUE(frame.IsCurrentlyEnabled());
}

} // namespace
} // namespace Corvane
