/*
 * Checks three powers of the wall: a damage bonus that grows as health is lost, a number of first
 * hits that do nothing, and healing at intervals. `Build` puts a wall with chosen figures in place
 * of the one that the battle set up. The tests then change its health directly, let time pass
 * where it matters, and compare what the wall or the attribute service reports.
 */
#include "battle/agents/wall/WallPowers.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "battle/BattleFixture.h"

namespace Corvane {
namespace {

struct WallPowers : BattleFixture {
    /// A wall with 1000 health and these two powers.
    void Build(double bonus, double step, double healing, double interval)
    {
        Agents(); // the battle stands
        const ItemAttributes figures = {Of(MaxHealth, 1000), Of(Bonus, bonus), Of(Step, step),
            Of(Healing, healing), Of(Interval, interval)};
        ResourceSetup resource;
        resource.Rgi = Health;
        resource.Attr = MaxHealth;
        Attributes.Resources = {resource};
        Attributes.Attributes = figures;
        WallSetup setup{Attributes, Skin.Id};
        setup.DamageBonus.DamageBonusAttrId = Bonus;
        setup.DamageBonus.PerHealthPartAttrId = Step;
        setup.DamageBonus.CalculatedDamageBonusAttrId = Strength;
        setup.Healing.AddHealthAttrId = Healing;
        setup.Healing.HealingDurationAttrId = Interval;
        setup.Healing.m_HealthResourceGroupId = Health;
        // The battle has already initialised the wall, so it is taken down before it gets the new
        // setup. This also lets one test call `Build` twice.
        Wall().DeInitialize();
        Wall().Initialize(setup, Scene);
    }
    void ChangeHealth(double change) { Wall().AttackActionAgent().DirectResourceEffect(Health, change); }

    SetupAttributeSettings& Bonus = Game.Add<SetupAttributeSettings>("Bonus");
    SetupAttributeSettings& Step = Game.Add<SetupAttributeSettings>("Step");
    SetupAttributeSettings& Strength = Game.Add<SetupAttributeSettings>("Strength");
    SetupAttributeSettings& Healing = Game.Add<SetupAttributeSettings>("Healing");
    SetupAttributeSettings& Interval = Game.Add<SetupAttributeSettings>("Interval");
    const AttributeGroupId Skin{eng::Guid::random()};
    AttributeAgentSetting Attributes;
};

TEST_F(WallPowers, StrengthenTheWallStepByStep)
{
    Build(0.05, 0.1, 0, 0);
    const auto strength
        = [this] { return Service<AttributeSystemService>().GetGroupsAttributePower(Strength, {Skin}); };
    struct Case {
        const char* Why;
        double Change, Strength;
    };
    // The changes add up: 1000, 910, 640, 750, 1000. Only full steps of 10 % lost count, each for
    // 0.05: 36 % lost is three steps, 0.15, and 25 % lost is two, 0.1.
    const Case cases[] = {
        {"91 % is less than a step", -90, 0},
        {"64 % are three steps", -270, 0.15},
        {"some of it mended", 110, 0.1},
        {"whole again", 250, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        ChangeHealth(c.Change);
        EXPECT_NEAR(strength(), c.Strength, 1e-6);
    }
    ChangeHealth(-500);
    Wall().DeInitialize();
    EXPECT_EQ(strength(), 0) << "nothing is left for the next run";
    // Five steps of 0.001 make 0.005, which has to read as exactly 0.
    Build(0.001, 0.1, 0, 0);
    ChangeHealth(-500);
    EXPECT_EQ(strength(), 0) << "too little to count";
}

TEST_F(WallPowers, IgnoreTheFirstHitsAgainAfterARevival)
{
    // Bonus serves here as the number of ignored hits, 2, so only the third hit of 400 counts and
    // leaves 600.
    Common.AgentFirstHitsDefenseAttr = Bonus;
    Build(2, 0, 0, 0);
    for (int hit = 0; hit < 3; ++hit)
        ChangeHealth(-400);
    EXPECT_EQ(Wall().GetCurrentHealth(), 600);
    EXPECT_EQ(Wall().GetFirstHitsDefense(), 0);
    Wall().Revive();
    EXPECT_EQ(Wall().GetCurrentHealth(), 1000);
    ChangeHealth(-400);
    EXPECT_EQ(Wall().GetCurrentHealth(), 1000);
}

TEST_F(WallPowers, MendTheWallWhileItStands)
{
    Build(0, 0, 20.9, 2);
    // If the interval ran from the start, a mend would come 1 s after the damage and spoil the
    // check at 1.9 s.
    Advance(3);
    ChangeHealth(-100);
    Advance(1.9);
    EXPECT_EQ(Wall().GetCurrentHealth(), 900) << "a whole interval after the first damage";
    Advance(3.2); // 2.5 intervals in all
    // Each mend gives 20, without the fraction of 20.9: two full ones would make 41.8.
    EXPECT_EQ(Wall().GetCurrentHealth(), 940);
    ChangeHealth(-2000);
    Advance(5);
    EXPECT_TRUE(Wall().IsDestroyed());
}

} // namespace
} // namespace Corvane
