#include "cards/CardService.h"
#include "cards/CharacterInventoryService.h"
#include "cards/CharacterService.h"
#include "cards/IGameAttributeProviderService.h"
#include "cards/estimates/BestGems.h"
#include "cards/estimates/DamageASecond.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "cards/estimates/ShownFigures.h"
#include "castle/wall/WallSkinService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/GemInventory.h"
#include "inventory/items/UnitInventory.h"
#include "play/Player.h"
#include "shop/ShopUserData.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// One for the ring.
int GiveGem(Player& player, const char* kind, const char* rarityName)
{
    const auto gem = Named<ItemSettingsID>(std::string("Items/Gems/") + kind);
    const auto rarity = Named<RaritySettingId>(std::string("Gameplay/Rarities/") + rarityName);
    auto& inventory = player.Service<IInventoryController>();
    const int uid = inventory.ClaimReward({{gem, 1, rarity}}).GetFirstRewardUid();
    dynamic_cast<GemInventoryItem&>(*inventory.GetItem(uid)).SetSlotType(EquipmentSlotType::Ring);
    return uid;
}

/// What the armoury has comes piece by piece, with the player's level.
void GiveExperience(Player& player, int count)
{
    player.Service<IInventoryController>().ClaimReward(
        {{SettingsManager::Get<ItemSettingsCollection>()->ExperienceID, count}});
}

TEST(PlayArmoury, NewPlayersHaveAllThatABattleTakes)
{
    const Player player;
    const auto& inventory = player.Service<IInventoryController>();
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    EXPECT_GE(player.Service<ICardService>().GetEquipped(), 0);
    EXPECT_FALSE(player.Service<ICharacterService>().GetEquippedCharacter().IsEmpty());
    for (const EquipmentSlotType slot : AllEquipmentSlots)
        EXPECT_TRUE(player.Service<CharacterInventoryService>().GetEquipment(slot)) << eng::nameOf(slot);
    EXPECT_GT(inventory.GetItemsCountByID(items.CoinID), 0);
    EXPECT_GT(inventory.GetItemsCountByID(items.EnergyID), 0);
}

TEST(PlayArmoury, ItsTabTellsHowManyJewelsAreNew)
{
    Player player;
    player.HasWon(3);
    GiveGem(player, "Ruby", "Common");
    GiveGem(player, "Ruby", "Rare");
    player.Wait(1.5);
    EXPECT_TRUE(player.Sees("New jewel > 2"));
    // One without a rarity could not be kept: it would hide all others.
    const RewardInfo broken
        = player.Service<IInventoryController>().ClaimReward({{Named<ItemSettingsID>("Items/Gems/Ruby"), 1}});
    EXPECT_EQ(broken.LostRewards.size(), 1u);
    EXPECT_EQ(player.Service<CharacterInventoryService>().GetSpareGems().size(), 2u);
    player.Tap("Armoury");
    player.ComeTo("Character");
    player.Tap("Home");
    player.ComeTo("Hub");
    player.Wait(1.5);
    EXPECT_FALSE(player.Sees("New jewel"));
}

TEST(PlayArmoury, SpendsWhatWasWonOnGear)
{
    Player player;
    auto& inventory = player.Service<IInventoryController>();
    auto& gear = player.Service<CharacterInventoryService>();
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    inventory.ClaimReward({{items.HeadScrollID, 1}, {items.ExperienceID, 60}});
    const int coins = inventory.GetItemsCountByID(items.CoinID);
    const int64_t power = player.Service<IGameAttributeProviderService>().GetPlayerCharacterPower();

    player.Tap("Armoury");
    player.WaitUntil([&] { return player.Scenery() == "Character"; }, "the armoury");
    player.Wait(0.5);
    player.Tap("Upgrade");
    player.ComeTo("Confirm");
    const auto all = gear.GetQuickUpgradeCost();
    EXPECT_TRUE(player.Sees(eng::format("Spend {0} coins on your gear? Your power rises by {1}.\n{2}\n"
                                        "<color=#C2341F>More for your coins: Wall, level 2\n"
                                        "The wall's shots hit much harder</color>",
        all.Coins, all.Power, player.Service<IUpgradeAdvisor>().DescribeQuickUpgrade())));
    player.Tap("No");
    player.ComeTo("Character");
    player.Tap("Head");
    player.WaitUntil([&] { return player.Scenery() == "Gear"; }, "the helmet");
    player.Wait(0.5);
    player.Tap("Upgrade");
    player.Wait(0.5);
    EXPECT_EQ(gear.GetEquipmentLevel(EquipmentSlotType::Head), 1);
    EXPECT_EQ(inventory.GetItemsCountByID(items.CoinID), coins - 102);
    const int64_t better = player.Service<IGameAttributeProviderService>().GetPlayerCharacterPower();
    EXPECT_GT(better, power);
    player.Tap("Upgrade");
    player.ComeTo("Shop"); // which has the scrolls that are missing
    player.Service<ISceneryService>().TryRequestBack();
    player.ComeTo("Gear");
    EXPECT_EQ(gear.GetEquipmentLevel(EquipmentSlotType::Head), 1);

    player.Tap("Back");
    player.WaitUntil([&] { return player.Scenery() == "Character"; }, "the armoury");
    player.Wait(0.5);
    player.Tap("Tabs > Home");
    auto& sceneries = player.Service<ISceneryService>();
    player.WaitUntil([&] { return player.Sees("Level 2!") && !sceneries.IsProcessRunning(); }, "level 2");
    EXPECT_TRUE(player.Sees("Lumberjack"));
    player.Tap("All right");
    player.Wait(2);
    EXPECT_EQ(player.Scenery(), "Hub") << "who joins with the level needs no screen of his own";

    player.CloseGame();
    player.OpenGame();
    player.WaitUntil([&] { return player.Scenery() == "Hub"; }, "the hub");
    EXPECT_EQ(player.Service<CharacterInventoryService>().GetEquipmentLevel(EquipmentSlotType::Head), 1);
    EXPECT_EQ(player.Service<IGameAttributeProviderService>().GetPlayerCharacterPower(), better);
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayArmoury, NamesNothingBeforeGearThatBringsLessForItsCoins)
{
    Player player;
    auto& inventory = player.Service<IInventoryController>();
    auto& cards = player.Service<CardService>();
    auto& walls = player.Service<WallSkinService>();
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    inventory.ClaimReward({{items.HeadScrollID, 3}, {items.BootsScrollID, 3}, {items.CoinID, 50'000}});
    while (cards.LevelUp(cards.GetEquipped())) { }
    while (walls.GetWallLevel() < 15)
        ASSERT_TRUE(walls.UpgradeWall());

    const auto& advisor = player.Service<IUpgradeAdvisor>();
    const auto step = advisor.GetAdvice();
    ASSERT_TRUE(step && step->CanPay);
    EXPECT_EQ(step->Kind, UpgradeKind::Wall) << "more than any one level of gear";
    EXPECT_FALSE(advisor.GetBetterThanQuickUpgrade()) << "all gear costs a seventh of it";
}

TEST(PlayArmoury, AsksAgainWhenThePriceHasRisenMeanwhile)
{
    Player player;
    auto& gear = player.Service<CharacterInventoryService>();
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    player.Service<IInventoryController>().ClaimReward({{items.HeadScrollID, 100}, {items.CoinID, 10'000}});
    player.Context().UserData<ShopUserData>().SetConfirmation(true);
    const auto isAsked = [&] {
        const ItemList price = gear.GetEquipUpgradeCost(EquipmentSlotType::Head); // coins and scrolls
        return player.Sees(eng::format("Upgrade this piece for {0} Coins, {1} × {2}?", price[0].Count,
            price[1].Count, price[1].Sid->GetItemName()));
    };
    player.Tap("Armoury");
    player.ComeTo("Character");
    player.Tap("Head");
    player.ComeTo("Gear");
    player.Tap("Upgrade");
    player.WaitUntil(isAsked, "the question");
    ASSERT_TRUE(gear.TryToUpgrade(EquipmentSlotType::Head)); // the next level costs more
    player.ComeTo("Confirm");
    player.Tap("Yes");
    player.WaitUntil(isAsked, "the next question");
    EXPECT_EQ(gear.GetEquipmentLevel(EquipmentSlotType::Head), 1);
    player.ComeTo("Confirm");
    player.Tap("Yes");
    player.WaitUntil(
        [&] { return gear.GetEquipmentLevel(EquipmentSlotType::Head) == 2; }, "what was agreed on");
}

TEST(PlayArmoury, GearRaisesTheHitsThatAWeaponsPageShows)
{
    Player player;
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    auto& cards = player.Service<CardService>();
    const auto hit = [&] {
        return ShownFigures(player.Context(), *cards.GetCard(cards.GetEquipped()), 0)
            .Get(Named<AttributeSettingId>("AttributeSystem/Attributes/Metal Damage"));
    };
    const auto aSecond
        = [&] { return GetDamageASecond(player.Context(), *cards.GetCard(cards.GetEquipped())); };
    const double hitBefore = hit(), before = aSecond();
    player.Service<IInventoryController>().ClaimReward({{items.HeadScrollID, 100}, {items.CoinID, 10'000}});
    for (int i = 0; i < 5; ++i)
        ASSERT_TRUE(player.Service<CharacterInventoryService>().TryToUpgrade(EquipmentSlotType::Head));
    EXPECT_GT(hit(), hitBefore);
    EXPECT_NEAR(hit() / hitBefore, aSecond() / before, 1e-6);
}

TEST(PlayArmoury, TellsOfAJewelWhatItChangesMost)
{
    Player player;
    GiveExperience(player, 3000);
    const std::string promise
        = player.Service<IUpgradeAdvisor>().DescribeGem(GiveGem(player, "Emerald", "Uncommon"));
    EXPECT_TRUE(promise.starts_with("Archer: ")) << "not the little that its score adds for all: " << promise;
}

TEST(PlayArmoury, PromisesOfAJewelWhatTheSwapBrings)
{
    Player player;
    auto& gear = player.Service<CharacterInventoryService>();
    const auto power
        = [&] { return player.Service<IGameAttributeProviderService>().GetPlayerCharacterPower(); };
    gear.ReplaceGem(GiveGem(player, "Ruby", "Common"), -1);
    const int better = GiveGem(player, "Ruby", "Rare");
    const int64_t before = power();
    const auto tap = [&](const char* button) {
        player.Tap(button);
        player.Wait(0.6);
    };
    tap("Armoury");
    tap("Ring");
    tap("Gem");
    EXPECT_TRUE(player.Sees("+2 power · " + player.Service<IUpgradeAdvisor>().DescribeGem(better)));
    tap("Set in");
    EXPECT_EQ(power(), before + 2);
    tap("Gem"); // that made way
    EXPECT_TRUE(player.Sees("There is one as good in your Sunrise Ring\u00A0already."));
    tap("What it is");
    EXPECT_TRUE(player.Sees("Each jewel makes its piece of gear rarer, and rare ones most."));
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayArmoury, CallsTheJewelsOfAPieceNoneOnlyWhereNoneIsSet)
{
    Player player;
    GiveGem(player, "Ruby", "Common");
    player.Tap("Armoury");
    player.ComeTo("Character");
    player.Tap("Ring");
    player.ComeTo("Gear");
    player.Tap("Gem");
    player.Wait(0.3);
    player.Tap("Set in");
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("No other jewels for this piece. Chests hold some."));
    EXPECT_FALSE(player.Sees("You have no jewels for this piece. Chests hold some."));
    player.Tap("Next");
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("You have no jewels for this piece. Chests hold some."));
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayArmoury, ShowsTheJewelsOfOnePieceUntilThePlayerLeaves)
{
    Player player;
    GiveExperience(player, 3000);
    GiveGem(player, "Ruby", "Common");
    player.Tap("Armoury");
    player.ComeTo("Character");
    player.Tap("Filter");
    player.Wait(0.3);
    player.Tap("Watchman Helmet");
    player.Wait(0.6);
    EXPECT_FALSE(player.Sees("Gem"));
    EXPECT_TRUE(player.Sees("No other jewels for this piece. Chests hold some.")) << "some may be set in";
    player.Tap("Tabs > Cards");
    player.ComeTo("Cards");
    player.Tap("Tabs > Armoury");
    player.ComeTo("Character");
    EXPECT_TRUE(player.Sees("Gem")) << "a new one would lose its mark unseen";
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayArmoury, SetsGemsIntoGearAndMeltsTheRest)
{
    Player player;
    GiveExperience(player, 3000);
    auto& inventory = player.Service<IInventoryController>();
    const auto& gear = player.Service<CharacterInventoryService>();
    const auto power
        = [&] { return player.Service<IGameAttributeProviderService>().GetPlayerCharacterPower(); };
    const auto open = [&](const char* button, const char* scenery) {
        player.Tap(button);
        player.WaitUntil([&] { return player.Scenery() == scenery; }, scenery);
        player.Wait(0.5);
    };
    const int64_t before = power();
    int gem = 0;
    for (int i = 0; i < 6; ++i)
        gem = GiveGem(player, "Ruby", "Common");
    open("Armoury", "Character");
    open("Ring", "Gear");
    player.Tap("Gem");
    player.Wait(0.3);
    const auto& advisor = player.Service<IUpgradeAdvisor>();
    const std::string promise = advisor.DescribeGem(gem);
    EXPECT_TRUE(player.Sees("+1 power · " + promise)) << "which more than its own bonus brings";
    player.Tap("Set in");
    player.Wait(0.5);
    const int worn = gear.GetEquippedGems(EquipmentSlotType::Ring).front();
    ASSERT_TRUE(gear.GetGem(worn));
    EXPECT_EQ(advisor.DescribeGem(worn), promise) << "it does what it has promised";
    EXPECT_EQ(power(), before + 1);
    EXPECT_TRUE(player.Sees("+1"));
    player.Tap("Take out");
    player.Wait(0.5);
    EXPECT_EQ(power(), before);
    player.Tap("Set in");
    player.Wait(0.3);

    open("Back", "Character");
    open("Melt", "Combine");
    open("Melt all", "GemReward");
    EXPECT_EQ(inventory.GetItemsCountByCategory(ItemCategory::Gem), 2)
        << "the one in the ring, and a better one";
    open("All right", "Character");
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayArmoury, AFullPieceOfGearAsksWhichGemShallGo)
{
    Player player;
    auto& gear = player.Service<CharacterInventoryService>();
    for (const char* kind : {"Ruby", "Topaz", "Garnet", "Emerald", "Fire Opal"})
        gear.ReplaceGem(GiveGem(player, kind, "Common"), -1);
    const int moonstone = GiveGem(player, "Moonstone", "Common");
    const std::vector<int> before = gear.GetEquippedGems(EquipmentSlotType::Ring);
    for (const char* button : {"Armoury", "Ring", "Gem", "Set in"}) {
        player.Tap(button);
        player.Wait(0.6);
    }
    EXPECT_EQ(gear.GetEquippedGems(EquipmentSlotType::Ring), before);
    EXPECT_TRUE(player.Sees("Keep all"));
    player.Tap("Socket"); // the first one
    player.Wait(0.6);
    EXPECT_EQ(gear.GetEquippedGems(EquipmentSlotType::Ring).front(), moonstone);
    EXPECT_FALSE(player.Sees("Keep all"));

    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Currencies/Gems"), 80}});
    for (const char* button : {"Gem", "Set in"}) { // the one that made way
        player.Tap(button);
        player.Wait(0.6);
    }
    EXPECT_TRUE(player.Sees("Keep all"));
    player.Tap("Buy socket");
    player.ComeTo("BuyProduct");
    player.Tap("Pay");
    player.ComeTo("Gear");
    player.Wait(0.6);
    EXPECT_FALSE(player.Sees("Keep all")) << "there is room now";
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayArmoury, EquipsNoRarerJewelThatWouldMakeTheSideWeaker)
{
    Player player;
    auto& gear = player.Service<CharacterInventoryService>();
    const auto& advisor = player.Service<IUpgradeAdvisor>();
    for (const char* kind : {"Ruby", "Topaz", "Garnet"})
        gear.ReplaceGem(GiveGem(player, kind, "Common"), -1);
    for (const char* kind : {"Emerald", "Fire Opal"})
        gear.ReplaceGem(GiveGem(player, kind, "Uncommon"), -1);
    const std::vector<int> before = gear.GetEquippedGems(EquipmentSlotType::Ring);
    auto& best = player.Service<BestGems>();
    const int moonstone = GiveGem(player, "Moonstone", "Uncommon"); // for the priest alone
    EXPECT_TRUE(best.Plan().empty()) << "the ballista would lose more than its power brings";
    EXPECT_FALSE(best.FindSocket(*gear.GetGem(moonstone))) << "nor does its page propose it";
    best.Equip();
    EXPECT_EQ(gear.GetEquippedGems(EquipmentSlotType::Ring), before);

    const double damage = advisor.GetWeaponDamage();
    const int strong = GiveGem(player, "Moonstone", "Epic");
    EXPECT_FALSE(best.Plan().empty()) << "that of this one is more";
    best.Equip();
    EXPECT_EQ(std::ranges::count(gear.GetEquippedGems(EquipmentSlotType::Ring), strong), 1);
    EXPECT_GE(advisor.GetWeaponDamage(), damage);
}

TEST(PlayArmoury, RefinesARareGemIntoAnotherKind)
{
    Player player;
    auto& inventory = player.Service<IInventoryController>();
    const ItemSettingsID kind = inventory.GetItem(GiveGem(player, "Ruby", "Legendary"))->GetSettingsID();
    for (const char* button : {"Armoury", "Gem", "Refine", "Refine it", "Yes"}) {
        player.Tap(button);
        player.Wait(0.8);
    }
    const std::vector<ItemPointer> gems = inventory.GetItems(ItemCategory::Gem);
    ASSERT_EQ(gems.size(), 1u);
    EXPECT_NE(gems.front()->GetSettingsID(), kind);
    player.Tap("Refine it");
    player.ComeTo("Shop"); // the 50 gems of a new player were enough for one
    player.Service<ISceneryService>().TryRequestBack();
    player.ComeTo("Refine");
    player.Tap("Keep it");
    player.Wait(0.8);
    player.Tap("Set in");
    player.Wait(0.6);
    EXPECT_EQ(player.Service<CharacterInventoryService>().GetEquippedGems(EquipmentSlotType::Ring).front(),
        gems.front()->ItemUID());
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayArmoury, EachSetKeepsItsGems)
{
    Player player;
    auto& gear = player.Service<CharacterInventoryService>();
    auto& inventory = player.Service<IInventoryController>();
    const auto gems = Named<ItemSettingsID>("Items/Currencies/Gems");
    inventory.ClaimReward({{gems, 1000}, {Named<ItemSettingsID>("Items/Tokens/Twin Cannon Token"), 1}});
    const auto tap = [&](const char* button) {
        player.Tap(button);
        player.Wait(0.6);
    };
    const auto power
        = [&] { return player.Service<IGameAttributeProviderService>().GetPlayerCharacterPower(); };
    const int64_t before = power();
    player.ComeTo("CardUnlocked");
    tap("Go on");
    player.ComeTo("Hub");
    auto& cards = player.Service<CardService>();
    cards.Equip(cards.GetCard(Named<UnitSettingId>("Items/Units/Twin Cannon"))->ItemUID());
    GiveExperience(player, 3000);
    GiveGem(player, "Ruby", "Common");
    tap("Armoury");
    tap("Equip best");
    EXPECT_EQ(power(), before + 1);
    const auto tellChange = player.Service<IUpgradeAdvisor>().Remember();
    tap("Set B");
    EXPECT_EQ(power(), before);
    const std::string change = tellChange();
    EXPECT_TRUE(change.starts_with("Twin Cannon → Ballista: ")) << change;
    EXPECT_TRUE(player.Sees(change));
    tap("Set F");
    EXPECT_EQ(player.Scenery(), "GearSets");
    EXPECT_EQ(gear.GetEquipmentSet(), EquipmentSetType::SetB);
    tap("150");
    EXPECT_EQ(gear.GetEquipmentSet(), EquipmentSetType::SetF);
    EXPECT_EQ(inventory.GetItemsCountByID(gems), 900);
    tap("Set A");
    EXPECT_EQ(power(), before + 1);
    EXPECT_FALSE(player.Sees("+1")) << "another set is no progress";
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayArmoury, LetsSomebodyElseLead)
{
    Player player;
    const auto gems = Named<ItemSettingsID>("Items/Currencies/Gems");
    player.Service<IInventoryController>().ClaimReward({{gems, 150}});
    const auto tap = [&](std::initializer_list<const char*> buttons) {
        for (const char* button : buttons) {
            player.Tap(button);
            player.Wait(0.6);
        }
    };
    const auto& advisor = player.Service<IUpgradeAdvisor>();
    const auto damage = [&] { return eng::format("{0:0.#}", advisor.GetWeaponDamage()); };
    tap({"Armoury", "Characters", "Next"});
    const std::string before = damage();
    const std::string change = advisor.DescribeBonus(player.Service<CharacterService>().GetChange(
        Named<CharacterSettingId>("Items/CharacterCollection/Knight")));
    EXPECT_TRUE(player.Sees(change));
    const auto& characters = player.Service<ICharacterService>();
    tap({"Buy", "Pay"});
    player.Wait(1);
    EXPECT_NE(characters.GetEquippedCharacter()->GetName(), "Knight") << "perhaps he is for another set";
    tap({"Choose"});
    EXPECT_EQ(
        change.substr(0, change.find('\n')), "Ballista: " + before + " → " + damage() + " damage a second")
        << "as promised";
    EXPECT_EQ(characters.GetEquippedCharacter()->GetName(), "Knight");
    EXPECT_EQ(player.Service<IInventoryController>().GetItemsCountByID(
                  Named<ItemSettingsID>("Items/Player Icons/Sir Dent")),
        1)
        << "he brings his portrait";
    player.Tap("Next");
    player.Wait(0.6);
    player.Tap("Buy"); // too dear
    player.Wait(0.6);
    EXPECT_EQ(characters.GetEquippedCharacter()->GetName(), "Knight");
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayArmoury, GamblesAtTheJeweller)
{
    Player player;
    auto& inventory = player.Service<IInventoryController>();
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    const auto tap = [&](const char* button) {
        player.Tap(button);
        player.Wait(0.6);
    };
    GiveExperience(player, 200);
    tap("Armoury");
    tap("Jeweller");
    EXPECT_EQ(player.Scenery(), "Character") << "he isn't there yet";
    inventory.ClaimReward({{items.ExperienceID, 5000}});
    for (int i = 0; i < 5; ++i)
        GiveGem(player, "Ruby", "Common");
    player.Wait(1.5); // until his crystal is there
    tap("Jeweller");
    tap("Take");
    EXPECT_EQ(inventory.GetItemsCountByCategory(ItemCategory::Gem), 6);
    tap("All right");
    EXPECT_TRUE(player.Sees("Left: 3/3"));
    for (int i = 0; i < 5; ++i) {
        tap("Gem");
        tap("Add");
    }
    EXPECT_TRUE(player.Sees("Luck: 100%"));
    tap("Try it");
    player.WaitUntil([&] { return player.Scenery() == "GemReward"; }, "the better one");
    EXPECT_EQ(inventory.GetItemsCountByCategory(ItemCategory::Gem), 2);
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayArmoury, TheJewellerLeavesJewelsThatWereSetInMeanwhile)
{
    Player player;
    GiveExperience(player, 5200);
    const int chosen = GiveGem(player, "Ruby", "Common");
    GiveGem(player, "Ruby", "Common");
    for (const char* button : {"Armoury", "Jeweller", "Gem", "Add", "Gem", "Add"}) {
        player.Tap(button);
        player.Wait(0.6);
    }
    EXPECT_TRUE(player.Sees("Luck: 30%"));
    auto& sceneries = player.Service<ISceneryService>();
    sceneries.Show(Named<ScenerySettingId>("Sceneries/Shop")); // its tabs lead to the armoury
    player.ComeTo("Shop");
    player.Service<CharacterInventoryService>().TryToEquipGem(chosen);
    sceneries.TryRequestBack();
    player.ComeTo("Jeweler");
    EXPECT_TRUE(player.Sees("Luck: 0%"));
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayArmoury, SellsEachSocketOnce)
{
    Player player;
    const auto& inventory = player.Service<IInventoryController>();
    const ItemSettingsID gems = Named<ItemSettingsID>("Items/Currencies/Gems");
    player.Service<IInventoryController>().ClaimReward({{gems, 200}});
    const int before = inventory.GetItemsCountByID(gems);
    const auto openRing = [&] {
        player.Tap("Ring");
        player.ComeTo("Gear");
    };
    player.Tap("Armoury");
    player.ComeTo("Character");
    openRing();
    player.Tap("Buy socket");
    player.ComeTo("BuyProduct");
    EXPECT_EQ(inventory.GetItemsCountByID(gems), before) << "gems are never taken without a question";
    player.Tap("Pay");
    player.ComeTo("Gear");
    EXPECT_EQ(inventory.GetItemsCountByID(gems), before - 80);
    player.Tap("Back");
    player.ComeTo("Character");
    openRing();
    EXPECT_FALSE(player.Sees("Buy socket"));
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
