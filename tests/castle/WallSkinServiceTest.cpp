#include "Reports.h"
#include "TestGame.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/attributes/BonusAttributeSetting.h"
#include "abilities/attributes/SetupAttributeSettings.h"
#include "cards/IGameAttributeProviderService.h"
#include "castle/wall/WallCommonSetting.h"
#include "castle/wall/WallData.h"
#include "castle/wall/WallSkillService.h"
#include "castle/wall/WallSkinService.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/CurrencySettings.h"

namespace Corvane {
namespace {

struct WallSkinServiceTest : testing::Test {
    TestGame Game;
    Reports Told;
    const ItemSettingsID Coins{Game.Add<CurrencySettings>("coins")};
    WallCommonSetting& Common = Game.Settings<WallCommonSetting>();
    WallSkinSettingCollection& Skins = Game.Settings<WallSkinSettingCollection>();
    WallSkinSetting &Timber = AddSkin("Timber"), &Stone = AddSkin("Stone"), &Frost = AddSkin("Frost");
    WallSkillSetting& Thorns
        = Game.Add<WallSkillSetting>("Thorns", Game.Settings<WallSkillSettingCollection>());

    WallSkinServiceTest()
    {
        for (const int price : {10, 20, 30})
            Common.m_WallLevelData.emplace_back().Cost = {{Coins, price}};
        Timber.m_DefaultPurchase = Timber.m_DefaultEquip = true;
        Stone.m_DefaultEquip = true;
        Stone.m_PreviousWall = Timber;
        Stone.m_WallUnlockLevel = 2;
        Frost.m_PreviousWall = Stone;
        Stone.m_PurchasePrice = Frost.m_PurchasePrice = {Coins, 5};
        Timber.m_SkillSettingIds = {Thorns};
        Thorns.m_UnlockLevel = 3;
        Thorns.m_HasAttack = true;
        Thorns.Price = {{Coins, 1}, {Coins, 2}};
        Thorns.m_Tiers.resize(3);
    }
    WallSkinSetting& AddSkin(const char* name)
    {
        WallSkinSetting& skin = Game.Add<WallSkinSetting>(name, Skins);
        Skins.m_WallSkinSettingsId.push_back(skin);
        return skin;
    }
    WallSkinService& Wall() { return Game.Service<WallSkinService>(); }
    WallSkillService& Skills() { return Game.Service<WallSkillService>(); }
    void Pay(int coins) { Game.Service<IInventoryController>().ClaimReward({{Coins, coins}}); }
    int Purse() { return Game.Service<IInventoryController>().GetItemsCountByID(Coins); }
};

TEST_F(WallSkinServiceTest, RisesAsLongAsItIsPaidFor)
{
    Pay(59);
    EXPECT_TRUE(Wall().UpgradeWall());
    EXPECT_TRUE(Wall().UpgradeWall());
    EXPECT_FALSE(Wall().CanUpgradeWall());
    EXPECT_FALSE(Wall().UpgradeWall()) << "one coin short";
    EXPECT_EQ(Purse(), 29);
    Pay(31);
    EXPECT_TRUE(Wall().UpgradeWall());
    EXPECT_TRUE(Wall().MaxLevelReached()) << "three prices lead to level 4";
    EXPECT_FALSE(Wall().UpgradeWall());
    EXPECT_EQ(Wall().GetWallLevel(), 4);
    EXPECT_EQ(Purse(), 30);
    EXPECT_EQ(Timber.GetHealthAttribute(4).V, 600);
}

TEST_F(WallSkinServiceTest, OpensSkinsOneAfterTheOther)
{
    EXPECT_TRUE(Wall().IsEquipped(Timber)) << "the first of several default skins";
    EXPECT_FALSE(Wall().IsWallUnlocked(Stone));
    Pay(19);
    Wall().UpgradeWall();
    EXPECT_TRUE(Wall().IsWallUnlocked(Stone));
    EXPECT_FALSE(Wall().IsWallUnlocked(Frost)) << "its level is reached, but the wall before it isn't owned";
    ASSERT_TRUE(Wall().BuySkin(Stone));
    EXPECT_TRUE(Wall().IsWallPurchased(Stone));
    EXPECT_TRUE(Wall().IsWallUnlocked(Frost));
    EXPECT_FALSE(Wall().IsWallPurchased(Frost));
    EXPECT_TRUE(Wall().IsEquipped(Timber)) << "buying isn't wearing";
}

TEST_F(WallSkinServiceTest, BringsItsSkillsIntoBattle)
{
    auto &bonus = Game.Add<BonusMultiplyAttributeSetting>("bonus"),
         &other = Game.Add<BonusMultiplyAttributeSetting>("other");
    const auto attribute = [](const SettingObject& setting, double value) {
        ItemAttribute one;
        one.Sid = AttributeSettingId(setting.GetGuid());
        one.V = value;
        return one;
    };
    Thorns.m_Tiers[0].m_UWA = true;
    Thorns.m_Tiers[0].m_Attributes = {attribute(bonus, 5)};
    Thorns.m_Tiers[1].m_Attributes = {attribute(other, 6)};
    EXPECT_TRUE(Skills().GetAttacks(Timber, 2).empty());
    ASSERT_EQ(Skills().GetAttacks(Timber, 3).size(), 1u);
    EXPECT_EQ(Skills().GetAttacks(Timber, 3)[0].SkillId, WallSkillSettingId(Thorns));
    EXPECT_TRUE(Skills().GetAttributes(Timber, 2).empty());
    ASSERT_EQ(Skills().GetAttributes(Timber, 3).size(), 1u);
    EXPECT_EQ(Skills().GetAttributes(Timber, 3)[0].V, 5);

    Pay(4);
    EXPECT_TRUE(Skills().Upgrade(Thorns.GetGuid())) << "for 1";
    EXPECT_TRUE(Skills().GetAttributes(Timber, 3).empty());
    ASSERT_EQ(Skills().GetGroupAttributes(Timber, 3).size(), 1u);
    EXPECT_EQ(Skills().GetGroupAttributes(Timber, 3)[0].Attributes[0].V, 6);
    EXPECT_TRUE(Skills().Upgrade(Thorns.GetGuid())) << "for 2";
    EXPECT_FALSE(Skills().Upgrade(Thorns.GetGuid())) << "three tiers: it stands at the last one";
    EXPECT_EQ(Purse(), 1);
}

TEST_F(WallSkinServiceTest, SellsNoSkillBeforeItsWall)
{
    Timber.m_SkillSettingIds.clear();
    Stone.m_SkillSettingIds = {Thorns};
    Pay(19);
    EXPECT_FALSE(Skills().Upgrade(Thorns.GetGuid()));
    EXPECT_EQ(Purse(), 19);
    Wall().UpgradeWall();
    ASSERT_TRUE(Wall().BuySkin(Stone));
    EXPECT_TRUE(Skills().Upgrade(Thorns.GetGuid()));
}

TEST_F(WallSkinServiceTest, StrengthensWhoStandsOnItAtOnce)
{
    const auto& health = Game.Add<SetupAttributeSettings>("health");
    const AttributeGroupId heroes{eng::Guid::random()};
    for (int tier = 0; tier < 3; ++tier) {
        ItemAttribute attribute;
        attribute.Sid = AttributeSettingId(health.GetGuid());
        attribute.V = 10 * (tier + 1);
        Thorns.m_Tiers[static_cast<size_t>(tier)] = {false, heroes, {attribute}};
    }
    Thorns.m_UnlockLevel = 2;
    Wall();
    const auto power
        = [&] { return Game.Service<AttributeSystemService>().GetGroupsAttributePower(health, {heroes}); };
    Pay(100);
    EXPECT_EQ(power(), 0);
    Wall().UpgradeWall();
    EXPECT_EQ(power(), 10);
    Skills().Upgrade(Thorns.GetGuid());
    EXPECT_EQ(power(), 20);
    ASSERT_TRUE(Wall().BuySkin(Stone));
    Wall().SetEquipped(Stone);
    EXPECT_EQ(power(), 0) << "that wall hasn't learned it";
}

TEST_F(WallSkinServiceTest, TellsTheFiguresOfEachWallAsBattlesBeginWithThem)
{
    const auto& health = Game.Add<SetupAttributeSettings>("health");
    const AttributeSettingId id(health.GetGuid());
    const auto worth = [id](double value) {
        ItemAttribute attribute;
        attribute.Sid = id;
        attribute.V = value;
        return attribute;
    };
    Timber.AttributeData.Attributes = {worth(100)};
    Timber.m_HealthAttribute.Sid = id;
    Timber.m_HealthAttribute.HealthPerLevel = 40;
    Thorns.m_Tiers[0].m_UWA = true;
    Thorns.m_Tiers[0].m_Attributes = {worth(7)};
    Stone.AttributeData.Attributes = {worth(300)};
    EXPECT_EQ(Wall().GetAttributePower(Timber, id, 1), 100);
    EXPECT_EQ(Wall().GetAttributePower(Timber, id, 2), 140);
    EXPECT_EQ(Wall().GetAttributePower(Timber, id, 3), 187) << "its skill has opened";
    EXPECT_EQ(Wall().GetAttributePower(Stone, id, 3), 300) << "although the other one stands";
}

TEST_F(WallSkinServiceTest, KeepsWhatAnotherVersionOfTheGameSold)
{
    WallData& data = Game.UserData<WallData>();
    const WallSkinSettingsId newer(eng::Guid::random());
    data.m_SkinData = {{Stone, {1, 1}}, {newer, {1, 1}}, {Timber, {1, 1}}, {Stone, {0, 1}}};
    data.m_EquippedSkinID = newer;
    data.m_WallSkillData = {{Thorns, {0}}};
    EXPECT_FALSE(Wall().IsWallPurchased(Stone)) << "the later record counts";
    EXPECT_EQ(data.m_SkinData.size(), 4u);
    EXPECT_TRUE(RecordOf(data.m_SkinData, &WallSkinData::Setting, newer).Purchased());
    EXPECT_TRUE(Wall().IsEquipped(Timber)) << "battles need a wall";
    Game.Service<IGameAttributeProviderService>().RebuildAttributeProviders();
    EXPECT_EQ(data.m_EquippedSkinID, newer) << "there it is still worn";
    EXPECT_EQ(Skills().GetSkillLevel(Thorns), 1);
}

} // namespace
} // namespace Corvane
