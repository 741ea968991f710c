/*
 * Checks what a player takes into a run: weapon, gear, gems and character, how cards rise, and the
 * power that comes of it. The fixture fills the settings, and tests act through services that
 * share one inventory and one CharacterEquipData. What is saved there can differ from what a
 * service reports: an unknown uid stays saved while the service answers with a default. Equipment
 * sets hold their own choices, so a test that changes the set sees other items until it changes
 * back.
 */
#include "Reports.h"
#include "TestGame.h"

#include "abilities/attributes/AttackAttributeSetting.h"
#include "abilities/attributes/BonusAttributeSetting.h"
#include "abilities/attributes/SetupAttributeSettings.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "cards/CardData.h"
#include "cards/CardMessages.h"
#include "cards/CardService.h"
#include "cards/CharacterEquipData.h"
#include "cards/CharacterInventoryService.h"
#include "cards/CharacterService.h"
#include "cards/IGameAttributeProviderService.h"
#include "cards/RingGem.h"
#include "cards/estimates/BestGems.h"
#include "inventory/GameRaritySetting.h"
#include "inventory/InventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "inventory/items/TokenSettings.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {
namespace {

/// A player with two weapons, a hero, a helmet and two characters, and an attribute that makes up the power.
struct LoadoutTest : testing::Test {
    // Has to come before the members below, which are made with it and refer to settings that it
    // holds.
    TestGame game;
    Reports reports;
    UnitsSettingCollection& units = game.Settings<UnitsSettingCollection>();
    CharacterSettingCollection& characters = game.Settings<CharacterSettingCollection>();
    BaseUnitSetting& bow = game.Add<BaseUnitSetting>("bow", units);
    BaseUnitSetting& ballista = game.Add<BaseUnitSetting>("ballista", units);
    BaseUnitSetting& archer = game.Add<BaseUnitSetting>("archer", units);
    CharacterSetting& commander = game.Add<CharacterSetting>("commander", characters);
    CharacterSetting& queen = game.Add<CharacterSetting>("queen", characters);
    EquipmentSetting& helmet = game.Add<EquipmentSetting>("helmet");
    const ItemSettingsID coins{game.Add<CurrencySettings>("coins")},
        scrolls{game.Add<CurrencySettings>("scrolls")};
    SetupAttributeSettings& power = game.Add<SetupAttributeSettings>("power");
    // The group whose attributes belong to the player. Helmet, gem and character have to carry the
    // same id as PlayerGroupId to add to the power, so they take it from here.
    const AttributeGroupId player{eng::Guid::random()};

    void SetUp() override
    {
        bow.m_CardType = ballista.m_CardType = UnitCardType::Weapon;
        archer.m_CardType = UnitCardType::Hero;
        // These units may be unlocked, but none is yet: tests do that with Unlock or with tokens.
        bow.m_CanBeUnlocked = ballista.m_CanBeUnlocked = archer.m_CanBeUnlocked = true;
        units.m_DefaultWeaponId = ballista;
        commander.m_DefaultEquiped = true;
        characters.m_DefaultCharacterSettingsID = commander;
        helmet.m_CoinSettingID = coins;
        helmet.m_ScrollSettingID = scrolls;
        auto& common = game.Settings<GameplayCommonSetting>();
        common.PlayerGroupId = player;
        common.PlayerAttackAttributeId = power;
        // Both lines are needed for the sums in the power test: the attribute counts as power, and
        // its value is multiplied by the level, so 3 becomes 6 at level 2.
        power.m_CalculatePower = true;
        power.m_MathEquation = MathEquationType::MultiplyByLevel;
    }

    IInventoryController& Inventory() { return game.Service<InventoryController>(); }
    CardService& Cards() { return game.Service<CardService>(); }
    CharacterInventoryService& Gear() { return game.Service<CharacterInventoryService>(); }
    CharacterService& Characters() { return game.Service<CharacterService>(); }
    int64_t Power() { return game.Service<IGameAttributeProviderService>().GetPlayerCharacterPower(); }
    CharacterEquipData& Equipped() { return game.UserData<CharacterEquipData>(); }
    // Returns the uid of the first item only. In a mixed list, the item whose uid the test needs
    // has to stand first.
    int Give(const ItemList& items) { return Inventory().ClaimReward(items).GetFirstRewardUid(); }
    int Count(const ItemSettingsID& id) { return Inventory().GetItemsCountByID(id); }
    // The token goes straight to the service and not through the inventory, so it needs no entry
    // in the settings. Each token used also adds a piece to the card, which counts have to allow
    // for.
    void Unlock(const BaseUnitSetting& unit)
    {
        UnitCardUnlockTokenSetting token;
        token.m_UnitSettingIdToUnlock = unit;
        Cards().UseUnlockToken(token, 1);
    }
    ItemAttributes PowerOf(double value) const
    {
        ItemAttribute attribute;
        attribute.Sid = power;
        attribute.V = value;
        return {attribute};
    }
};

TEST_F(LoadoutTest, TheWeaponOfTheNextRunIsAlwaysOneThatThePlayerHas)
{
    const auto uid
        = [this](const BaseUnitSetting& unit) { return Cards().GetCard(UnitSettingId(unit))->ItemUID(); };
    EXPECT_EQ(Cards().GetEquipped(), uid(ballista)) << "the default one, though it's locked";

    Unlock(ballista);
    Unlock(bow);
    Cards().Equip(uid(bow));
    EXPECT_EQ(Cards().GetEquipped(), uid(bow));
    // Choices are kept per set. SetB has none yet, so the default weapon shows up although the bow
    // was equipped a moment ago.
    Gear().ChangeEquipmentSet(EquipmentSetType::SetB);
    EXPECT_EQ(Cards().GetEquipped(), uid(ballista)) << "sets without one begin with the default one";

    // No card has this uid. The service answers with the default weapon but leaves the saved
    // number alone, so reading it must not write the fallback back.
    Cards().Equip(12345);
    EXPECT_EQ(Cards().GetEquipped(), uid(ballista));
    EXPECT_EQ(Equipped().GetEquippedWeapon(), 12345) << "a newer version of the game may have it";
    Gear().ChangeEquipmentSet(EquipmentSetType::SetA);
    EXPECT_EQ(Cards().GetEquipped(), uid(bow)) << "other sets keep theirs";
}

TEST_F(LoadoutTest, PraisesTheWeaponThatDoesMoreToACrowd)
{
    auto& common = game.Settings<GameplayCommonSetting>();
    // Makes a setting and returns its id. The lines below store that id in the common settings and
    // in a local at once, so that the attacks use the same attributes the comparison looks for.
    const auto figure
        = [&](const char* name) { return AttributeSettingId(game.Add<SetupAttributeSettings>(name)); };
    const AttributeSettingId pause = common.CooldownAttributeId = figure("pause");
    const AttributeSettingId pierce = common.ActionAttributes.PenetrationAttributeId = figure("pierce");
    const AttributeSettingId pulses = common.ActionAttributes.HitCountAttributeId = figure("pulses");
    const AttributeSettingId size = common.ActionAttributes.ProjectileSizeAttributeId = figure("size");
    const AttributeSettingId damage{game.Add<AttackAttributeSetting>("damage")};
    auto& attacks = game.Settings<AttackActionSettingCollection>();
    auto& bolt = game.Add<ProjectileAttackActionSetting>("bolt", attacks);
    auto& blast = game.Add<ProjectileAttackActionSetting>("blast", attacks);
    // The bar to beat: the ballista does 10 damage with a pause of 1. The blast does 10 as well,
    // but with a size, so it reaches more than one enemy.
    bolt.m_Attributes = {{damage, 10}};
    blast.m_Attributes = {{damage, 10}, {size, 3}};
    ballista.AttackActionId = bolt;
    ballista.AttributeData.Attributes = {{pause, 1}};
    Unlock(ballista);
    Unlock(bow);
    // Comparison starts from the equipped weapon, so the ballista has to be in hand for the bow to
    // be the one that's praised.
    Cards().Equip(Cards().GetCard(UnitSettingId(ballista))->ItemUID());

    struct Case {
        const char* Why;
        ItemAttributes Shot;
        double Pause;
        bool HasBlast, HasTwoBarrels, IsBetter;
    };
    // 12 against 10 is too little and 13 is enough, so the threshold lies between 1.2 and 1.3
    // times. Others pass it by their sums: 7 in half the time is 14, four pulses of 5 are 20, two
    // barrels of 7 are 14. The shot of 1 with its blast of 10 makes just 11 against a single
    // enemy, so the neighbours have to count.
    const Case cases[] = {
        {"a little more is not worth a change", {{damage, 12}}, 1, false, false, false},
        {"clearly more is", {{damage, 13}}, 1, false, false, true},
        {"less damage, but faster", {{damage, 7}}, 0.5, false, false, true},
        {"each pulse hits again", {{damage, 5}, {pulses, 4}}, 1, false, false, true},
        {"it flies through others", {{damage, 8}, {pierce, 2}}, 1, false, false, true},
        {"a blast also hits the neighbours", {{damage, 1}}, 1, true, false, true},
        {"both barrels count", {{damage, 7}}, 1, false, true, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        auto& shot = game.Add<ProjectileAttackActionSetting>(c.Why, attacks);
        shot.m_Attributes = c.Shot;
        if (c.HasBlast)
            shot.EndSubAttack.AttackId = blast;
        // The same bow serves all cases. Its attack, second barrel and pause are therefore all set
        // in each pass, the barrel to an empty id if there is none, or a case would inherit from
        // the one before.
        bow.AttackActionId = shot;
        bow.SecondaryAttackId = c.HasTwoBarrels ? AttackActionSettingId(shot) : AttackActionSettingId();
        bow.AttributeData.Attributes = {{pause, c.Pause}};
        // An empty id means that no weapon is worth a change.
        EXPECT_EQ(Cards().GetBetterWeapon(), c.IsBetter ? UnitSettingId(bow) : UnitSettingId());
    }
}

TEST_F(LoadoutTest, CardsRiseForTheFullPriceOrNotAtAll)
{
    // The first price is 2 pieces and 50 coins, the second 4 pieces and 60 + 5 = 65 coins. The
    // second names the same currency twice on purpose: 64 would cover either part alone, but not
    // both.
    UpgradePriceData first, second;
    first.PuzzleRequired = 2;
    first.TotalCost = {{coins, 50}};
    second.PuzzleRequired = 4;
    second.TotalCost = {{coins, 60}, {coins, 5}};
    archer.m_UpgradePriceData = {first, second};
    struct Case {
        const char* Why;
        int Pieces, Coins, LevelAfter, PiecesAfter, CoinsAfter;
    };
    // The cases build on each other, since the card keeps its level: it goes 1, 1, 2, 2, 3, 4.
    // Changing their order changes the price that applies. In the last one the table is used up,
    // so the second price is asked again and one of five pieces remains.
    const Case cases[] = {
        {"a coin short", 2, 49, 1, 2, 49},
        {"a piece short", 1, 50, 1, 1, 50},
        {"the price exactly", 2, 50, 2, 0, 0},
        {"one currency twice is one sum", 4, 64, 2, 4, 64},
        {"the second price", 4, 65, 3, 0, 0},
        {"beyond the table the last price goes on", 5, 65, 4, 1, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        // Takes away what the last case left, so that the pieces and coins given next are the
        // whole stock. The card and its level survive a count of 0.
        Inventory().Consume({{ItemSettingsID(archer), Count(ItemSettingsID(archer))}, {coins, Count(coins)}});
        const int uid = Give({{ItemSettingsID(archer), c.Pieces}, {coins, c.Coins}});
        const int before = Cards().GetCard(uid)->GetLevel();
        // LevelUp has to report the same as the level shows. After a refusal, the counts below
        // also prove that neither pieces nor coins were taken in part.
        EXPECT_EQ(Cards().LevelUp(uid), c.LevelAfter > before);
        EXPECT_EQ(Cards().GetCard(uid)->GetLevel(), c.LevelAfter);
        EXPECT_EQ(Count(ItemSettingsID(archer)), c.PiecesAfter);
        EXPECT_EQ(Count(coins), c.CoinsAfter);
    }
}

TEST_F(LoadoutTest, NothingCallsToTheCardsWhenAllAreAtTheirHighestLevel)
{
    UpgradePriceData price;
    price.TotalCost = {{coins, 50}};
    // Two entries make level 2 the highest one for CanLevelUpAnyCard. LevelUp itself goes on
    // beyond the table, as the test above shows, so the two must not be taken for the same
    // question.
    ballista.m_UpgradePriceData = {price, price};
    const int uid = Give({{ItemSettingsID(ballista)}, {coins, 500}});
    Unlock(ballista);
    EXPECT_TRUE(Cards().CanLevelUpAnyCard());
    // 450 coins are left after this, so it isn't money that silences the hint.
    EXPECT_TRUE(Cards().LevelUp(uid));
    EXPECT_FALSE(Cards().CanLevelUpAnyCard());
}

TEST_F(LoadoutTest, TokensUnlockTheirUnitAndAreGone)
{
    // Unlike the token in Unlock, this one is claimed through the inventory by its id, so it has
    // to be among the settings.
    auto& token = game.Add<UnitCardUnlockTokenSetting>("archer token");
    token.m_UnitSettingIdToUnlock = archer;
    EXPECT_FALSE(Cards().IsUnlocked(UnitSettingId(archer)));
    // The same token twice in one reward. The five are used up as they arrive: they open the
    // archer, leave 2 + 3 = 5 pieces and never stay in the inventory as items.
    Give({{ItemSettingsID(token), 2}, {ItemSettingsID(token), 3}});
    EXPECT_TRUE(Cards().IsUnlocked(UnitSettingId(archer)));
    EXPECT_EQ(Count(ItemSettingsID(archer)), 5);
    EXPECT_FALSE(Inventory().HasItem(ItemSettingsID(token)));
}

TEST_F(LoadoutTest, CardsThatNobodyCanHaveYetStayEmpty)
{
    archer.m_CanBeUnlocked = false;
    // The pieces are dropped and a report names the unit, so that a wrong reward is noticed.
    Give({{ItemSettingsID(archer), 3}});
    EXPECT_EQ(Count(ItemSettingsID(archer)), 0);
    EXPECT_TRUE(reports.tell("archer"));
    Unlock(archer);
    EXPECT_FALSE(Cards().IsUnlocked(UnitSettingId(archer)));
    const int uid = Cards().GetCard(UnitSettingId(archer))->ItemUID();
    // Exactly one, so a card that is listed twice fails as well.
    const auto stands = [&](CardService::Unlocked which) {
        return std::ranges::count(Cards().GetCompleteCardList(archer.m_CardType, which), uid) == 1;
    };
    EXPECT_FALSE(stands(CardService::Unlocked::Any));
    EXPECT_TRUE(stands(CardService::Unlocked::NotYet)) << "the library announces it";
}

/// Live settings had opened it, and will do so again.
TEST_F(LoadoutTest, CardsThatAreClosedForNowKeepWhatTheyHave)
{
    // Unlocking gives one piece and the reward six, which makes the 7 at the end.
    Unlock(archer);
    Give({{ItemSettingsID(archer), 6}});
    archer.m_CanBeUnlocked = false;
    EXPECT_FALSE(Cards().IsUnlocked(UnitSettingId(archer)));
    // These three come while the card is closed and are lost; what was there before is neither
    // taken nor hidden for good.
    Give({{ItemSettingsID(archer), 3}});
    archer.m_CanBeUnlocked = true;
    EXPECT_TRUE(Cards().IsUnlocked(UnitSettingId(archer)));
    EXPECT_EQ(Count(ItemSettingsID(archer)), 7);
}

TEST_F(LoadoutTest, PowerIsWhatGearGemsAndCharacterGive)
{
    std::vector<int64_t> told;
    struct Listener {
        std::vector<int64_t>& Told;
        void Hear(int64_t value) { Told.push_back(value); }
    } listener{told};
    // The listener is a local that is known by its address, so it's unsubscribed at the end of the
    // test, before it goes out of scope.
    Messages::Subscribe(CardMessages::CHARACTER_POWER, {&listener, &Listener::Hear});
    helmet.AttributeGroupId = player;
    helmet.ItemAttributeData = PowerOf(3);
    commander.m_AttributeProviderSetting.AttributeGroupId = player;
    commander.m_AttributeProviderSetting.Attributes = PowerOf(10);
    auto& rare = game.Add<GameRaritySetting>("rare");
    auto& ruby = game.Add<GemSetting>("ruby");
    ruby.m_RI.resize(1);
    ruby.m_RI[0].RId = rare;
    ruby.m_RI[0].m_GroupType = AttributeGroupType::MainGroup;
    ruby.m_RI[0].AttributeGroupId = player;
    ruby.m_RI[0].ItemAttributeData = PowerOf(0.5);

    // The commander alone: 10 at level 1. Each level of the helmet adds 3, so one upgrade makes 13
    // and the next 16.
    EXPECT_EQ(Power(), 10);
    Give({{ItemSettingsID(helmet)}, {coins, 1000}, {scrolls, 3}});
    EXPECT_TRUE(Gear().TryToUpgrade(EquipmentSlotType::Head));
    EXPECT_EQ(Power(), 13);
    // The second upgrade costs 106 coins after 102 for the first, which leaves 792 of 1000. The
    // preview has to match what QuickUpgrade then takes and gives.
    EXPECT_EQ(Gear().GetQuickUpgradeCost().Coins, 106);
    EXPECT_EQ(Gear().GetQuickUpgradeCost().Power, 3);
    Gear().QuickUpgrade();
    EXPECT_EQ(Power(), 16);
    EXPECT_EQ(Count(coins), 1000 - 102 - 106);
    EXPECT_EQ(Count(scrolls), 0);

    EXPECT_EQ(Gear().TryToEquipGem(Give({{ItemSettingsID(ruby), 1, rare}})),
        CharacterInventoryService::EquipResult::Equipped);
    // Half of a point is rounded to the nearest even number: 16.5 becomes 16, while 17.5 would
    // become 18.
    EXPECT_EQ(Power(), 16) << "16.5 goes to the even number";
    Gear().ChangeEquipmentSet(EquipmentSetType::SetC);
    // Neither the gem nor the change of set alters the rounded figure, so no further message is
    // sent: listeners hear of changes, not of each calculation.
    EXPECT_EQ(told, (std::vector<int64_t>{10, 13, 16}));

    // An attribute without a setting stands for broken data. The character's 10 are lost, but the
    // helmet still gives 3 x 2 = 6. The setting is changed directly, so the rebuild has to be
    // asked for.
    commander.m_AttributeProviderSetting.Attributes = {ItemAttribute()};
    game.Service<IGameAttributeProviderService>().RebuildAttributeProviders();
    EXPECT_EQ(Power(), 6) << "a broken source doesn't take the others with it";
    Messages::Unsubscribe(CardMessages::CHARACTER_POWER, {&listener, &Listener::Hear});
}

TEST_F(LoadoutTest, WhoIsTakenAwayIsReplacedInEverySet)
{
    EXPECT_EQ(Characters().GetEquippedCharacter(), CharacterSettingId(commander));
    EXPECT_FALSE(Characters().IsOwned(queen));
    // The queen is equipped in the first set; the set changed to next starts with the default
    // character.
    const int uid = Give({{ItemSettingsID(queen)}});
    Characters().EquipCharacter(queen);
    Gear().ChangeEquipmentSet(EquipmentSetType::SetD);
    EXPECT_EQ(Characters().GetEquippedCharacter(), CharacterSettingId(commander));
    // Saves an unknown uid in SetD and then takes the queen away, who was chosen in SetA. Both
    // sets must fall back to the commander, but the unknown number stays saved.
    Equipped().SetEquippedCharacter(12345);
    Inventory().Consume(uid, 1);
    EXPECT_EQ(Characters().GetEquippedCharacter(), CharacterSettingId(commander));
    EXPECT_EQ(Equipped().GetEquippedCharacter(), 12345) << "a newer version of the game may have them";
    Gear().ChangeEquipmentSet(EquipmentSetType::SetA);
    EXPECT_EQ(Characters().GetEquippedCharacter(), CharacterSettingId(commander));

    // With two characters, the order goes round in both directions. Owning them plays no part: the
    // queen is found although she was consumed above.
    EXPECT_EQ(Characters().GetNextCharacter(queen), CharacterSettingId(commander));
    EXPECT_EQ(Characters().GetPreviousCharacter(commander), CharacterSettingId(queen));
    // Starting from a locked character still has to lead to the next one.
    queen.m_Locked = true;
    EXPECT_EQ(Characters().GetNextCharacter(queen), CharacterSettingId(commander));
}

TEST_F(LoadoutTest, GemsOfOneKindGiveWayToBetterOnes)
{
    using enum CharacterInventoryService::EquipResult;
    auto& rare = game.Add<GameRaritySetting>("rare");
    auto& epic = game.Add<GameRaritySetting>("epic");
    rare.NextRarityId = epic;
    const auto make = [&](const char* name) { return MakeRingGem(game.Add<GemSetting>(name), {rare, epic}); };
    const ItemSettingsID ruby = make("ruby"), topaz = make("topaz");
    const int rareRuby = Give({{ruby, 1, rare}}), otherRuby = Give({{ruby, 1, rare}}),
              epicRuby = Give({{ruby, 1, epic}});
    // One kind takes one socket. An equal ruby takes the place of the first, the epic one replaces
    // a worse one, and the rare one can't come back. So a single socket is filled in the end and
    // the other four hold -1.
    EXPECT_EQ(Gear().TryToEquipGem(rareRuby), Equipped);
    EXPECT_EQ(Gear().TryToEquipGem(otherRuby), Replaced);
    EXPECT_EQ(Gear().TryToEquipGem(epicRuby), ReplacedWorse);
    EXPECT_EQ(Gear().TryToEquipGem(rareRuby), NotBetter);
    EXPECT_TRUE(Gear().IsBetterGemEquipped(rareRuby));
    EXPECT_EQ(Gear().GetEquippedGems(EquipmentSlotType::Ring), (std::vector{epicRuby, -1, -1, -1, -1}));

    // Four further kinds fill the ring's five sockets, so the topaz finds no room until the key
    // opens a sixth.
    for (const char* name : {"1", "2", "3", "4"})
        EXPECT_EQ(Gear().TryToEquipGem(Give({{make(name), 1, rare}})), Equipped);
    const int last = Give({{topaz, 1, rare}});
    EXPECT_EQ(Gear().TryToEquipGem(last), Full);
    const ItemSettingsID key(game.Add<CurrencySettings>("sixth socket"));
    auto& slots = game.Settings<EquipmentSettingCollection>().Slots;
    slots.resize(1);
    slots[0].SlotType = EquipmentSlotType::Ring;
    slots[0].SlotUnlockItemID = key;
    Give({{key}});
    EXPECT_EQ(Gear().TryToEquipGem(last), Equipped);
    EXPECT_EQ(Gear().GetEquippedGems(EquipmentSlotType::Ring).back(), last);
}

TEST_F(LoadoutTest, GemsOfAnUnknownKindKeepTheirSocketsUntilOthersNeedThem)
{
    auto& rare = game.Add<GameRaritySetting>("rare");
    const auto give = [&](const char* name) {
        return Give({{MakeRingGem(game.Add<GemSetting>(name), {rare}), 1, rare}});
    };
    const int opal = give("opal");
    Gear().TryToEquipGem(opal);
    const ItemPointer item = game.UserData<GemInventory>().GetSavedItems().front();
    // A copy, not a reference: startWith overwrites the id inside the item, and the original is
    // needed again to bring the kind back.
    const ItemSettingsID kind = item->GetSettingsID();
    // Acts out a new start of the game in which the saved gem has the given kind. A random id is
    // one the settings don't know. The inventory has to be read in before Gear looks for its gems.
    const auto startWith = [&](const ItemSettingsID& known) {
        const_cast<ItemSettingsID&>(item->GetSettingsID()) = known;
        game.Service<InventoryController>().InitInventoryData(game.Context.UserData());
        Gear().OnStart(game.Context);
        return Gear().GetEquippedGems(EquipmentSlotType::Ring);
    };
    const std::vector empty(5, -1);
    EXPECT_EQ(startWith(ItemSettingsID(eng::Guid::random())), empty);
    EXPECT_EQ(startWith(kind).front(), opal) << "it is where it was";
    // While the kind is unknown, the opal's socket looks empty, and five new gems may take it.
    // Known again, the opal must not push one of them out and becomes a spare.
    startWith(ItemSettingsID(eng::Guid::random()));
    for (const char* name : {"1", "2", "3", "4", "5"})
        Gear().TryToEquipGem(give(name));
    EXPECT_EQ(std::ranges::count(startWith(kind), -1), 0);
    ASSERT_EQ(Gear().GetSpareGems().size(), 1u);
    EXPECT_EQ(Gear().GetSpareGems().front()->ItemUID(), opal) << "its socket was needed";
}

TEST_F(LoadoutTest, TheBestGemsFillAllSockets)
{
    auto& rare = game.Add<GameRaritySetting>("rare");
    auto& epic = game.Add<GameRaritySetting>("epic");
    rare.NextRarityId = epic;
    rare.SortOrder = 3;
    epic.SortOrder = 4;
    ItemList gems;
    for (const char* name : {"1", "2", "3", "4", "5", "6", "7"})
        gems.emplace_back(MakeRingGem(game.Add<GemSetting>(name), {rare, epic}), 1, rare);
    // Empty sockets are -1 and are skipped before GetGem is asked for a rarity.
    const auto count = [&](const RaritySettingId& rarity) {
        return std::ranges::count_if(Gear().GetEquippedGems(EquipmentSlotType::Ring),
            [&](int uid) { return uid >= 0 && Gear().GetGem(uid)->GetRarity() == rarity; });
    };
    auto& best = game.Service<BestGems>();
    Give(gems);
    EXPECT_FALSE(best.Plan().empty());
    best.Equip();
    EXPECT_EQ(count(rare), 5);
    EXPECT_TRUE(best.Plan().empty()) << "two are left, but no better ones";
    // The first and the last of seven kinds, in rare gems five of which are in sockets. Whether an
    // epic gem's own kind is in the ring or among the two spare ones, it has to get a place.
    for (const size_t kind : {size_t(0), size_t(6)})
        Give({{gems[kind].Sid, 1, epic}});
    EXPECT_FALSE(best.Plan().empty());
    best.Equip();
    EXPECT_EQ(count(epic), 2);
    EXPECT_TRUE(best.Plan().empty());
}

TEST_F(LoadoutTest, SetsCloseWithTheirKey)
{
    const ItemSettingsID key(game.Add<CurrencySettings>("key"));
    game.Settings<EquipmentSettingCollection>().UnlockItemSlotF = key;
    // SetD has no key set here and is open; SetF is closed until the key is owned.
    EXPECT_TRUE(Gear().IsSetPurchased(EquipmentSetType::SetD));
    EXPECT_FALSE(Gear().IsSetPurchased(EquipmentSetType::SetF));
    const int uid = Give({{key}});
    EXPECT_TRUE(Gear().IsSetPurchased(EquipmentSetType::SetF));
    Gear().ChangeEquipmentSet(EquipmentSetType::SetF);
    auto& rare = game.Add<GameRaritySetting>("rare");
    const int ruby = Give({{MakeRingGem(game.Add<GemSetting>("ruby"), {rare}), 1, rare}});
    Gear().TryToEquipGem(ruby);
    EXPECT_TRUE(Equipped().IsGemEquippedInAnySet(ruby));
    // Without its key the set closes at once. The player is put back to SetA, and the ruby's
    // socket in SetF is cleared, so the gem no longer counts as in use in a set that can't be
    // opened.
    Inventory().Consume(uid, 1);
    EXPECT_EQ(Gear().GetEquipmentSet(), EquipmentSetType::SetA);
    EXPECT_FALSE(Equipped().IsGemEquippedInAnySet(ruby));
}

} // namespace
} // namespace Corvane
