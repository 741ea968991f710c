/*
 * Tests what traps do to enemies, and enemies to traps, in simulated time. Lay writes a template
 * for the wanted trap component, gives the shared attack its damage and range, and spawns the unit
 * at z 10. A test then places enemies around it, advances the clock and compares health, positions
 * and handles. Since Lay writes the same template path each time, units added later from
 * "templates/Trap" are traps of the kind that was laid last.
 */
#include "battle/BattleFixture.h"
#include "battle/agents/IEnemyTarget.h"

namespace Corvane {
namespace {

/// One trap in the middle of the field, 10 before the wall. It does 10 damage and looks once a second.
struct TrapTest : BattleFixture {
    // Lifetime is read from the same attribute as maximum health, so the value 20 means both 20
    // health and 20 seconds.
    TrapTest() { Common.LifeTimeAttributeId = MaxHealth; } // decoys stand for 20 seconds

    // Replaces the attack's attributes but leaves its other fields, so a test may set things such
    // as GroundLevelType before calling it. The collider is 4 wide and 2 deep: around {0, 0, 10}
    // it covers x from -2 to 2 and z from 9 to 11.
    UnitBase& Lay(
        const char* kind, const char* fields = "", const ProjectileAttackActionSetting* second = nullptr)
    {
        Write("templates/Trap.xml",
            "<object id=\"self\"><" + std::string(kind) + " m_Collider=\"#self\" m_DestroyTime=\"0.1\" "
                + fields + "/><BoxCollider size=\"4 2 2\"/><EnemyGameplayBar/></object>");
        Attack.m_Attributes = {Of(Damage, 10), Of(Range, 4)};
        return SpawnUnit(AddUnit(kind, "templates/Trap", Attack, second), {0, 0, 10});
    }
    BaseEnemySetting& AddStanding(const char* name)
    {
        BaseEnemySetting& enemy = AddEnemy(name, 100);
        // The second attribute is the speed; at 0 the enemy stays where it was spawned.
        enemy.AttributeData.Attributes[1].V = 0;
        return enemy;
    }

    // The bar sits on the template's root object, hence the reference to itself.
    static constexpr const char* WithBar = "m_HealthBar=\"#self\"";
    ProjectileAttackActionSetting& Attack = AddAttack("Trap");
};

// The spikes look several times in these 4.5 seconds, so an enemy hurt at each look would fall
// well below 90. The one beside them stands at x 4, outside the collider that ends at 2. The late
// one shows that the spikes still work for newcomers after their first strike.
TEST_F(TrapTest, SpikesHurtEachEnemyOnce)
{
    const BaseEnemySetting& dummy = AddStanding("Dummy");
    UnitBase& spikes = Lay("TrapCaltrops");
    const EnemyBase& first = Spawn(dummy, {1, 0, 10});
    const EnemyBase& beside = Spawn(dummy, {4, 0, 10});
    Advance(1.5);
    const EnemyBase& late = Spawn(dummy, {-1, 0, 10});
    Advance(3);
    EXPECT_EQ(first.GetCurrentHealth(), 90);
    EXPECT_EQ(beside.GetCurrentHealth(), 100);
    EXPECT_EQ(late.GetCurrentHealth(), 90);
    EXPECT_TRUE(spikes.IsActive());
}

TEST_F(TrapTest, AMineBurstsASecondAfterSomebodyOnTheGroundCameNear)
{
    BaseEnemySetting& flyer = AddStanding("Flyer");
    flyer.GroundLevel = TargetGroundLevelType::Flying;
    const BaseEnemySetting& dummy = AddStanding("Dummy");
    Attack.GroundLevelType = TargetGroundLevelType::Ground;
    // A handle instead of a reference, because the mine goes back to its pool during the test and
    // the handle then turns false.
    const eng::Handle<UnitBase> mine = &Lay("TrapMine");
    const EnemyBase& above = Spawn(flyer, {0, 0, 10});
    const EnemyBase& near = Spawn(dummy, {3, 0, 10}); // in reach of the blast, but too far to set it off
    const EnemyBase& far = Spawn(dummy, {6, 0, 10});
    Advance(2);
    EXPECT_TRUE(mine->IsActive());

    EnemyBase& visitor = Spawn(dummy, {0, 0, 11});
    // Just before the second is over nothing may have happened yet; 0.3 seconds later the blast
    // must have come. Its reach is the attack's range of 4, which takes in the dummy at 3 but not
    // the one at 6.
    Advance(0.9);
    EXPECT_EQ(near.GetCurrentHealth(), 100);
    visitor.MoveToPosition({0, 0, 20}); // gone in time
    Advance(0.3);
    EXPECT_EQ(near.GetCurrentHealth(), 90);
    EXPECT_EQ(above.GetCurrentHealth(), 90) << "it doesn't set it off, but is there";
    EXPECT_EQ(far.GetCurrentHealth(), 100);
    EXPECT_EQ(visitor.GetCurrentHealth(), 100);
    EXPECT_FALSE(mine) << "it is back in its pool";
}

TEST_F(TrapTest, APalisadeHoldsEnemiesUpUntilItBreaks)
{
    const BaseEnemySetting& grunt = AddEnemy("Grunt", 100); // 5 damage a second against 20 health
    const eng::Handle<UnitBase> palisade = &Lay("TrapPalisade");
    const EnemyBase& enemy = Spawn(grunt, {0, 0, 12});
    Advance(3);
    const float stopped = enemy.GetPosition().z;
    // Unhindered he would be near z 6 by now, at the 2 units a second that enemies walk here.
    EXPECT_GT(stopped, 8);
    EXPECT_EQ(enemy.GetCurrentHealth(), 90) << "hurt as it arrived, and not again";
    EXPECT_LT(palisade->GetCurrentHealth(), 20);
    Advance(4);
    EXPECT_FALSE(palisade);
    EXPECT_LT(enemy.GetPosition().z, stopped - 1);
}

TEST_F(TrapTest, WhoMeetsTwoPalisadesSideBySideMustBreakBoth)
{
    const BaseEnemySetting& grunt = AddEnemy("Grunt", 100); // 5.2 seconds for each
    const eng::Handle<UnitBase> left = &Lay("TrapPalisade");
    const eng::Handle<UnitBase> right
        = &SpawnUnit(AddUnit("Second", "templates/Trap", Attack), {3, 0, 10}); // 4 wide, as the first
    const EnemyBase& enemy = Spawn(grunt, {1.5f, 0, 12});
    Advance(8);
    EXPECT_NE(!left, !right);
    EXPECT_GT(enemy.GetPosition().z, 8) << "the other one still holds him";
    Advance(6);
    EXPECT_FALSE(left);
    EXPECT_FALSE(right);
    EXPECT_LT(enemy.GetPosition().z, 8);
}

TEST_F(TrapTest, BigEnemiesTrampleAPalisade)
{
    BaseEnemySetting& brute = AddEnemy("Brute", 100);
    brute.Class = EnemyClass::Big;
    const eng::Handle<UnitBase> palisade = &Lay("TrapPalisade");
    const EnemyBase& enemy = Spawn(brute, {0, 0, 11});
    Advance(2);
    EXPECT_FALSE(palisade);
    EXPECT_EQ(enemy.GetCurrentHealth(), 100);
    // From 11 to 7 in 2 seconds is full walking speed, so no time was lost at the palisade.
    EXPECT_NEAR(enemy.GetPosition().z, 7, 0.2) << "it never stopped";
}

TEST_F(TrapTest, AScarecrowDrawsShotsAsLongAsItStands)
{
    const BaseEnemySetting& archer = AddEnemy("Archer");
    const eng::Handle<UnitBase> scarecrow = &Lay("TrapDefocus", WithBar);
    const EnemyBase& before = Spawn(archer, {5, 0, 40});
    // The scarecrow has to outlast this reset, as the archer who comes afterwards must still find
    // it.
    Agents().ResetGameplay(AgentService::NextPhase::Revive);
    const EnemyBase& after = Spawn(archer, {-5, 0, 40});
    ASSERT_TRUE(after.FakeTarget);
    EXPECT_EQ(after.FakeTarget->GetPosition(), scarecrow->GetPosition());

    // Takes its whole health of 20 at once.
    scarecrow->AttackActionAgent().DirectResourceEffect(Health, -20);
    Advance(0.5);
    EXPECT_FALSE(scarecrow);
    EXPECT_FALSE(before.FakeTarget);
    EXPECT_FALSE(after.FakeTarget);
}

// The archer is there before either decoy, so his target has to change twice: to the newer one as
// it appears, and back when it falls.
TEST_F(TrapTest, WithTheNewerScarecrowGoneShotsGoToTheOlder)
{
    const EnemyBase& archer = Spawn(AddEnemy("Archer"), {5, 0, 40});
    const UnitBase& older = Lay("TrapDefocus", WithBar);
    UnitBase& newer = SpawnUnit(AddUnit("Newer", "templates/Trap", Attack), {8, 0, 10});
    EXPECT_EQ(archer.FakeTarget->GetPosition(), newer.GetPosition());
    newer.AttackActionAgent().DirectResourceEffect(Health, -20);
    Advance(0.1);
    ASSERT_TRUE(archer.FakeTarget);
    EXPECT_EQ(archer.FakeTarget->GetPosition(), older.GetPosition());
}

TEST_F(TrapTest, ADecoysTimeBeginsWithTheFirstEnemyNear)
{
    const eng::Handle<UnitBase> scarecrow = &Lay("TrapDefocus", WithBar);
    Advance(25);
    ASSERT_TRUE(scarecrow) << "it has 20 seconds, and nobody has come yet";
    Spawn(AddStanding("Dummy"), {5, 0, 10});
    Advance(19);
    EXPECT_TRUE(scarecrow);
    Advance(2);
    EXPECT_FALSE(scarecrow);
}

TEST_F(TrapTest, ADecoyDoesntLureForEverWhoStaysAway)
{
    // The catapult stands 30 away and never comes nearer, so the countdown of the test above can't
    // be what ends this decoy. Only an upper limit is checked: it is gone after 81 seconds.
    const eng::Handle<UnitBase> scarecrow = &Lay("TrapDefocus", WithBar);
    Spawn(AddStanding("Catapult"), {0, 0, 40});
    Advance(81);
    EXPECT_FALSE(scarecrow);
}

TEST_F(TrapTest, AHungryFlowerMendsAThornyWallUnharmed)
{
    auto& thorns = Game.Add<SetupAttributeSettings>("Thorns");
    // One attribute serves as chance and as multiplier, so the value 1 registered below makes the
    // wall deal damage back with certainty and in full.
    Common.ActionAttributes.DealBackDamageChanceAttributeId = thorns;
    Common.ActionAttributes.DealBackDamageMultiplierAttributeId = thorns;
    auto& mend = Game.Add<GiveAttributeSettings>("Mend"); // a share of the health
    mend.TargetResource = Health;
    mend.Target = AttackTarget::Enemy; // here: the wall
    ProjectileAttackActionSetting& gain = AddAttack("Gain");
    gain.m_Attributes = {Of(mend, 0.05)};
    const eng::Handle<UnitBase> flower = &Lay("TrapVampire", WithBar, &gain);
    Wall().AttackActionAgent().GetAttributeAgent().RegisterAttribute(thorns, 1);
    // Leaves room for healing: anything above 900 afterwards was mended by the flower.
    Wall().AttackActionAgent().DirectResourceEffect(Health, -100);
    Spawn(AddStanding("Dummy"), {3, 0, 10});
    Advance(1.5);
    EXPECT_GT(Wall().GetCurrentHealth(), 900);
    ASSERT_TRUE(flower);
    // Full health shows that the thorns did not strike back at the flower for touching the wall.
    EXPECT_EQ(flower->GetCurrentHealth(), 20);
}

} // namespace
} // namespace Corvane
