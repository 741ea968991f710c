#include "designer/AllRoots.h"
#include "designer/GameData.h"
#include "play/Player.h"

#include "cards/ICardService.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "castle/IWallService.h"
#include "castle/buildings/ResourcesVendorSetting.h"
#include "castle/campaign/CastleService.h"
#include "castle/hub/CastleShowcase.h"
#include "castle/wall/CastleCommonSetting.h"
#include "castle/wall/CastleSkinService.h"
#include "castle/wall/WallCommonSetting.h"
#include "castle/wall/WallSkillService.h"
#include "castle/wall/WallSkinService.h"
#include "engine/render/ModelRenderer.h"
#include "engine/ui/Label.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "quests/system/QuestSystemService.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

TEST(PlayCastle, CollectsTheIncomeAndRaisesTheCastle)
{
    Player player;
    auto& castle = player.Service<CastleSkinService>();
    const auto& inventory = player.Service<IInventoryController>();
    const ItemSettingsID coins = SettingsManager::Get<ItemSettingsCollection>()->CoinID;
    const int before = inventory.GetItemsCountByID(coins);
    castle.Income().FinishIdleReward();
    const int stored = castle.Income().GetResourceData(IncomeKind::Coins).Filled;

    player.Tap("Castle");
    player.WaitUntil([&] { return player.Sees("Collect"); }, "the castle's page");
    player.Wait(0.5);
    player.Tap("Collect");
    player.WaitUntil([&] { return player.Scenery() == "Reward"; }, "what was collected");
    EXPECT_EQ(inventory.GetItemsCountByID(coins), before + stored);
    EXPECT_TRUE(castle.Income().HasNothingToClaim());

    player.Wait(2);
    player.Tap({540, 960});
    player.WaitUntil([&] { return player.Scenery() == "Castle"; }, "the castle's page again");
    player.Wait(0.5);
    player.Tap("Upgrade");
    EXPECT_EQ(castle.GetCastleLevel(), 2);
    EXPECT_EQ(inventory.GetItemsCountByID(coins), before + stored - 120);
    EXPECT_EQ(player.Errors, "");
}

struct CastlePages : testing::Test {
    Player Someone;

    CastlePages() { Give("Items/Currencies/Coins", 5000); }
    void Give(const char* item, int count) const
    {
        const auto id = Named<ItemSettingsID>(item);
        Someone.Service<IInventoryController>().ClaimReward({{id, count}});
    }
    void Open(const char* button, const char* scenery)
    {
        Someone.Tap(button);
        Someone.WaitUntil(
            [&] {
                return Someone.Scenery() == scenery && Someone.Service<ISceneryService>().IsTopSceneryReady();
            },
            scenery);
        Someone.Wait(0.5);
    }
    void Tap(const char* button)
    {
        Someone.Tap(button);
        Someone.Wait(0.7);
    }
    /// Whether the scene behind the pages shows that template.
    static bool Stands(const char* name)
    {
        return std::ranges::any_of(AllOf<eng::ModelRenderer>(), [name](const eng::ModelRenderer* model) {
            return eng::path(model).find(name) != std::string::npos;
        });
    }
    void Reopen()
    {
        Someone.CloseGame();
        Someone.OpenGame();
        Someone.WaitUntil([&] { return Someone.Scenery() == "Hub"; }, "the hub");
    }
};

TEST_F(CastlePages, ShowTheCastleToWhoComesFromABattle)
{
    Someone.WaitFor(AllOf<CastleShowcase>().front()->ShowCastle({})); // the hub wasn't shown yet
    ASSERT_FALSE(Stands("/Keep"));
    Someone.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Castle"));
    Someone.ComeTo("Castle");
    EXPECT_TRUE(Stands("/Keep"));
}

TEST_F(CastlePages, LeadToABetterWall)
{
    const auto openSkill = [this](const char* path) {
        const auto skill = Named<WallSkillSettingId>(path);
        Someone.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/WallSkill"),
            {SkillSelectionData(Someone.Service<WallSkillService>(), skill.GetGuid())});
        Someone.ComeTo("WallSkill");
    };
    Open("Castle", "Castle");
    Open("Skill", "Tooltip"); // none is open yet: it tells what it will do
    Someone.Service<ISceneryService>().TryRequestBack();
    Someone.ComeTo("Castle");
    Open("Wall", "Wall");
    EXPECT_TRUE(Someone.Sees("Level 1"));
    EXPECT_FALSE(Someone.Sees("New wall"));
    EXPECT_TRUE(Someone.Sees("Next level: The wall's shots hit much harder"))
        << "nine times as hard as next to nothing";
    Open("Skill", "WallSkill"); // what is open stands first
    Open("Close", "Wall");
    Open("Walls", "WallSkins");
    Open("Skills", "WallSkills");
    Open("Skill", "WallSkill"); // there, too
    Open("Close", "WallSkills");
    Open("Close", "WallSkins");
    Open("Back", "Wall");
    for (int level = 2; level <= 4; ++level)
        Tap("Upgrade");
    EXPECT_TRUE(Someone.Sees("Level 4"));
    EXPECT_TRUE(Someone.Sees("1640 health in all")) << "320, 400 for each level, 120 for the thick stones";

    openSkill("Castle Wall/Wall/Skills/Thick Stones");
    EXPECT_TRUE(Someone.Sees("120 more health."));
    Tap("Learn");
    EXPECT_TRUE(Someone.Sees("Level 2"));
    Open("Close", "Wall");
    EXPECT_TRUE(Someone.Sees("1760 health in all"));
    openSkill("Castle Wall/Wall/Skills/Thick Stones");
    for (int level = 3; level <= 5; ++level)
        Tap("Learn");
    EXPECT_TRUE(Someone.Sees("Highest level"));
    EXPECT_FALSE(Someone.Sees("Learn")) << "it would lead to nothing";
    Open("Close", "Wall");

    openSkill("Castle Wall/Wall/Skills/Fire Bow");
    EXPECT_TRUE(Someone.Sees("Needs the Ironwood Wall"));
    EXPECT_FALSE(Someone.Sees("Learn")) << "no wall of the player's has it";
    Open("Close", "Wall");

    EXPECT_TRUE(Someone.Sees("New wall")) << "a new wall can be had";
    Open("Walls", "WallSkins");
    Open("Buy", "Confirm"); // though the player has never asked to be asked
    EXPECT_TRUE(Someone.Sees(
        "Axes often grow blunt on it, and the wood grows back.\n\nIronwood Wall for 400 Coins?"));
    Open("Yes", "WallSkins");
    Tap("Use");
    Open("Back", "Wall");
    EXPECT_TRUE(Someone.Sees("Ironwood Wall"));
    EXPECT_FALSE(Someone.Sees("New wall"));
    EXPECT_TRUE(Stands("/WallIronwood/"));
    Reopen();
    EXPECT_EQ(Someone.Service<IWallService>().GetEquipped()->GetName(), "Ironwood");
    EXPECT_EQ(Someone.Errors, "");
}

TEST_F(CastlePages, KeepWhatASkillPromises)
{
    EXPECT_FALSE(Someone.Service<ICardService>().IsUnlocked(Named<UnitSettingId>("Items/Units/Snare")));
    auto& wall = Someone.Service<WallSkinService>();
    while (wall.GetWallLevel() < 5)
        wall.UpgradeWall();
    Someone.Service<IInventoryController>().ClaimReward({wall.GetWallSkins()[1]->m_PurchasePrice});
    ASSERT_TRUE(wall.BuySkin(wall.GetWallSkins()[1]));
    wall.SetEquipped(wall.GetWallSkins()[1]);
    Someone.Wait(1);
    Open("Battle", "Battle");
    Someone.Wait(2);
    EXPECT_TRUE(Stands("Snare")) << "the ironwood wall brings its own";
    EXPECT_EQ(Someone.Errors, "");
}

TEST_F(CastlePages, LeadToAnotherCastle)
{
    Open("Castle", "Castle");
    EXPECT_TRUE(Someone.Sees("New castle"));
    Open("Castles", "CastleSkins");
    Tap("Nature and metal");
    EXPECT_TRUE(Someone.Sees("Forest Lodge"));
    EXPECT_FALSE(Someone.Sees("Harvest Keep"));
    Tap("Fire and ice");
    Open("Buy", "BuyProduct");
    EXPECT_TRUE(std::ranges::any_of(AllOf<eng::Label>(), [](const eng::Label* label) {
        return label->text().starts_with("Its roofs shine like ripe wheat. If the wall is hurt");
    })) << "the question tells what it is good for";
    Open("Pay", "CastleSkins");
    EXPECT_TRUE(Stands("/HarvestKeep")) << "it is looked at";
    EXPECT_EQ(Someone.Service<CastleSkinService>().GetEquipped()->GetName(), "Keep") << "but not yet used";
    Tap("Use");
    EXPECT_TRUE(Stands("/HarvestKeep"));
    EXPECT_EQ(Someone.Service<IInventoryController>().GetItemsCountByID(
                  SettingsManager::Get<ItemSettingsCollection>()->CoinID),
        5250 - 600);
    Open("Back", "Castle");
    EXPECT_TRUE(Someone.Sees("Harvest Keep"));
    EXPECT_FALSE(Someone.Sees("New castle")) << "though some lie farther along the list";
    Reopen();
    EXPECT_EQ(Someone.Service<CastleSkinService>().GetEquipped()->GetName(), "Harvest Keep");
    EXPECT_EQ(Someone.Errors, "");
}

TEST_F(CastlePages, PromiseOfAnotherCastleWhatItThenDoes)
{
    auto& castle = Someone.Service<CastleSkinService>();
    const auto& advisor = Someone.Service<IUpgradeAdvisor>();
    const auto lodge = Named<CastleSkinSettingsId>("Castle Wall/Castle/Castle Skins/Forest Lodge"),
               lake = Named<CastleSkinSettingsId>("Castle Wall/Castle/Castle Skins/Lake Palace");
    Give("Items/Currencies/Forest Lodge Deed", 1);
    Give("Items/Currencies/Lake Palace Deed", 1);
    castle.SetEquipped(lodge); // what it brings will go
    const std::string promised = advisor.DescribeExchange(lake->GetBonuses(), lodge->GetBonuses(), 1);
    EXPECT_NE(promised, "");
    const auto tellChange = advisor.Remember();
    castle.SetEquipped(lake);
    EXPECT_EQ(tellChange(), promised);
}

TEST_F(CastlePages, LeadFromWhatIsTooDearToTheShop)
{
    auto& inventory = Someone.Service<IInventoryController>();
    auto& wall = Someone.Service<WallSkinService>();
    while (wall.GetWallLevel() < 4)
        wall.UpgradeWall();
    const ItemSettingsID coins = SettingsManager::Get<ItemSettingsCollection>()->CoinID;
    inventory.Consume({{coins, inventory.GetItemsCountByID(coins)}});
    Open("Castle", "Castle");
    Open("Castles", "CastleSkins");
    Tap("Fire and ice");
    Tap("Try on");
    Open("Buy", "Shop");
    Open("Back", "CastleSkins");
    EXPECT_TRUE(Stands("/HarvestKeep")) << "he still tries it on";
    Open("Back", "Castle");
    Open("Wall", "Wall");
    Open("Walls", "WallSkins");
    Open("Buy", "Shop");
    EXPECT_FALSE(wall.IsWallPurchased(wall.GetWallSkins()[1]));
    EXPECT_EQ(Someone.Errors, "");
}

TEST_F(CastlePages, BuildAMineAndBringItsDustIn)
{
    auto& castle = Someone.Service<CastleService>();
    auto& clock = Someone.Service<ITimeService>();
    const auto pass = [&](double hours) {
        clock.SetServerTimeUtc(clock.UtcNow() + eng::TimeSpan::ofHours(hours));
        Someone.Wait(3);
    };
    EXPECT_FALSE(Someone.Sees("Mine")) << "nobody tells of it yet";
    Someone.HasWon(4);
    Tap("Mine");
    EXPECT_TRUE(Someone.Sees("Opens when you reach stage 8."));
    Someone.Tap({540, 1250}); // closes it
    Someone.ComeTo("Hub");
    EXPECT_TRUE(Stands("/MineSite"));
    for (size_t stage = 0; stage < 7; ++stage) {
        const StageSettingId& id = castle.GetMainCastleId()->Stages[stage];
        castle.UpdateStageData(id, 1, 60, StageDifficulty::Common);
    }
    Someone.WaitUntil([this] { return Someone.Sees("Can build"); }, "the place for a mine");
    const auto isAskedToBringIn = [&] {
        const auto quest = Named<QuestSettingsId>("Quests/Groups/Today at the Mine/Bring It In");
        const auto today = Named<QuestSystemVendorSettingId>("Quests/Vendors/Today");
        const auto quests = Someone.Service<QuestSystemService>().GetVendor(today).GetQuests();
        return std::ranges::count(quests, quest, &Quest::SettingsId) > 0;
    };
    EXPECT_FALSE(isAskedToBringIn());
    Open("Mine", "BuildMine");
    Open("Build", "Hub");
    EXPECT_TRUE(Stands("/MineWorks"));
    pass(0.1);
    EXPECT_TRUE(Stands("/Mine/Mine"));
    EXPECT_TRUE(isAskedToBringIn());
    pass(1.2);

    Open("Mine", "Mine");
    Tap("Collect");
    const auto dust = Named<ItemSettingsID>("Items/Currencies/Stardust");
    EXPECT_EQ(Someone.Service<IInventoryController>().GetItemsCountByID(dust), 4)
        << "one lay there, and one came in an hour";
    Someone.Wait(0.3);
    EXPECT_TRUE(Someone.Sees("+4")) << "no counter here shows it";
    EXPECT_TRUE(Someone.Sees("Clear stage 9 for the next level."));
    EXPECT_EQ(Someone.Errors, "");
}

TEST_F(CastlePages, CloseTheWorksOfATavernWhenTheyAreDone)
{
    auto& clock = Someone.Service<ITimeService>();
    Give("Items/Currencies/Gems", 100);
    Someone.HasWon(18);
    Someone.ComeTo("ActUnlocked");
    Someone.Tap("Later");
    Someone.ComeTo("Hub");
    Someone.WaitUntil([this] { return Someone.Sees("Tavern"); }, "the place for a tavern");
    Open("Tavern", "BuildMine");
    Open("Build", "Hub");
    clock.SetServerTimeUtc(clock.UtcNow() + eng::TimeSpan::ofHours(0.2));
    Someone.Wait(3);
    Open("Tavern", "Tavern");
    Open("Upgrade", "BuildingUpgrade");
    EXPECT_TRUE(Someone.Sees(
        "Next level: 3 → 4 places, a piece every 1h → 54m. The works take 30m. One comes free with it."));
    Tap("Upgrade");
    EXPECT_EQ(Someone.Scenery(), "BuildingUpgrade") << "it tells how long they take";
    Change(Named<ResourcesVendorSettingId>("ResourcesVendor/Vendors/Tavern")).m_UpgradeData.resize(2);
    Open("Finish", "Confirm");
    Open("Yes", "Tavern");
    EXPECT_TRUE(Someone.Sees("Tavern · Level 2"));
    EXPECT_TRUE(Someone.Sees("Highest level"));
    EXPECT_FALSE(Someone.Sees("Upgrade")) << "it would lead to nothing";
    EXPECT_EQ(Someone.Errors, "");
}

TEST_F(CastlePages, TellFiguresOfTheWallsAttackOnceItHasOne)
{
    auto& stone = Change(Named<WallSkinSettingsId>("Castle Wall/Wall/Wall Skins/Stone"));
    stone.m_HideVisibleAttrs = {stone.m_VisibleAttrs.back()};
    Change(Named<WallSkillSettingId>("Castle Wall/Wall/Skills/Mortar")).m_UnlockLevel = 2;
    Open("Castle", "Castle");
    Open("Wall", "Wall");
    const char* figure = "25% more damage for each fifth lost";
    EXPECT_TRUE(Someone.Sees("320 health"));
    EXPECT_FALSE(Someone.Sees(figure));
    EXPECT_TRUE(Someone.Sees("Next level: The wall will shoot at whoever comes near"));
    Tap("Upgrade");
    EXPECT_TRUE(Someone.Sees(figure));
    EXPECT_EQ(Someone.Errors, "");
}

struct Never final : Condition {
    bool Holds(const IContext&) const override { return false; }
};

/// As designers may set it.
void OpenLater(SettingObject& settings)
{
    if (auto* castle = dynamic_cast<CastleCommonSetting*>(&settings))
        castle->m_SkinUnlockCondition = std::make_unique<Never>();
    if (auto* wall = dynamic_cast<WallCommonSetting*>(&settings))
        wall->m_SkillUnlockCondition = std::make_unique<Never>();
}

TEST(PlayCastle, TellsThatMoreOpensLater)
{
    const auto later = SettingsManager::BeforeInitialize().subscribe(&OpenLater);
    Player player;
    for (const char* page : {"Castle", "Wall"}) {
        player.Tap(page);
        player.ComeTo(page);
        EXPECT_TRUE(player.Sees("There is more to learn here later. Play on!")) << page;
        EXPECT_FALSE(player.Sees("Skill")) << page;
    }
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
