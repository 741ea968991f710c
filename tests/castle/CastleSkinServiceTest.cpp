#include "Passes.h"
#include "Reports.h"
#include "TestGame.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/attributes/SetupAttributeSettings.h"
#include "abilities/loot/RollTableSettings.h"
#include "castle/wall/CastleSkillService.h"
#include "castle/wall/CastleSkillSetting.h"
#include "castle/wall/CastleSkinOffers.h"
#include "castle/wall/CastleSkinService.h"
#include "castle/wall/WallData.h"
#include "inventory/items/CurrencySettings.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

struct CastleSkinServiceTest : testing::Test {
    TestGame Game;
    Reports Told;
    const ItemSettingsID Coins{Game.Add<CurrencySettings>("coins")}, Deed{Game.Add<CurrencySettings>("deed")};
    CastleCommonSetting& Common = Game.Settings<CastleCommonSetting>();
    CastleSkinSettingCollection& Skins = Game.Settings<CastleSkinSettingCollection>();
    CastleSkinSetting &Keep = Game.Add<CastleSkinSetting>("Keep", Skins),
                      &Lodge = Game.Add<CastleSkinSetting>("Lodge", Skins);

    CastleSkinServiceTest()
    {
        Keep.m_PurchasedByDefault = Keep.m_EquippedByDefault = true;
        Lodge.m_UnlockItem = Deed;
        Common.m_CoinItem = Coins;
        Common.m_CoinRegenRate = Common.m_CardRegenRate = Common.m_ScrollRegenRate
            = eng::TimeSpan::ofHours(8.5);
        Common.m_CastleLevelData.resize(3);
        Common.m_CastleLevelData[1].Cost = {{Coins, 10}};
        Common.m_CastleLevelData[1].m_CoinGenerationAmount = 15;
        Common.m_CastleLevelData[2].Cost = {{Coins, 20}};
    }
    CastleSkinService& Castle() { return Game.Service<CastleSkinService>(); }
    IInventoryController& Inventory() { return Game.Service<IInventoryController>(); }
    void Give(const ItemSettingsID& item, int count) { Inventory().ClaimReward({{item, count}}); }
    int StoredCoins() { return Castle().Income().GetResourceData(IncomeKind::Coins).Filled; }
    void Pass(double hours) // without playing each frame
    {
        Game.Service<ITimeService>().SetServerTimeUtc(
            Game.Service<ITimeService>().UtcNow() + eng::TimeSpan::ofHours(hours));
        Game.Advance(2);
    }
};

TEST_F(CastleSkinServiceTest, IsAsHighAsItHasLevels)
{
    Give(Coins, 29);
    EXPECT_TRUE(Castle().UpgradeCastle()) << "for 10";
    EXPECT_FALSE(Castle().UpgradeCastle()) << "one coin short";
    EXPECT_EQ(Castle().GetCastleLevel(), 2);
    Give(Coins, 1);
    EXPECT_TRUE(Castle().UpgradeCastle());
    EXPECT_TRUE(Castle().MaxLevelReached());
    EXPECT_EQ(Inventory().GetItemsCountByID(Coins), 0);
}

TEST_F(CastleSkinServiceTest, SkinsBelongToWhoeverHasTheirItem)
{
    EXPECT_TRUE(Castle().IsEquipped(Keep));
    EXPECT_FALSE(Castle().IsOwned(Lodge));
    Give(Deed, 2);
    EXPECT_TRUE(Castle().IsOwned(Lodge));
    Castle().SetEquipped(Lodge);
    EXPECT_EQ(Game.Service<CastleSkinOffers>().GetSkins().front(), CastleSkinSettingsId(Lodge))
        << "the one that is worn";
    Inventory().Consume({{Deed, 1}});
    EXPECT_TRUE(Castle().IsOwned(Lodge)) << "one is left";
    Inventory().Consume({{Deed, 1}});
    EXPECT_FALSE(Castle().IsOwned(Lodge));
    EXPECT_TRUE(Castle().IsEquipped(Keep));
}

TEST_F(CastleSkinServiceTest, GivesTheItemsOfSkinsThatOlderSavesHave)
{
    Game.UserData<WallData>().m_CastleSkinData = {{Keep, {1, 0}}, {Lodge, {1, 0}}};
    EXPECT_TRUE(Castle().IsOwned(Lodge));
    EXPECT_EQ(Inventory().GetItemsCountByID(Deed), 1);
    Inventory().Consume({{Deed, 1}});
    EXPECT_EQ(Game.UserData<WallData>().m_CastleSkinData[1].State.WasOwned, 0) << "not at each start";
}

TEST_F(CastleSkinServiceTest, StandsInForOneThatOnlyANewerVersionHas)
{
    const CastleSkinSettingsId newer(eng::Guid::random());
    auto& data = Game.UserData<WallData>();
    data.m_CastleSkinData = {{Keep, {1, 0}}, {newer, {1, 0}}};
    data.m_EquippedCastleSkinID = newer;
    EXPECT_TRUE(Castle().IsEquipped(Keep));
    EXPECT_EQ(data.m_EquippedCastleSkinID, newer) << "there it is still worn";
}

TEST_F(CastleSkinServiceTest, GivesItsPowersToWhoeverWearsIt)
{
    const auto& health = Game.Add<SetupAttributeSettings>("health");
    ItemAttribute attribute;
    attribute.Sid = AttributeSettingId(health.GetGuid());
    attribute.V = 30;
    const AttributeGroupId player{eng::Guid::random()}, wall{eng::Guid::random()};
    Lodge.m_AttributeProviderSetting = {player, {attribute}};
    Lodge.m_WallAttributeProviderSetting = {wall, {attribute, attribute}};
    Castle();
    const auto power = [&](const AttributeGroupId& group) {
        return Game.Service<AttributeSystemService>().GetGroupsAttributePower(health, {group});
    };
    Give(Deed, 1);
    EXPECT_EQ(power(player), 0);
    Castle().SetEquipped(Lodge);
    EXPECT_EQ(power(player), 30);
    EXPECT_EQ(power(wall), 60);
    Castle().SetEquipped(Keep);
    EXPECT_EQ(power(wall), 0);
}

TEST_F(CastleSkinServiceTest, TeachesThePlayersSide)
{
    const auto& health = Game.Add<SetupAttributeSettings>("health");
    auto& forge = Game.Add<CastleSkillSetting>("Forge", Game.Settings<CastleSkillSettingCollection>());
    const AttributeGroupId player{eng::Guid::random()};
    forge.AttributeGroupId = player;
    forge.Attributes.Sid = AttributeSettingId(health.GetGuid());
    forge.Attributes.V = 3;
    forge.Price = {{Coins, 10}, {Coins, 20}};
    forge.m_Steps = {1, 2.5};
    auto& skills = Game.Service<CastleSkillService>();
    const auto power
        = [&] { return Game.Service<AttributeSystemService>().GetGroupsAttributePower(health, {player}); };
    Give(Coins, 69);
    EXPECT_EQ(power(), 0) << "nothing is learned at level 0";
    EXPECT_TRUE(skills.Upgrade(forge.GetGuid()));
    EXPECT_EQ(power(), 3);
    EXPECT_TRUE(skills.Upgrade(forge.GetGuid()));
    EXPECT_EQ(power(), 10.5);
    EXPECT_TRUE(skills.Upgrade(forge.GetGuid()));
    EXPECT_EQ(power(), 18) << "the last step goes on";
    EXPECT_FALSE(skills.Upgrade(forge.GetGuid())) << "the last price goes on, and one coin is missing";
}

TEST_F(CastleSkinServiceTest, OffersWinterSkinsOverTheTurnOfTheYear)
{
    Lodge.m_EnabledWholeYear = false;
    Lodge.m_EnabledByDate = true;
    Lodge.m_StartDate = {2021, 12, 20};
    Lodge.m_EndDate = {2022, 1, 5};
    const auto isOfferedOn = [this](int year, int month, int day) {
        Game.Service<ITimeService>().SetServerTimeUtc({year, month, day});
        return Game.Service<CastleSkinOffers>().GetSkins().size() == 2;
    };
    EXPECT_FALSE(isOfferedOn(2024, 12, 19));
    EXPECT_TRUE(isOfferedOn(2024, 12, 25));
    EXPECT_TRUE(isOfferedOn(2025, 1, 2));
    EXPECT_FALSE(isOfferedOn(2025, 1, 10));
}

TEST_F(CastleSkinServiceTest, MakesIncomeHourByHourUntilItIsFull)
{
    Castle();
    Game.Advance(5); // slow updates begin late
    EXPECT_EQ(StoredCoins(), 0);
    Pass(0.9);
    EXPECT_EQ(StoredCoins(), 0);
    Pass(0.2);
    EXPECT_EQ(StoredCoins(), 11);
    Pass(2.8);
    EXPECT_EQ(StoredCoins(), 33) << "3.9 hours since the start";
    Pass(0.2);
    EXPECT_EQ(StoredCoins(), 44) << "the begun hour wasn't lost";
    EXPECT_FALSE(Castle().Income().IsIdleRewardFull());
    Pass(100);
    EXPECT_EQ(StoredCoins(), 88) << "8 whole hours fit";
    EXPECT_TRUE(Castle().Income().IsIdleRewardFull());

    Castle().Income().ClaimResources();
    EXPECT_EQ(Inventory().GetItemsCountByID(Coins), 88);
    EXPECT_TRUE(Castle().Income().HasNothingToClaim());
    Pass(0.5);
    EXPECT_EQ(StoredCoins(), 0) << "the hour begins anew";
    const eng::DateTime now = Game.Service<ITimeService>().UtcNow();
    EXPECT_NEAR((Castle().Income().GetNextTime() - now).totalSeconds(), 1800, 60);
}

/// A pass that makes all stores larger, and fills them faster.
struct RichPass final : ICastleGenerationSettings {
    eng::TimeSpan GetCoinRegenRate() const override { return eng::TimeSpan::ofHours(12); }
    eng::TimeSpan GetScrollRegenRate() const override { return eng::TimeSpan::ofHours(12); }
    eng::TimeSpan GetCardRegenRate() const override { return eng::TimeSpan::ofHours(12); }
    float GetResourceBonusPercentage() const override { return 100; }
};

TEST_F(CastleSkinServiceTest, MakesMoreIncomeWithAPass)
{
    const RichPass pass;
    Passes passes;
    Game.Context.Services().Unregister(Game.Context.Service<IVipSystemService>());
    Game.Context.Services().Register(passes);
    const auto coins = [this] { return Castle().Income().GetResourceData(IncomeKind::Coins); };
    EXPECT_EQ(coins().CurrentRate, 11);
    EXPECT_EQ(coins().MaxCapacity, 8 * 11);
    passes.Held = &pass;
    EXPECT_EQ(coins().CurrentRate, 22);
    EXPECT_EQ(coins().MaxCapacity, 12 * 22);
    Game.Context.Services().Unregister(passes); // it goes before the game
}

TEST_F(CastleSkinServiceTest, PaysStoredCardsByRollingForEach)
{
    const ItemSettingsID piece(Game.Add<CurrencySettings>("piece"));
    auto& rules = Game.Add<CommonRollRulesSetting>("rules");
    rules.FallbackRarity = Game.Add<RaritySetting>("plain");
    auto& table = Game.Add<RollTableSetting>("cards");
    RollGroup& group = table.m_Groups.emplace_back();
    group.m_CommonRules = rules;
    group.m_GenericItems.Items.emplace_back().Item = piece;
    Common.m_CardRollTable = table;
    Common.m_CardRegenRate = eng::TimeSpan::ofHours(3);
    Castle();
    Game.Advance(5); // slow updates begin late
    Pass(10);
    Castle().Income().ClaimResources();
    EXPECT_EQ(Inventory().GetItemsCountByID(piece), 3) << "one an hour, as long as there is room";
}

TEST_F(CastleSkinServiceTest, MakesNothingDuringRuns)
{
    Castle();
    Game.Advance(5); // slow updates begin late
    static_cast<IGameplayState&>(Castle()).ChangeGameplayState(true);
    Pass(3.5);
    EXPECT_EQ(StoredCoins(), 0);
    static_cast<IGameplayState&>(Castle()).ChangeGameplayState(false);
    Game.Advance(2);
    EXPECT_EQ(StoredCoins(), 33) << "it comes afterwards";
}

} // namespace
} // namespace Corvane
