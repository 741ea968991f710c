#include "abilities/loot/ChestService.h"
#include "abilities/loot/ChestSetting.h"
#include "battle/agents/units/WeaponUnit.h"
#include "battle/run/StagePlayer.h"
#include "cards/CardService.h"
#include "cards/CardUpgradeService.h"
#include "cards/CharacterInventoryService.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "cards/screens/CardItem.h"
#include "castle/campaign/CastleService.h"
#include "castle/wall/CastleSkillService.h"
#include "castle/wall/WallSkillService.h"
#include "castle/wall/WallSkinService.h"
#include "designer/GameData.h"
#include "device/IDebugService.h"
#include "engine/input/Input.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemCategory.h"
#include "inventory/items/TokenSettings.h"
#include "inventory/items/UnitInventory.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

ItemSettingsID Item(const char* path)
{
    return Named<ItemSettingsID>("Items/" + std::string(path));
}

struct CardReader : StagePlayer {
    void TapAndCome(const char* button, const char* scenery)
    {
        Tap(button);
        ComeTo(scenery);
    }
    IInventoryController& Items() const { return Service<IInventoryController>(); }
    /// As long as they would help most.
    void BuySkills(bool bringsWeapon, const IUpgradeAdvisor::Fighters& fought) const
    {
        for (int bought = 0; bought < 200; ++bought) {
            const auto next = Service<IUpgradeAdvisor>().GetAdvice(bringsWeapon, fought);
            if (!next || (next->Kind != UpgradeKind::WallSkill && next->Kind != UpgradeKind::CastleSkill))
                break;
            ISkills& skills = next->Kind == UpgradeKind::WallSkill
                ? static_cast<ISkills&>(Service<WallSkillService>())
                : Service<CastleSkillService>();
            Items().ClaimReward(skills.GetLook(next->Thing).Price);
            if (!skills.Upgrade(next->Thing))
                break;
        }
    }
};

TEST(PlayCards, RaisesAHeroOfTheCollection)
{
    CardReader player;
    const ItemSettingsID mage = Item("Units/Mage"), coins = Item("Currencies/Coins");
    player.Items().ClaimReward({{mage, 4}});
    const int coinsBefore = player.Items().GetItemsCountByID(coins);

    player.TapAndCome("Cards", "Cards");
    EXPECT_TRUE(player.Sees("Player level 7")) << "how the kite flyer comes";
    player.Tap("Kite Flyer");
    player.Wait(1);
    EXPECT_EQ(player.Scenery(), "Cards") << "which is all there is to say yet";
    player.TapAndCome("Mage", "UnitCard");
    player.TapAndCome("Upgrade", "CardUnlocked");
    EXPECT_TRUE(player.Sees("Wildfire")) << "the new level brings it";
    player.TapAndCome("Go on", "UnitCard");
    player.Wait(1);
    EXPECT_EQ(player.Service<CardService>().GetCard(UnitSettingId(mage.GetGuid()))->GetLevel(), 2);
    EXPECT_EQ(player.Items().GetItemsCountByID(coins), coinsBefore - 70);
    EXPECT_TRUE(player.Sees("3/4")) << "pieces, one of them from the start";
    player.TapAndCome("Upgrade", "Tooltip");
    EXPECT_TRUE(player.Sees("Cards still missing: 1. Battles and chests bring them."));
    player.Service<ISceneryService>().TryRequestBack();
    player.ComeTo("UnitCard");
    player.Tap("Previous");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("Quick arrows at the nearest enemy."));
    player.TapAndCome("Close", "Cards");
    player.Tap("Boosts");
    player.Wait(0.5);
    player.TapAndCome("War Song", "CardDetails");
    EXPECT_TRUE(player.Sees("In battle: +32%")) << "of 38%, on top of what the leader and his gear add";
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayCards, MeetsTheCardsOfAllLevelsThatADeveloperSkips)
{
    CardReader player;
    player.Service<IDebugService>().ShowScreen();
    player.Wait(0.1);
    eng::Input::current().feedText("level 2 Items/Units/Mage");
    player.Wait(0.1);
    eng::Input::current().feedKey(eng::Key::Enter, true);
    player.ComeTo("CardUnlocked");
    EXPECT_TRUE(player.Sees("Wildfire")) << "the first of both levels brings it";
}

TEST(PlayCards, HasNothingToBuyWhereANewCardHasLain)
{
    CardReader player;
    player.Items().ClaimReward({{Item("Units/Mage"), 20}, {Item("Currencies/Coins"), 1000}});
    const auto level = [&] {
        return player.Service<CardService>().GetCard(Named<UnitSettingId>("Items/Units/Mage"))->GetLevel();
    };
    player.TapAndCome("Cards", "Cards");
    player.TapAndCome("Mage", "UnitCard");
    player.TapAndCome("Upgrade", "CardUnlocked");
    player.Wait(1);
    const eng::Vec2 goOn = player.PixelOf("Go on");
    player.Tap(goOn);
    player.ComeTo("UnitCard");
    for (int taps = 0; taps < 3; ++taps) {
        player.Tap(goOn);
        player.Wait(1);
    }
    EXPECT_EQ(level(), 2);
    player.Tap("Upgrade");
    player.Wait(1);
    EXPECT_EQ(level(), 3) << "now the player means it";
}

TEST(PlayCards, CountsAWeaponThatANewLevelBringsMeanwhile)
{
    CardReader player;
    player.TapAndCome("Cards", "Cards");
    EXPECT_TRUE(player.Sees("1/6")) << "weapons";
    player.Items().ClaimReward({{Item("Tokens/Twin Cannon Token"), 1}});
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("2/6"));
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayCards, FindsThreeCardsInAPack)
{
    CardReader player;
    const auto pieces = [&] {
        int count = 0;
        for (const ItemPointer& card : player.Items().GetItems(ItemCategory::Unit))
            count += card->GetCount();
        return count;
    };
    const int before = pieces();
    player.TapAndCome("Cards", "Cards");
    const float top = player.PixelOf("Archer").y;
    player.Drag(player.PixelOf("Mirror Maid"), player.PixelOf("Archer")); // it lies below all heroes
    player.Wait(1);
    EXPECT_TRUE(player.Sees("2 left"));
    player.TapAndCome("Buy pack", "BuyProduct");
    player.TapAndCome("Pay", "Reward");
    player.Tap("Reward"); // opens it
    player.Wait(4);
    player.Wait(0.5);
    EXPECT_GE(pieces(), before + 6) << "two of each at least";
    player.TapAndCome("Reward", "Cards");
    EXPECT_TRUE(player.Sees("1 left"));
    player.TapAndCome("Tabs > Armoury", "Character");
    player.TapAndCome("Tabs > Cards", "Cards");
    EXPECT_NEAR(player.PixelOf("Archer").y, top, 1) << "another visit begins at the first hero";
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayCards, TellsWhoseCardsStayAsTheyAre)
{
    CardReader player;
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/UpgradeCards"),
        {CardItem(UnitSettingId(Item("Units/Scarecrow").GetGuid()))});
    player.ComeTo("UpgradeCards");
    EXPECT_TRUE(player.Sees("These cards are as good as they get."));
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayCards, ShowsWeaponsThoughNoneHasTheChosenElement)
{
    CardReader player;
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/UpgradeCards"),
        {CardItem(UnitSettingId(Item("Units/Lantern Girl").GetGuid()))});
    player.ComeTo("UpgradeCards");
    for (const char* button : {"Elements", "Shadow", "Weapons"}) {
        player.Tap(button);
        player.Wait(0.5);
    }
    EXPECT_TRUE(player.Sees("Ballista"));
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayCards, BeginsALongListOfUpgradesAtItsTop)
{
    CardReader player;
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/UpgradeCards"),
        {CardItem(UnitSettingId(Item("Units/Ballista").GetGuid()))});
    player.ComeTo("UpgradeCards");
    const float atFirst = player.PixelOf("Heavy Bolts").y;
    for (const char* button : {"Next", "Previous"}) { // who comes back to a unit sees its list from the top
        player.Tap(button);
        player.Wait(0.5);
    }
    EXPECT_NEAR(player.PixelOf("Heavy Bolts").y, atFirst, 1);
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayCards, MakesABoostBetterForAllLaterBattles)
{
    CardReader player;
    const ItemSettingsID dust = Item("Currencies/Metal Dust");
    player.Items().ClaimReward({{dust, 22}});

    player.TapAndCome("Cards", "Cards");
    player.Tap("Weapons");
    player.Wait(0.5);
    player.TapAndCome("Ballista", "UnitCard");
    player.TapAndCome("All cards", "UpgradeCards");
    EXPECT_TRUE(player.Sees("Heavy Bolts"));
    EXPECT_TRUE(player.Sees("In battle: +25%\u00A0→\u00A0+31%"))
        << "of 30% and 36%, on top of 18% from the leader, his power, gloves and coat";
    player.Tap("Upgrade");
    player.Wait(1.5);
    EXPECT_TRUE(player.Sees("Heavy Bolts\u00A0II"));
    EXPECT_EQ(player.Items().GetItemsCountByID(dust), 2);
    player.Tap("Upgrade"); // too little is left for the next tier: it tells what shards are
    player.Wait(1);
    player.Service<ISceneryService>().TryRequestBack();
    player.Wait(0.5);
    EXPECT_EQ(player.Items().GetItemsCountByID(dust), 2);
    player.TapAndCome("Back", "UnitCard");
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayCards, PromisesNoMoreCriticalsThanThereAreHits)
{
    const CardReader player;
    const auto eagleEye = Named<SettingsID<BonusAbilityAttributes>>("Items/BonusAbilityCollection/Eagle Eye");
    Change(eagleEye).m_UpgradeTiers[0].m_Providers[0].Attrs[0].V = 0.95;
    EXPECT_EQ(
        player.Service<CardUpgradeService>().DescribeNextTier(*eagleEye), "In battle: +50%\u00A0→\u00A0+88%")
        << "she and her helmet have 12%";
}

TEST(PlayCards, HasAPriceForEveryBetterBoost)
{
    const CardReader player;
    const auto& upgrades = player.Service<CardUpgradeService>();
    for (const UnitSettingId& unit : SettingsManager::Get<UnitsSettingCollection>()->GetAllSettingIds())
        for (const auto& card : upgrades.GetCards(unit))
            EXPECT_EQ(upgrades.GetPrice(*card).empty(), card->GetMaxUpgradeTier() == 0) << card.ToString();
}

TEST(PlayCards, FusesDustIntoShardsForTheNextTier)
{
    CardReader player;
    const ItemSettingsID dust = Item("Currencies/Light Dust"), shards = Item("Currencies/Light Shard");
    player.Items().ClaimReward({{dust, 83}});

    player.TapAndCome("Cards", "Cards");
    player.TapAndCome("Priest", "UnitCard");
    player.TapAndCome("All cards", "UpgradeCards");
    player.TapAndCome("Loud Prayer", "CardTiers");
    EXPECT_TRUE(player.Sees("Loud Prayer\u00A0IV")) << "what it can become";
    player.Tap("Upgrade it");
    player.Wait(1);
    player.Tap("Upgrade it"); // takes shards, and tells what they are
    player.Wait(1);
    player.Tap("Anywhere");
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("Loud Prayer")) << "it is Loud Prayer II";
    player.TapAndCome("Close", "UpgradeCards");

    player.TapAndCome("Dust", "Fusion");
    for (int i = 0; i < 11; ++i) {
        player.Tap("One more");
        player.Wait(0.3);
    }
    player.Tap("Do fuse");
    player.Wait(1);
    EXPECT_EQ(player.Items().GetItemsCountByID(dust), 3);
    EXPECT_EQ(player.Items().GetItemsCountByID(shards), 12);
    player.TapAndCome("Back", "UpgradeCards");
    player.Tap("Upgrade");
    player.Wait(1.5);
    EXPECT_TRUE(player.Sees("Loud Prayer\u00A0III"));
    player.TapAndCome("In battle", "CardsPreview"); // it never gets better, but it opens others
    player.TapAndCome("Wandering Light", "CardChain");
    EXPECT_TRUE(player.Sees("Sunrise"));
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayCards, TellsWhatDustIsForWhereItIsSpent)
{
    CardReader player;
    player.TapAndCome("Cards", "Cards");
    player.TapAndCome("Priest", "UnitCard");
    player.TapAndCome("All cards", "UpgradeCards");
    player.TapAndCome("Boosts", "Tooltip");
    player.Tap(player.PixelOf("Dust"));
    player.ComeTo("Fusion");
    player.TapAndCome("Rules", "Tooltip");
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayCards, ShowsAllThatBattlesOfferForAUnit)
{
    CardReader player;
    player.TapAndCome("Cards", "Cards");
    player.TapAndCome("Priest", "UnitCard");
    player.TapAndCome("All cards", "UpgradeCards");
    player.TapAndCome("In battle", "CardsPreview");
    EXPECT_TRUE(player.Sees("Loud Prayer"));
    for (int heroes = 0; heroes < 20 && !player.Sees("Ballista"); ++heroes) {
        player.Tap("Next");
        player.Wait(0.5);
    }
    EXPECT_TRUE(player.Sees("Heavy Bolts"));
    player.TapAndCome("Boosts", "UpgradeCards");
    EXPECT_TRUE(player.Sees("Ballista")) << "whom the other page has shown";
    player.TapAndCome("Back", "UnitCard");
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayCards, TakesAnotherWeaponToTheBattle)
{
    CardReader player;
    auto& cards = player.Service<ICardService>();
    const int ballista = cards.GetEquipped();
    player.Items().ClaimReward({{Item("Tokens/Twin Cannon Token"), 1}});
    player.ComeTo("CardUnlocked");
    EXPECT_TRUE(player.Sees("Twin Cannon"));
    player.TapAndCome("Go on", "Hub");
    EXPECT_EQ(cards.GetBetterWeapon()->m_AnalyticsName, "twin cannon");

    player.TapAndCome("Armoury", "Character");
    player.TapAndCome("Weapon", "Cards");
    player.TapAndCome("Ballista", "UnitCard");
    EXPECT_FALSE(player.Sees("Use")) << "it's the one in use";
    player.Tap("Next");
    player.Wait(0.5);
    player.Tap("Use");
    player.Wait(0.5);
    EXPECT_NE(cards.GetEquipped(), ballista);
    EXPECT_TRUE(cards.GetBetterWeapon().IsEmpty());
    EXPECT_FALSE(player.Sees("Use"));

    player.TapAndCome("Close", "Cards");
    EXPECT_TRUE(player.Sees("Twin Cannon > Equipped"));
    player.TapAndCome("Home", "Hub");
    player.Begin();
    player.WaitUntil([&] { return player.Weapon() != nullptr; }, "the weapon");
    EXPECT_EQ(player.Weapon()->GetCacheKey(), cards.GetEquipped());
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayCards, KeepTheirKindUntilThePlayerLeaves)
{
    CardReader player;
    player.TapAndCome("Cards", "Cards");
    player.Tap("Weapons");
    player.Wait(0.5);
    player.TapAndCome("Ballista", "UnitCard");
    player.TapAndCome("Close", "Cards");
    EXPECT_TRUE(player.Sees("Ballista"));
    player.TapAndCome("Tabs > Home", "Hub");
    player.TapAndCome("Cards", "Cards");
    EXPECT_TRUE(player.Sees("Archer")) << "whom tutorials point at";
}

TEST(PlayCards, AdviseTrapsThatWereThereBeforeOthersAsGood)
{
    CardReader player;
    for (const char* trap : {"Mine", "Snare"}) {
        const auto* token = Item(("Tokens/" + std::string(trap) + " Token").c_str()).GetSettings();
        player.Service<CardService>().UseUnlockToken(
            dynamic_cast<const UnitCardUnlockTokenSetting&>(*token), 1);
        player.Items().ClaimReward({{Item(("Units/" + std::string(trap)).c_str()), 10}});
    }
    player.Items().ClaimReward({{Item("Currencies/Coins"), 100'000}});
    auto& cards = player.Service<CardService>();
    while (player.Service<WallSkinService>().UpgradeWall() || cards.LevelUp(cards.GetEquipped())) {
    } // or these would help most
    const IUpgradeAdvisor::Fighters ballista{UnitSettingId(Item("Units/Ballista").GetGuid())};
    player.BuySkills(true, ballista);
    const auto advice = [&](const char* fighter) {
        const UnitSettingId unit(Item(fighter).GetGuid());
        const auto found = player.Service<IUpgradeAdvisor>().GetAdvice(true, IUpgradeAdvisor::Fighters{unit});
        return found ? found->Name : "";
    };
    EXPECT_NE(advice("Units/Snare"), "Snare") << "it fells whoever comes for a while";
    auto& castle = player.Service<CastleService>();
    for (const StageSettingId& stage : castle.GetMainCastleId()->Stages)
        castle.UpdateStageData(stage, 1, 60, StageDifficulty::Common);
    EXPECT_EQ(advice("Units/Ballista"), "Snare");
    EXPECT_EQ(advice("Units/Mine"), "Mine");
}

TEST(PlayCards, AdvisesLosersOfWhatHelpsWhoFought)
{
    CardReader player;
    const UnitSettingId cannon(Item("Units/Twin Cannon").GetGuid());
    player.Items().ClaimReward({{Item("Tokens/Twin Cannon Token"), 1}, {Item("Currencies/Coins"), 100'000}});
    auto& cards = player.Service<CardService>();
    for (const UnitCardType kind : {UnitCardType::Weapon, UnitCardType::Hero})
        for (const int card : cards.GetCompleteCardList(kind, CardService::Unlocked::Only))
            while (cards.LevelUp(card)) { }
    while (player.Service<WallSkinService>().UpgradeWall()) { } // or these would help most
    const auto& gear = player.Service<CharacterInventoryService>();
    player.Items().ClaimReward(gear.GetEquipUpgradeCost(EquipmentSlotType::Chest));
    const auto& advisor = player.Service<IUpgradeAdvisor>();
    const IUpgradeAdvisor::Fighters fought{cannon};
    player.BuySkills(false, fought);

    const auto before = advisor.GetAdvice(false, fought);
    EXPECT_TRUE(!before || before->Kind != UpgradeKind::Gear) << "a level does next to nothing";

    AttributeSettings& bonus = Change(Named<AttributeSettingId>("AttributeSystem/Attributes/Metal Bonus"));
    bonus.m_CalculatePower = true;
    bonus.m_MathEquation = MathEquationType::MultiplyByLevel; // as if coats grew by it
    const auto advice = advisor.GetAdvice(false, fought);
    ASSERT_TRUE(advice);
    EXPECT_EQ(advice->Name, "Padded Coat");
    EXPECT_TRUE(advice->Gain.starts_with("Your heroes: "))
        << "the next arena draws another weapon: " << advice->Gain;
}

TEST(PlayCards, AdvisesLosersToSaveForMoreThanACrumb)
{
    CardReader player;
    const ItemSettingsID coins = Item("Currencies/Coins");
    player.Items().ClaimReward({{coins, 100'000}});
    auto& cards = player.Service<CardService>();
    for (const UnitCardType kind : {UnitCardType::Weapon, UnitCardType::Hero, UnitCardType::Trap})
        for (const int card : cards.GetCompleteCardList(kind, CardService::Unlocked::Only))
            while (cards.LevelUp(card)) { }
    auto& wall = player.Service<WallSkinService>();
    while (wall.GetWallLevel() < 9)
        ASSERT_TRUE(wall.UpgradeWall());
    player.Items().Consume({{coins, player.Items().GetItemsCountByID(coins)}});
    player.Items().ClaimReward({{coins, 400}}); // for "Thick stones" or "Shield row", but no higher wall
    const UnitSettingId ballista(Item("Units/Ballista").GetGuid());
    const auto advice
        = player.Service<IUpgradeAdvisor>().GetAdvice(true, IUpgradeAdvisor::Fighters{ballista});
    ASSERT_TRUE(advice);
    EXPECT_EQ(advice->Kind, UpgradeKind::Wall) << "120 of 3760 save nobody: " << advice->Name;
    EXPECT_FALSE(advice->CanPay);

    for (player.Wait(1); player.Scenery() == "CardUnlocked"; player.Wait(1)) // all these levels brought some
        player.Tap("Go on");
    player.PlayWithoutCards();
    player.Begin();
    player.HurtWall(1); // its shield
    player.HurtWall(1);
    player.ComeTo("Lose");
    player.Wait(2);
    EXPECT_TRUE(player.Sees("Save your coins for this: Wall"));
    player.TapAndCome("Details", "BattleDetails");
    EXPECT_FALSE(player.Sees("Your coins pay for many upgrades: buy them first!")) << "one advice of two";
}

TEST(PlayCards, PromisesANewLevelOnlyToWhoCanPayForIt)
{
    for (const int coins : {40, 50}) {
        CardReader player;
        const ItemSettingsID purse = Item("Currencies/Coins");
        player.Items().Consume({{purse, player.Items().GetItemsCountByID(purse)}});
        player.Items().ClaimReward({{purse, coins}});
        ChestRewardData opened;
        opened.Chests.push_back({Named<ChestSettingId>("Items/Chests/Wooden Chest"),
            player.Items().ClaimReward({{Item("Units/Archer"), 1}})}); // the second one
        player.Service<ChestService>().Show(std::move(opened));
        player.ComeTo("Reward");
        player.Tap("Go on");
        player.WaitUntil([&] { return player.Sees("2/2"); }, "the pieces");
        EXPECT_EQ(player.Sees("Upgrade"), coins >= 50);
    }
}

TEST(PlayCards, ALinkToNoCardInParticularShowsOne)
{
    Player player;
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/UnitCard"));
    player.ComeTo("UnitCard");
    player.Tap("Upgrade");
    player.Wait(1);
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
