/*
 * Checks the rules by which cards are offered, taken and applied, with units and cards made up for
 * each test. The tests of offers and bonuses fill the fixture, set Waves, start a roll session and
 * only then ask for offers or take cards; a new session drops what the last one took. Others ask
 * one part directly, such as the upgrade steps, the lookup of cards that open each other, or the
 * graph made from it. Draws depend on chance, so rules about them are tried many times or with
 * weights too small for luck.
 */
#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/attributes/BonusAttributeSetting.h"
#include "abilities/attributes/SetupAttributeSettings.h"
#include "abilities/bonus/CardFixture.h"
#include "abilities/bonus/CardUnlockGraph.h"
#include "abilities/bonus/ConditionBonusAbilityTier.h"
#include "abilities/bonus/ConditionHasBonusAbilityActive.h"
#include "abilities/bonus/HeroCardLookupService.h"
#include "abilities/bonus/IUnitOnField.h"
#include "inventory/IInventoryController.h"
#include "settings/CheckedClass.h"

namespace Corvane {
namespace {

/// As conditions of battles ask for a unit.
struct OnField final : Condition, IUnitOnField {
    explicit OnField(UnitSettingId unit)
        : Unit(std::move(unit))
    {
    }
    // Holds in any context, because the lookup is tested for the unit that the condition names and
    // not for its result.
    bool Holds(const IContext&) const override { return true; }
    UnitSettingId GetUnitOnField() const override { return Unit; }
    UnitSettingId Unit;
};

TEST_F(CardFixture, ElitesComeAtEveryFourthUpgradeAndEightAreTheMost)
{
    struct Case {
        const char* Why;
        int Tier;
        bool IsElite;
        // Upgrades are those the unit already has, Pending those that the same offer already holds
        // for it.
        int Upgrades, Interval, Pending;
        bool CanOffer;
    };
    // With an interval of 4, the elite steps are the fourth and the eighth upgrade, so elite cards
    // are due at 3 and at 7 upgrades. Ordinary cards must leave the step free: with 2 upgrades and
    // 1 pending, another card would be the fourth, so it is refused. With 1 upgrade and 1 pending
    // it would be the third, which is fine.
    const Case cases[] = {
        {"the first card of a unit", 1, false, 0, 4, 0, true},
        {"the second level begins with the fourth upgrade", 2, false, 3, 4, 0, false},
        {"now it has begun", 2, false, 4, 4, 0, true},
        {"two upgrades in one offer would jump over the elite step", 1, false, 2, 4, 1, false},
        {"one may be left for it", 1, false, 1, 4, 1, true},
        {"at the step only one card of the unit", 1, false, 3, 4, 1, false},
        {"the first elite card at its step", 1, true, 3, 4, 0, true},
        {"the second one isn't due there", 2, true, 3, 4, 0, false},
        {"the eighth upgrade is the second step", 2, true, 7, 4, 0, true},
        {"after eight there are no more", 1, false, 8, 4, 0, false},
        {"nor may an offer promise a ninth", 1, false, 7, 0, 1, false},
        {"without steps, elite cards of tier 0 come at any time", 0, true, 5, 0, 0, true},
        {"and others never", 1, true, 5, 0, 0, false},
    };
    for (const Case& c : cases)
        EXPECT_EQ(HeroUpgradeProgression::CanOffer(c.Tier, c.IsElite, c.Upgrades, c.Interval, c.Pending),
            c.CanOffer)
            << c.Why;
}

TEST_F(CardFixture, PointsBuyChoicesInTheOrderOfTheRules)
{
    struct Case {
        const char* Why;
        std::vector<int> OfTheStage, OfTheSettings;
        int Points;
        // Prices has one entry more than LeftAfter: the last is the price after the final choice,
        // which the remaining points can't pay.
        std::vector<int> Prices, LeftAfter;
    };
    // In the first case 12 points pay the price of 10, and the 2 left are too few for 5. In the
    // second the prices are sorted to 5 and 10, so 15 points leave 10 and then 0.
    const Case cases[] = {
        {"the stage's order holds, and what is left counts for the next", {10, 5}, {1}, 12, {10, 5}, {2}},
        {"those of the settings begin with the smallest", {}, {10, 5}, 15, {5, 10, 0}, {10, 0}},
        {"one that costs nothing comes at once", {0, 3}, {}, 2, {0, 3}, {2}},
        {"without rules there is no choice", {}, {}, 99, {0}, {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        RollSession session;
        for (const int count : c.OfTheStage)
            session.Rules.emplace_back().CurrencyCount = count;
        // The fixture is shared by all cases of this test, so the rules of the case before have to
        // go.
        Waves.Rules.clear();
        for (const int count : c.OfTheSettings)
            Waves.Rules.emplace_back().CurrencyCount = count;
        Cards().StartRollSession(Waves, session);
        Cards().EnemyDied(c.Points);
        for (size_t i = 0; i < c.LeftAfter.size(); ++i) {
            EXPECT_EQ(Cards().GetTargetRollCurrencyCount(), c.Prices[i]);
            ASSERT_TRUE(Cards().ShouldSwitchToRollState());
            Game.Run(Cards().RollBonuses()); // no card exists: it counts as made
            EXPECT_EQ(Cards().GetCurrencyCount(), c.LeftAfter[i]);
        }
        // A price of 0 can mean a free choice or that no rule is left. The third case begins with
        // a free one, while the second ends at 0 without another choice, so the price alone
        // doesn't tell whether to switch.
        EXPECT_EQ(Cards().GetTargetRollCurrencyCount(), c.Prices[c.LeftAfter.size()]);
        EXPECT_FALSE(Cards().ShouldSwitchToRollState());
    }
}

TEST_F(CardFixture, OffersThreeDifferentCardsOfThoseThatCanBeTaken)
{
    const BaseUnitSetting& archer = AddUnit("Archer");
    const auto& joins = AddCard<BonusAbilitySpawnUnit>("Joins", archer);
    AddCard<BonusAbilitySpawnUnit>("Disabled", AddUnit("Ghost")).ItemEnabled = false;
    AddCard<BonusAbilityAttributes>("Weightless", AddUnit("Feather")).RollWeight = 0;
    auto& high = AddCard<BonusAbilityAttributes>("High", archer);
    auto tier = std::make_shared<ConditionBonusAbilityTier>();
    // Asks for the second tier of the archer, which the cards taken below don't reach, so this
    // card is in none of the offers.
    tier->m_Tier = 2;
    tier->m_Unit = ItemSettingsID(archer.GetGuid());
    high.ActivationCondition = tier;
    auto& twice = AddCard<BonusAbilityAttributes>("Twice", archer);
    twice.AvailableCount = 2;
    const auto& hidden = AddCard<BonusAbilityAttributes>("Other", AddUnit("Mage"));
    AddCard<BonusAbilityAttributes>("Exclusive", AddUnit("Bard")).IsExclusive = true;

    Waves.Rules.resize(9);
    Cards().StartRollSession(Waves, {});
    // Repeated because a card that must not come could be missed by luck in a single draw. Just
    // three cards can be taken here, so each offer has to hold the same ones.
    for (int i = 0; i < 20; ++i)
        EXPECT_EQ(Names(Offer()), "Joins Other Twice");
    Take(joins);
    Take(twice);
    EXPECT_EQ(Names(Offer()), "Other Twice");
    Take(twice);
    EXPECT_EQ(Names(Offer()), "Other");
    Take(hidden);
    EXPECT_EQ(Names(Offer()), "");
    // Four cards were taken: the first brought the archer, and the other three each raised
    // something.
    EXPECT_EQ(Effects.Seen, "Archer better better better ");
    EXPECT_EQ(Game.Service<IInventoryController>().GetItemsCountByID(ItemSettingsID(twice.GetGuid())), 2);
    // A new session also takes the cards of the last run out of the inventory, so the one with two
    // copies can be offered again.
    Cards().StartRollSession(Waves, {});
    EXPECT_EQ(Names(Offer()), "Joins Other Twice") << "the next run begins anew";
    EXPECT_EQ(Game.Service<IInventoryController>().GetItemsCountByCategory(ItemCategory::BonusAbility), 0);
}

class MendingCard final : public BonusAbilitySetting {
    DESCRIBED(MendingCard, BonusAbilitySetting)
    BonusAbilitySettingType GetSettingType() const override { return BonusAbilitySettingType::AttackItem; }
    // Ends at once and changes nothing, as the test looks only at whether the card is offered.
    eng::Task<> UseAbility(IContext&) const override { return eng::finished(); }
};

TEST_F(CardFixture, AlwaysOfferTheStrongestHeroFirstAndMasonsForAWallInDanger)
{
    constexpr float Rare = 1e-6f; // chance alone would never draw them
    auto& archer = Game.Add<BaseUnitSetting>("Archer", Game.Settings<UnitsSettingCollection>());
    archer.m_CardType = UnitCardType::Hero;
    AddCard<BonusAbilitySpawnUnit>("Weaker", AddUnit("Mage")); // has no card, so no level
    AddCard<BonusAbilitySpawnUnit>("Joins", archer).RollWeight = Rare;
    auto& masons
        = SettingsManager::Add<MendingCard>("Masons", Game.Settings<BonusAbilitySettingCollection>());
    masons.RollWeight = Rare;
    // Four cards of ordinary weight compete for the three places, so the two rare ones need the
    // rules to get in.
    for (const char* name : {"One", "Two", "Three", "Four"})
        AddCard<BonusAbilityAttributes>(name, archer);
    Waves.FirstBringsHero = true;
    Waves.MendsBelow = 0.5f;
    float health = 1;
    RollSession session;
    session.Rules.resize(1);
    // Refers to the variable above, so a change of health counts in the next offer without a new
    // session. The variable has to outlive the use of the session.
    session.WallHealth = [&health] { return health; };
    Cards().StartRollSession(Waves, session);
    const auto holds
        = [this](std::string_view card) { return Names(Offer()).find(card) != std::string::npos; };
    EXPECT_TRUE(holds("Joins"));
    EXPECT_FALSE(holds("Masons"));
    health = 0.4f;
    // At 0.4 the wall is below the limit of 0.5, and both rules must get their place in the same
    // offer.
    EXPECT_TRUE(holds("Joins") && holds("Masons"));
}

TEST_F(CardFixture, OffersNothingForWhomTheRunHasNot)
{
    const BaseUnitSetting& bow = AddUnit("Bow", UnitCardType::Weapon);
    const BaseUnitSetting& cannon = AddUnit("Cannon", UnitCardType::Weapon);
    AddCard<BonusAbilityAttributes>("Arrows", bow);
    const auto& powder = AddCard<BonusAbilityAttributes>("Powder", cannon);
    AddCard<BonusAbilitySpawnUnit>("Another cannon", cannon); // nobody has switched it off
    AddCard<BonusAbilitySpawnUnit>("Archer", AddUnit("Archer"));
    // Tells the fixture that the run has no cannon. Both of its cards must then stay out, the one
    // that improves it and the one that brings it.
    Effects.Absent = cannon.GetGuid();

    auto& boss = Game.Add<BossRollBehaviourSetting>("Boss");
    boss.DefaultRollTable = AddTable("Cards of a boss");
    Waves.Rules.resize(2);
    Waves.Rules.front().RollItemOverride = {powder}; // not even when a stage asks for it
    Cards().StartRollSession(Waves, {});
    EXPECT_EQ(Names(Offer()), "Archer Arrows");
    // Choices of a boss come from their own table and start by another way, so the same rule is
    // checked again there.
    Cards().StartBossRollSession(boss);
    Cards().BossDied();
    EXPECT_EQ(Names(Offer()), "Archer Arrows");
}

TEST_F(CardFixture, ExclusiveCardsComeLastAndMakeThemselvesRare)
{
    for (const char* name : {"A", "B", "C"})
        AddCard<BonusAbilitySpawnUnit>(name, AddUnit(name));
    for (const char* name : {"Star", "Moon"})
        AddCard<BonusAbilitySpawnUnit>(name, AddUnit(name)).IsExclusive = true;
    Waves.ExclusiveCardsEnabled = true;
    Waves.ExclusiveCardLockedRolls = 0;
    // With a chance of 1 and no locked rolls, the first offer has to end with an exclusive card.
    Waves.ExclusiveCardChance = 1;
    Waves.ExclusiveCardChanceMinMax = {0, 1};
    Waves.Rules.resize(9);
    Cards().StartRollSession(Waves, {});
    EXPECT_TRUE(Offer().back()->IsExclusive);
    // The offer above has already halved the chance to 0.5. From there the next ones take about 2,
    // 4, 8 and 16 offers, 30 together, so about four are expected in 40.
    int shown = 0;
    for (int i = 0; i < 40; ++i)
        shown += Offer().back()->IsExclusive;
    EXPECT_LT(shown, 6) << "each one that is shown halves the chance";

    // The chance recovers with time, so the clock is moved far ahead before the next session
    // starts.
    constexpr double HundredHours = 100 * 3600;
    Game.Engine.advance(HundredHours);
    Cards().StartRollSession(Waves, {});
    const BonusAbilitySettingId exclusive = Offer().back();
    EXPECT_TRUE(exclusive->IsExclusive) << "the chance is whole again";
    // Keeps the chance from falling when a card is shown. If none comes in the 40 offers below,
    // the reason is the one that was taken.
    Waves.ExclusiveCardShownProbabilityMultiplier = 1;
    Take(*exclusive);
    for (int i = 0; i < 40; ++i)
        EXPECT_FALSE(Offer().back()->IsExclusive) << "one run may take only one";
}

TEST_F(CardFixture, NeverLeavesOnlyIdleOnesForFree)
{
    for (const char* name : {"A", "B", "C", "D"})
        Forecast.Idle.emplace_back(AddCard<BonusAbilitySpawnUnit>(name, AddUnit(name)));
    AddCard<BonusAbilitySpawnUnit>("Star", AddUnit("Star")).IsExclusive = true;
    auto& useful = AddCard<BonusAbilitySpawnUnit>("Useful", AddUnit("Useful"));
    useful.RollWeight = 1e-6f; // chance alone would never draw it
    Waves.ExclusiveCardsEnabled = true;
    Waves.ExclusiveCardLockedRolls = 0;
    Waves.ExclusiveCardChance = 1;
    // The chance can't fall below one half, so the exclusive card keeps taking a place in many of
    // the offers. That is the hard case: the idle cards could then fill the other two.
    Waves.ExclusiveCardChanceMinMax = {0.5f, 1};
    Waves.Rules.resize(9);
    Cards().StartRollSession(Waves, {});
    for (int i = 0; i < 20; ++i) {
        const BonusAbilities offer = Offer();
        EXPECT_EQ(offer.size(), 3u);
        EXPECT_NE(std::ranges::find(offer, BonusAbilitySettingId(useful)), offer.end()) << Names(offer);
    }
    // With the useful card gone, the rule can't be met any more. The offer must still be full and
    // not shrink or wait for a better card.
    Take(useful);
    EXPECT_EQ(Offer().size(), 3u) << "there is nothing better";
}

TEST_F(CardFixture, KnowsWhichCardsOpenEachOther)
{
    // Builds a condition that asks for all the given cards to be active.
    const auto after = [](std::initializer_list<const BonusAbilitySetting*> cards) {
        auto all = std::make_shared<ANDCondition>();
        for (const BonusAbilitySetting* card : cards) {
            auto active = std::make_unique<ConditionHasBonusAbilityActive>();
            active->m_BonusAbility = *card;
            all->m_Operands.push_back(std::move(active));
        }
        return all;
    };
    const BaseUnitSetting& archer = AddUnit("Archer");
    auto& joins = AddCard<BonusAbilitySpawnUnit>("Joins", archer);
    auto& mage = AddCard<BonusAbilitySpawnUnit>("Mage", AddUnit("Mage"));
    auto& own = AddCard<BonusAbilityAttributes>("Own", archer);
    own.ActivationCondition = after({&joins});
    auto& next = AddCard<BonusAbilityAttributes>("Next", archer);
    next.ActivationCondition = after({&joins, &own});
    auto& off = AddCard<BonusAbilityAttributes>("Switched off", archer);
    // Depends on Own just as Next does, but is switched off, so it must be missing among the cards
    // after Own below.
    off.ActivationCondition = after({&own});
    off.ItemEnabled = false;
    auto& together = AddCard<BonusAbilityAttributes>("Together", archer);
    together.ActivationCondition = after({&joins, &mage});
    auto& alone = AddCard<BonusAbilityAttributes>("Alone", archer);
    auto& beside = AddCard<BonusAbilityAttributes>("Beside the mage", archer);
    // Names a unit and not a card. The lookup has to find the card that brings this unit, which is
    // why the mage's card is expected before it.
    beside.ActivationCondition = std::make_shared<OnField>(mage.GetUnit());

    const auto& lookup = Game.Service<HeroCardLookupService>();
    EXPECT_EQ(lookup.GetUnlockType(joins), CardUnlockType::None);
    EXPECT_EQ(lookup.GetUnlockType(own), CardUnlockType::Chain)
        << "its own hero is no link, but it opens one";
    EXPECT_EQ(lookup.GetUnlockType(next), CardUnlockType::Chain);
    EXPECT_EQ(lookup.GetUnlockType(together), CardUnlockType::Combo) << "it needs another hero";
    EXPECT_EQ(lookup.GetUnlockType(alone), CardUnlockType::None);
    EXPECT_EQ(lookup.GetUnlockType(beside), CardUnlockType::Combo);
    EXPECT_EQ(lookup.GetCardsBefore(beside), HeroCardLookupService::Cards{&mage});
    EXPECT_EQ(lookup.GetCardsAfter(own), HeroCardLookupService::Cards{&next});
    // Seven cards belong to the archer, and the one that is switched off doesn't count.
    EXPECT_EQ(lookup.GetCardsForHero(archer.GetGuid()).size(), 6u);
}

TEST_F(CardFixture, LaysOutCardsBelowThoseThatOpenThem)
{
    const BaseUnitSetting& archer = AddUnit("Archer");
    // Adds a card that needs all its parents. It returns a reference, so that later cards can name
    // it as a parent and its condition can still be changed.
    const auto add
        = [&](const char* name, std::initializer_list<const BonusAbilitySetting*> parents) -> auto& {
        auto& card = AddCard<BonusAbilityAttributes>(name, archer);
        auto all = std::make_shared<ANDCondition>();
        for (const BonusAbilitySetting* parent : parents) {
            auto active = std::make_unique<ConditionHasBonusAbilityActive>();
            active->m_BonusAbility = *parent;
            all->m_Operands.push_back(std::move(active));
        }
        card.ActivationCondition = all;
        return card;
    };
    const auto& mage = AddCard<BonusAbilitySpawnUnit>("Mage", AddUnit("Mage"));
    const auto& first = add("First", {});
    const auto& second = add("Second", {&first});
    add("Combo", {&first, &second, &mage});
    const auto& other = add("Other", {&mage});
    auto& egg = add("Egg", {});
    // Makes a circle. The hen needs the egg, the third card needs the hen, and the egg gets the
    // condition of that third card, so egg and hen need each other. The egg has to exist before
    // the hen can name it, so its condition is set last.
    egg.ActivationCondition = add("Like the egg", {&add("Hen", {&egg})}).ActivationCondition;
    auto& either = add("Either", {&second});
    // Added to the condition that Either already has: it needs Second, and also First or Second.
    // First is then one of two ways, while Second stays needed in any case.
    auto choice = std::make_unique<ORCondition>();
    for (const BonusAbilitySetting* parent : {&first, &second}) {
        auto active = std::make_unique<ConditionHasBonusAbilityActive>();
        active->m_BonusAbility = *parent;
        choice->m_Operands.push_back(std::move(active));
    }
    dynamic_cast<ANDCondition&>(*either.ActivationCondition).m_Operands.push_back(std::move(choice));

    // Writes the graph around one card as text, with a slash before each row and "round" in front
    // if there is a circle. Each node's row must be below RowCount, or the index would leave the
    // list.
    const auto rows = [&](const BonusAbilitySetting& card) {
        const CardUnlockGraph graph(Game.Service<HeroCardLookupService>(), card);
        std::vector<BonusAbilities> cards(graph.RowCount());
        for (const CardUnlockGraph::Node& node : graph.Nodes())
            cards[node.Row].emplace_back(*node.Card);
        std::string text = graph.HasCycle() ? "round" : "";
        for (const BonusAbilities& row : cards)
            text += "/" + Names(row);
        return text;
    };
    // The mage stands in the first row because Combo needs her too, although Second itself
    // doesn't.
    EXPECT_EQ(rows(second), "/First Mage/Second/Combo Either");
    EXPECT_EQ(rows(mage), "/Mage") << "not all that needs her";
    EXPECT_EQ(rows(other), "/Mage/Other");
    // Compares just the beginning, so the rows within a circle are left open.
    EXPECT_EQ(rows(egg).substr(0, 5), "round") << "each has a row, and nothing hangs";

    const auto& lookup = Game.Service<HeroCardLookupService>();
    EXPECT_TRUE(lookup.IsAlternative(either, first));
    EXPECT_FALSE(lookup.IsAlternative(either, second)) << "it is needed, whichever else is taken";
    EXPECT_FALSE(lookup.IsAlternative(second, first));
}

TEST_F(CardFixture, RaisesAndReductionsKeepTheirWordInAnyOrder)
{
    auto& pace = Game.Add<BonusMultiplyAttributeSetting>("Pace bonus");
    pace.m_StackingType = AttributeCalculationType::Multiply;
    auto& walk = Game.Add<SetupAttributeSettings>("Pace");
    walk.m_Effects = {pace};
    const BaseUnitSetting& archer = AddUnit("Archer");
    std::map<double, BonusAbilityAttributes*> cards;
    // The values are also the keys of the map. Looking them up as doubles works because the cases
    // use exactly the same literals.
    for (const double value : {-0.2, 0.5, 1.}) {
        auto& card = AddCard<BonusAbilityAttributes>("Card", archer);
        ItemAttribute& item = card.m_AttributeBonusProviders.emplace_back().Attrs.emplace_back();
        item.Sid = pace;
        item.V = value;
        cards[value] = &card;
    }
    struct Case {
        const char* Why;
        std::vector<double> Taken;
        double Pace; // of 100
    };
    // Raises are added first and each reduction then multiplies: 100 * 1.5 * 0.8 * 0.8 = 96. With
    // raises of 0.5 and 1 it is 100 * 2.5 * 0.8 = 200, while multiplied raises would give 240.
    const Case cases[] = {
        {"50% more than two reductions have left", {-0.2, -0.2, 0.5}, 96},
        {"the same as in the other order", {0.5, -0.2, -0.2}, 96},
        {"raises add up, wherever they come", {0.5, -0.2, 1}, 200},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        // Drops the bonuses of the case before, which would otherwise act on this one as well.
        Cards().StartRollSession(Waves, {});
        for (const double value : c.Taken)
            Take(*cards[value]);
        const auto& attributes = Scene.Service<AttributeSystemService>();
        const AttributeGroupId group{archer.GetGuid()};
        EXPECT_NEAR(attributes.GetAttributePower(walk, 100, {}, {group}), c.Pace, 1e-9);
    }
}

TEST_F(CardFixture, BonusesActOnTheirTargetUntilTheRunEnds)
{
    auto& faster = Game.Add<BonusMultiplyAttributeSetting>("Faster");
    faster.m_StackingType = AttributeCalculationType::Multiply;
    auto& cooldown = Game.Add<SetupAttributeSettings>("Cooldown");
    cooldown.m_Effects = {faster};
    const BaseUnitSetting& archer = AddUnit("Archer");
    auto& card = AddCard<BonusAbilityAttributes>("Quick", archer);
    const auto bonus = [&](double value) {
        AttributeBonusProvider provider;
        ItemAttribute& item = provider.Attrs.emplace_back();
        item.Sid = faster;
        item.V = value;
        return provider;
    };
    card.m_AttributeBonusProviders = {bonus(-0.5)};
    card.m_UpgradeTiers.resize(2);
    card.m_UpgradeTiers[1].m_Providers = {bonus(-0.9)};

    Waves.Rules.resize(9);
    Cards().StartRollSession(Waves, {});
    const AttributeSet own;
    // Asks anew each time for the cooldown of 8 seconds as it is for one group, so it shows
    // whatever bonuses act at that moment.
    const auto seconds = [&](const eng::Guid& group) {
        return Scene.Service<AttributeSystemService>().GetAttributePower(
            cooldown, 8, own, {AttributeGroupId{group}});
    };
    EXPECT_EQ(seconds(archer.GetGuid()), 8);
    Take(card);
    EXPECT_EQ(seconds(archer.GetGuid()), 4);
    Take(card);
    // Half of a half leaves 2 of the 8 seconds. Added up, two reductions of 0.5 would leave
    // nothing.
    EXPECT_EQ(seconds(archer.GetGuid()), 2) << "reductions act one after the other";
    EXPECT_EQ(seconds(AddUnit("Mage").GetGuid()), 8);
    EXPECT_EQ(Cards().Progression().GetUnitUpgradeCount(archer.GetGuid()), 2);
    Cards().EndRollSession();
    EXPECT_EQ(seconds(archer.GetGuid()), 8);
    EXPECT_EQ(card.GetBonusProvidersForTier(5)[0].Attrs[0].V, -0.9) << "beyond the last tier, the last";

    // Stands for a bonus that comes from the stage and not from a card. A power of 9 makes 8 * (1
    // + 9) = 80.
    AttributeProvider stage;
    stage.Initialize(AttributeGroupId{archer.GetGuid()});
    stage.AddPower(faster, 9);
    Scene.Service<AttributeSystemService>().RegisterProvider(stage);
    EXPECT_EQ(seconds(archer.GetGuid()), 80);
    Cards().StartRollSession(Waves, {});
    Take(card);
    // Taken as a share of the first value, the card would leave 8 * (1 + 9 - 0.5) = 76.
    EXPECT_EQ(seconds(archer.GetGuid()), 40) << "half of all that there is, not of what there was at first";
    stage.AddPower(faster, 10);
    // The card's part was worked out from the old sum and has to be renewed after the stage
    // changes. The powers are now 19 together, so 8 * 20 = 160, and half of it is 80.
    Cards().Bonuses().Update();
    EXPECT_EQ(seconds(archer.GetGuid()), 80) << "also of what the next stage adds";
    // The provider is a local variable, so it has to be taken out before it goes out of scope.
    Scene.Service<AttributeSystemService>().UnRegisterProvider(stage);
}

TEST_F(CardFixture, ACheckMissesWhoIsOnNone)
{
    const BaseUnitSetting& hunter = AddUnit("Hunter");
    // A unit that no card brings gets one hint, and the card added below removes it.
    EXPECT_EQ(MistakesOf(hunter, Verdict::Hint).size(), 1u);
    AddCard<BonusAbilitySpawnUnit>("Hunter joins", hunter);
    EXPECT_EQ(MistakesOf(hunter, Verdict::Hint).size(), 0u);
}

} // namespace
} // namespace Corvane
