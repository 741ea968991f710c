/*
 * Tests how weapons on the wall aim and shoot, by themselves and under the player's finger. The
 * Ballista fixture has one weapon at {0, 4, 0} and a camera, and turns points on the field into
 * touches on the screen, each followed by one simulation step. Other tests write their own
 * templates for slings, twin barrels, held weapons and lasers. Results are read from the weapon's
 * yaw and from the health enemies have left, so damage figures are chosen to tell shots apart.
 * Enemies have their speed set to 0 so that angles and distances stay as written.
 */
#include "battle/BattleFixture.h"
#include "battle/agents/units/WeaponUnit.h"
#include "cards/CharacterSetting.h"
#include "engine/collision/Collider.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"

namespace Corvane {
namespace {

// A condition that a test can switch while the game holds it: both share the same object.
class OnOffCondition final : public Condition {
    DESCRIBED(OnOffCondition, Condition)
    bool Holds(const IContext&) const override { return IsOn; }

public:
    bool IsOn = false;
};

/// A weapon on the wall, and the game's view of the field.
struct Ballista : BattleFixture {
    Ballista()
    {
        const int uid = AddUnit("Ballista", "templates/Weapon", AddAttack("Bolt", 10));
        Weapon = eng::as<WeaponUnit>(&SpawnUnit(uid, {0, 4, 0}));
        eng::Object& eye = eng::create("Eye");
        // The camera is 100.4 high and pitched by 42 degrees, so its view meets the ground about
        // 100.4 / tan 42 = 111.5 further on, near z 20.6.
        eye.setPosition({0, 100.4f, -90.9f});
        eye.setAngles({42, 0, 0});
        Camera = &eye.add<eng::Camera>();
        Camera->setSize(19);
    }
    // The input is shared beyond this fixture, so a callback set by one test must not stay for the
    // next.
    ~Ballista() override { eng::Input::current().setOverUI({}); }

    enum class Finger { Down, Move, Up };
    // Projects a field point, x and z, to the pixel that shows it, feeds the touch there and runs
    // one step so that the weapon reacts. Its phases are looked up by the order of Finger, so the
    // two lists must match.
    void Touch(Finger what, eng::Vec2 at)
    {
        using Phase = eng::PointerEvent::Phase;
        constexpr Phase Phases[] = {Phase::Down, Phase::Move, Phase::Up};
        const eng::Vec3 pixel = Camera->worldToScreen({at.x, 1, at.y}); // shots fly 1 above the ground
        eng::Input::current().feed({Phases[static_cast<int>(what)], 1, eng::Vec2(pixel), {}, 0});
        Advance(0.02);
    }
    // Brings angles into -180 to 180, so a turn to the left reads as -45 and not as 315.
    float Yaw() const { return std::remainder(Weapon->WeaponTransform().angles().y, 360.f); }

    WeaponUnit* Weapon = nullptr;
    eng::Camera* Camera = nullptr;
};

TEST_F(Ballista, AFingerOnTheFieldTurnsTheWeaponAndItsNextShot)
{
    struct Case {
        const char* Why;
        eng::Vec2 Down, To; // x and z on the field
        float Yaw;
    };
    // On the field the yaw is the direction of the finger: {10, 10} is 45 degrees, while {9, 2}
    // would be 77 and is held at 70. Beside the weapon the drag counts by its square: 1 unit gives
    // 5 degrees, 2 units give 5 * 4 = 20, with the sign of the direction.
    const Case cases[] = {
        {"at the finger", {8, 20}, {10, 10}, 45},
        {"to the other side", {-5, 5}, {-5, 5}, -45},
        {"no further than this", {9, 2}, {9, 2}, 70},
        {"beside the weapon a drag counts: 5 degrees for 1 unit", {3, 0}, {4, 0}, 5},
        {"and 4 times as much for 2", {3, 0}, {1, 0}, -20},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        // Drags turn the weapon from where it points, so each case has to start from 0.
        Weapon->WeaponTransform().setAngles({0, 0, 0});
        Touch(Finger::Down, c.Down);
        // Tells the two drag cases from the others by their z of 0.
        if (c.Down.y <= 1)
            EXPECT_NEAR(Yaw(), 0, 0.1) << "a touch alone doesn't turn it there";
        Touch(Finger::Move, c.To);
        EXPECT_NEAR(Yaw(), c.Yaw, 0.5);
        Touch(Finger::Up, c.To);
    }
}

TEST_F(Ballista, AimedShotsFlyWhereTheFingerWas)
{
    BaseEnemySetting& grunt = AddEnemy("Grunt", 1000);
    grunt.AttributeData.Attributes[1].V = 0; // it stands
    const EnemyBase& near = Spawn(grunt, {0, 0, 8});
    const EnemyBase& aimedAt = Spawn(grunt, {9, 0, 9});
    // The finger is gone again after two steps, long before the shot. The bolt must still go to
    // {9, 9}, although the other grunt is nearer.
    Touch(Finger::Down, {9, 9});
    Touch(Finger::Up, {9, 9});
    Advance(0.9);
    EXPECT_EQ(near.GetCurrentHealth(), 1000);
    EXPECT_EQ(aimedAt.GetCurrentHealth(), 990);
    Advance(1.4);
    EXPECT_EQ(near.GetCurrentHealth(), 990) << "then it aims by itself again";
}

TEST_F(Ballista, WhateverAShotBringsWithItLeavesItsAim)
{
    auto& repeats = Game.Add<SetupAttributeSettings>("Repeats");
    auto& interval = Game.Add<SetupAttributeSettings>("Repeat Interval");
    // New attribute settings mean nothing by themselves; the common settings decide which one
    // stands for the repeats and which for their interval.
    Common.ActionAttributes.ProjectileFireAgainAttributeId = repeats;
    Common.ActionAttributes.ProjectileFireAgainIntervalAttributeId = interval;
    auto& spark = AddAttack("Spark", 1);
    auto& attack = AddAttack("Sparkling Bolt", 10);
    attack.StartSubAttack.AttackId = spark;
    attack.m_Attributes.insert(attack.m_Attributes.end(), {Of(repeats, 1), Of(interval, 0.2)});
    BaseEnemySetting& dummy = AddEnemy("Dummy", 1000);
    dummy.AttributeData.Attributes[1].V = 0;
    const EnemyBase& near = Spawn(dummy, {0, 0, 8});
    const EnemyBase& aimedAt = Spawn(dummy, {9, 0, 9});
    // The fixture's own ballista would shoot at the near dummy and spoil the check that it stays
    // unhurt.
    Weapon->DeSpawn();
    auto* weapon
        = eng::as<WeaponUnit>(&SpawnUnit(AddUnit("Sparkler", "templates/Weapon", attack), {0, 4, 0}));
    weapon->AimManually(45);
    Advance(1.2); // it shoots after 0.3 seconds, and after 0.5 when nobody aims any more
    EXPECT_EQ(near.GetCurrentHealth(), 1000);
    // One spark of 1 and two bolts of 10, as the bolt is repeated once after 0.2 seconds. The
    // repeat flies when the manual aim has already lapsed, yet must not turn to the nearer dummy.
    EXPECT_EQ(aimedAt.GetCurrentHealth(), 1000 - 1 - 10 - 10);
}

TEST_F(BattleFixture, WhatIsThrownGoesToThePlaceThatOnePointsTo)
{
    Write("templates/Sling.xml", R"(
<object>
  <WeaponUnit m_WeaponTransform="#arm" m_FireFrom="#arm" m_Throws="true"/>
  <object id="arm"/>
</object>)");
    auto* sling = eng::as<WeaponUnit>(
        &SpawnUnit(AddUnit("Sling", "templates/Sling", AddAttack("Boulder", 10)), {0, 4, 0}));
    BaseEnemySetting& dummy = AddEnemy("Dummy", 1000);
    dummy.AttributeData.Attributes[1].V = 0;
    Spawn(dummy, {1, 0, 10});
    // One step, so that the dummy can be found before anyone aims.
    Advance(0.02);
    struct Case {
        const char* Why;
        float Distance, Yaw;
    };
    // The dummy at {1, 10} lies at atan(1 / 10) = 5.7 degrees. Pointing 10.5 ahead lands about 1.1
    // from him and turns the sling to him; pointing 25 ahead is too far away, so the yaw stays 0.
    for (const Case& c : {Case{"far behind him", 25, 0}, Case{"beside him", 10.5f, 5.7f}}) {
        SCOPED_TRACE(c.Why);
        sling->AimManually(0, c.Distance);
        EXPECT_NEAR(std::remainder(sling->WeaponTransform().angles().y, 360.f), c.Yaw, 0.1);
    }
}

TEST_F(Ballista, AThumbBesideAnEnemyStillHitsItAndHarderThanTheCrew)
{
    auto& aimed = Game.Add<SetupAttributeSettings>("Aimed Damage");
    Common.ManualDamageAttributeId = aimed;
    Weapon->AttackActionAgent().GetAttributeAgent().RegisterAttribute(aimed, 0.5);
    BaseEnemySetting& grunt = AddEnemy("Grunt", 1000);
    grunt.AttributeData.Attributes[1].V = 0; // it stands
    const EnemyBase& enemy = Spawn(grunt, {7, 0, 9});
    struct Case {
        const char* Why;
        eng::Vec2 Thumb;
        int64_t Health;
    };
    // Health carries over from case to case. An aimed hit does 10 * 1.5 = 15: the first case
    // leaves 985, the second misses and changes nothing, the third leaves 970. The crew's own shot
    // would take just 10.
    const Case cases[] = {
        {"close by", {8.5f, 9}, 985},
        {"too far to mean it", {2, 12}, 985},
        {"behind it", {9.5f, 14}, 970},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        for (int frame = 0; frame < 50; ++frame) // a second: one shot
            Touch(frame == 0 ? Finger::Down : Finger::Move, c.Thumb);
        Touch(Finger::Up, c.Thumb);
        EXPECT_EQ(enemy.GetCurrentHealth(), c.Health);
        // Starts each case with the same loading time, so that one second holds one shot again.
        Service<AgentService>().ResetGameplay(AgentService::NextPhase::Revive); // it loads anew
    }
}

/// As the leader of the enemies: nothing hurts him.
class Unhurtable final : public eng::Component, public ICollideWithProjectile {
    DESCRIBED(Unhurtable, eng::Component)
    void Collide() override { }
};

TEST_F(Ballista, TheWeaponTurnsPastWhoCannotBeHurt)
{
    eng::Object& leader = eng::create("Leader");
    leader.setLayer(static_cast<int>(BattleLayer::Environment));
    leader.setPosition({0, 0, 20});
    auto& solid = leader.add<eng::BoxCollider>();
    solid.size = {2, 4, 2};
    // A shot finds what it struck through the collider's owner, which here takes the collision and
    // does nothing.
    solid.setOwner(&leader.add<Unhurtable>());
    BaseEnemySetting& grunt = AddEnemy("Grunt", 1000);
    grunt.AttributeData.Attributes[1].V = 0; // it stands
    Spawn(grunt, {0, 0, 26});
    Advance(0.02); // shots meet what stood there a frame ago

    struct Case {
        const char* Why;
        eng::Vec2 Finger;
        float Yaw;
    };
    const auto check = [&](const Case& c) {
        SCOPED_TRACE(c.Why);
        Touch(Finger::Down, c.Finger);
        EXPECT_NEAR(Yaw(), c.Yaw, 0.3);
        Touch(Finger::Up, c.Finger);
    };
    // The leader's box reaches from x -1 to 1. A line through {0.5, 12} passes z 20 at x 0.83 and
    // would hit him, but with nobody else to turn to the weapon keeps the finger's direction,
    // atan(0.5 / 12) = 2.4 degrees.
    check({"he guards the one behind him, too", {0.5f, 12}, 2.4f});
    Spawn(grunt, {-3, 0, 16}); // further aside than it usually turns
    // Straight ahead is the leader, so the weapon turns to the new grunt at atan(-3 / 16) = -10.6
    // degrees.
    check({"his shield would stop the shot", {0, 12}, -10.6f});
    // At z 20 this line is at x 2.5, clear of the box, so the finger's direction of 7.1 degrees
    // stands.
    check({"this one flies past him", {1.5f, 12}, 7.1f});
}

TEST_F(Ballista, TheCrewTurnsTheWeaponBeforeItShoots)
{
    BaseEnemySetting& grunt = AddEnemy("Grunt", 1000);
    grunt.AttributeData.Attributes[1].V = 0; // it stands
    Spawn(grunt, {-9, 0, 9});
    auto& shots = Service<ProjectileManager>();
    // First waits until no projectile is in flight, so that the next one counted is a new shot.
    // The yaw is read before each step, so the result is the angle before the step in which the
    // shot appeared. It waits 2 seconds at most and then returns the last yaw.
    const auto shoot = [&] { // where the weapon pointed at its next shot
        while (shots.Count() > 0)
            Advance(0.02);
        float yaw = 0;
        for (int frame = 0; frame < 100 && shots.Count() == 0; ++frame) {
            yaw = Yaw();
            Advance(0.02);
        }
        return yaw;
    };
    // The wide tolerance makes up for the turn made within that last step.
    EXPECT_NEAR(shoot(), -45, 12) << "it has turned there, but for the last frame";
    // About 8.5 away against 12.7 for the first, so the crew has to swing from one side to the
    // other.
    Spawn(grunt, {6, 0, 6}); // nearer
    EXPECT_NEAR(shoot(), 45, 12);
}

TEST_F(Ballista, NobodyAimsWhileThatIsForbidden)
{
    auto forbidden = std::make_shared<OnOffCondition>();
    Common.ManualFireActivationCondition = forbidden;
    Advance(0.04);
    Touch(Finger::Down, {10, 10});
    EXPECT_FALSE(Weapon->IsManualTargeting());
    // The finger is still down from before: permission alone must be enough, without a new touch.
    forbidden->IsOn = true;
    Touch(Finger::Move, {10, 10});
    Touch(Finger::Move, {10, 10}); // it is asked a frame later
    EXPECT_TRUE(Weapon->IsManualTargeting());
}

TEST_F(Ballista, AFingerAimsAsSoonAsNoControlHoldsIt)
{
    // Claims the finger for the user interface, so neither the touch nor the move reaches the
    // weapon.
    eng::Input::current().setOverUI([](int64_t) { return true; });
    Touch(Finger::Down, {10, 10});
    Touch(Finger::Move, {10, 12});
    EXPECT_NEAR(Yaw(), 0, 0.1);
    EXPECT_FALSE(Weapon->IsManualTargeting());
    eng::Input::current().setOverUI([](int64_t) { return false; }); // the screen has closed
    Advance(0.02);
    // No new event was fed: the weapon takes up the finger where it last was, at atan(10 / 12) =
    // 39.8 degrees.
    EXPECT_NEAR(Yaw(), 39.8, 0.5);
}

TEST_F(BattleFixture, BothBarrelsShootWhereThePlayerAims)
{
    Write("templates/Twin.xml", R"(
<object>
  <WeaponUnit m_WeaponTransform="#aim" m_FireFrom="#aim">
    <m_Barrels><muzzle value="#left"/><muzzle value="#right"/></m_Barrels>
  </WeaponUnit>
  <object id="aim">
    <object id="left" position="-2 0 1"/>
    <object id="right" position="2 0 1"/>
  </object>
</object>)");
    // Different damages show which barrel hit whom: 10 from the left, 7 from the right.
    const int uid = AddUnit("Twin", "templates/Twin", AddAttack("Ball", 10), &AddAttack("Second Ball", 7));
    BaseEnemySetting& dummy = AddEnemy("Dummy", 1000);
    dummy.AttributeData.Attributes[1].V = 0;
    const EnemyBase& nearest = Spawn(dummy, {0, 0, 5});
    const EnemyBase& left = Spawn(dummy, {-2, 0, 8});
    const EnemyBase& right = Spawn(dummy, {2, 0, 8});
    auto* weapon = eng::as<WeaponUnit>(&SpawnUnit(uid, {0, 4, 0}));
    // Both barrels shoot straight ahead from x -2 and 2, so the dummy between them stays unhurt
    // although it is the nearest.
    weapon->AimManually(0);
    Advance(0.9);
    EXPECT_EQ(left.GetCurrentHealth(), 990);
    EXPECT_EQ(right.GetCurrentHealth(), 993);
    EXPECT_EQ(nearest.GetCurrentHealth(), 1000);
}

TEST_F(BattleFixture, ASecondBarrelWithoutAnAttackStaysCold)
{
    Write("templates/Twin.xml", R"(
<object>
  <WeaponUnit m_WeaponTransform="#aim" m_FireFrom="#aim">
    <m_Barrels><muzzle value="#aim"/><muzzle value="#aim"/></m_Barrels>
  </WeaponUnit>
  <object id="aim"/>
</object>)");
    BaseEnemySetting& dummy = AddEnemy("Dummy", 1000);
    dummy.AttributeData.Attributes[1].V = 0;
    const EnemyBase& target = Spawn(dummy, {0, 0, 5});
    // Two barrels but a single attack. Two shots of 10 make 980; a second barrel that fired at all
    // would take it lower.
    SpawnUnit(AddUnit("Twin", "templates/Twin", AddAttack("Ball", 10)), {0, 4, 0});
    Advance(2.1); // it shoots after 0.3 and 1.3 seconds, and not in every frame
    EXPECT_EQ(target.GetCurrentHealth(), 980);
}

TEST_F(BattleFixture, RepeatedShotsFindTheirOwnTargets)
{
    auto& repeats = Game.Add<SetupAttributeSettings>("Repeats");
    auto& interval = Game.Add<SetupAttributeSettings>("Repeat Interval");
    Common.ActionAttributes.ProjectileFireAgainAttributeId = repeats;
    Common.ActionAttributes.ProjectileFireAgainIntervalAttributeId = interval;
    auto& attack = AddAttack("Bolt", 10);
    attack.m_Attributes.insert(attack.m_Attributes.end(), {Of(repeats, 1), Of(interval, 0.1)});
    BaseEnemySetting& dummy = AddEnemy("Dummy", 1000);
    dummy.AttributeData.Attributes[1].V = 0;
    // Both dummies are equally far away, so the outcome depends on the repeat choosing someone
    // other than the first bolt did.
    const EnemyBase& left = Spawn(dummy, {-4, 0, 6});
    const EnemyBase& right = Spawn(dummy, {4, 0, 6});
    SpawnUnit(AddUnit("Ballista", "templates/Weapon", attack), {0, 4, 0});
    // Time for the bolt at 0.3 seconds and its repeat at 0.4, but not for the next one at 1.3.
    Advance(1.2);
    EXPECT_EQ(left.GetCurrentHealth(), 990);
    EXPECT_EQ(right.GetCurrentHealth(), 990);
}

TEST_F(BattleFixture, RepeatedShotsMayReachFarther)
{
    auto& repeats = Game.Add<SetupAttributeSettings>("Repeats");
    auto& farther = Game.Add<SetupAttributeSettings>("Farther");
    Common.ActionAttributes.ProjectileFireAgainAttributeId = repeats;
    Common.ActionAttributes.MaxRadiusIncreaseAttributeId = farther;
    BaseEnemySetting& dummy = AddEnemy("Dummy", 1000);
    dummy.AttributeData.Attributes[1].V = 0;
    // The dummies are about 7.2 and 16.5 away. With a range of 10 the first bolt can reach just
    // the near one; the other can be hit by the repeat alone, whose range is increased.
    const EnemyBase& near = Spawn(dummy, {-4, 0, 6});
    const EnemyBase& beyond = Spawn(dummy, {4, 0, 16});
    auto& attack = AddAttack("Bolt", 10);
    attack.m_Attributes[1].V = 10; // its range
    attack.m_Attributes.insert(attack.m_Attributes.end(), {Of(repeats, 1), Of(farther, 2)});
    SpawnUnit(AddUnit("Ballista", "templates/Weapon", attack), {0, 4, 0});
    Advance(1.25);
    EXPECT_EQ(near.GetCurrentHealth(), 990);
    EXPECT_EQ(beyond.GetCurrentHealth(), 990);
}

TEST_F(BattleFixture, SomeEnemiesDrawShotsFromFarAway)
{
    auto& lure = Game.Add<SetupAttributeSettings>("Lure");
    Common.TargetingBonusAttributeId = lure;
    BaseEnemySetting& dummy = AddEnemy("Dummy", 1000);
    dummy.AttributeData.Attributes[1].V = 0;
    BaseEnemySetting& drummer = AddEnemy("Drummer", 1000);
    drummer.AttributeData.Attributes[1].V = 0;
    // The drummer is 16.5 away and the dummy 7.2. A bonus of 12 makes him count as 4.5 away, which
    // puts him first.
    drummer.AttributeData.Attributes.push_back(Of(lure, 12));
    const EnemyBase& near = Spawn(dummy, {-4, 0, 6});
    const EnemyBase& loud = Spawn(drummer, {4, 0, 16});
    SpawnUnit(AddUnit("Ballista", "templates/Weapon", AddAttack("Bolt", 10)), {0, 4, 0});
    Advance(1.9);
    EXPECT_EQ(near.GetCurrentHealth(), 1000);
    EXPECT_EQ(loud.GetCurrentHealth(), 990);
}

TEST_F(BattleFixture, ACharacterHoldsTheWeaponUntilAnotherComes)
{
    Write("templates/InHands.xml", R"(
<object>
  <WeaponUnit m_WeaponTransform="#aim" m_FireFrom="#bow" m_CharacterDummy="#aim" m_WeaponRoot="#bow"/>
  <object id="aim"><object id="bow" name="Bow" position="0 0 1"/></object>
</object>)");
    Write("templates/Archer.xml", R"(
<object>
  <CharacterLL><m_WeaponSlots><slot value="#hand"/></m_WeaponSlots></CharacterLL>
  <object id="hand" name="Hand" position="0 2 0"/>
</object>)");
    auto& archer = Game.Add<CharacterSetting>("Archer");
    archer.m_Template = eng::AssetAddress("templates/Archer");
    auto& nobody = Game.Add<CharacterSetting>("Nobody");
    auto* weapon
        = eng::as<WeaponUnit>(&SpawnUnit(AddUnit("Bow", "templates/InHands", AddAttack("Bolt")), {0, 4, 0}));
    const eng::Object& bow = *weapon->WeaponTransform().child(0);

    Game.Run(weapon->LoadCharacter(archer));
    EXPECT_EQ(bow.parent()->name(), "Hand");
    // The weapon is 4 high and the hand 2 above that, while the bow keeps its own offset of 1
    // forward.
    EXPECT_EQ(bow.position(), eng::Vec3(0, 6, 1));
    Game.Run(weapon->LoadCharacter(nobody));
    Advance(0.1);
    // When the archer leaves, the bow must come back to the weapon and not vanish with the hand
    // that held it.
    EXPECT_EQ(bow.parent(), &weapon->WeaponTransform());

    Write("templates/Slow.xml", "<object/>"); // nobody has loaded it yet
    auto& slow = Game.Add<CharacterSetting>("Slow");
    slow.m_Template = eng::AssetAddress("templates/Slow");
    // Three loads overlap here: slow, nobody, slow again. The last request counts, and the first
    // one, finishing late, must not add a second character.
    const eng::Task<> first = weapon->LoadCharacter(slow), next = weapon->LoadCharacter(nobody);
    Game.Run(weapon->LoadCharacter(slow));
    Game.Run(first);
    EXPECT_EQ(weapon->WeaponTransform().childCount(), 2) << "the bow, and one character";
}

TEST_F(BattleFixture, AHeldBeamGetsHotterOnTheSameEnemy)
{
    Write("templates/Laser.xml", R"(
<object>
  <ProjectileFocusedLaser m_BeamEmitter="#beam"/>
  <object id="beam"><BeamEmitter m_Model="#beam"/><ModelRenderer/></object>
</object>)");
    auto& hits = Game.Add<SetupAttributeSettings>("Hits");
    auto& interval = Game.Add<SetupAttributeSettings>("Hit Interval");
    auto& ramp = Game.Add<SetupAttributeSettings>("Ramp");
    Write("templates/LaserHero.xml", "<object><FocusedLaserHero m_DrawTime=\"0\"/></object>");
    Common.ActionAttributes.HitCountAttributeId = hits;
    Common.ActionAttributes.HitIntervalAttributeId = interval;
    Common.ActionAttributes.DamageRampAttributeId = ramp;
    auto& attack = AddAttack("Laser", 10);
    attack.Visual = eng::AssetAddress("templates/Laser");
    // Five hits, 0.2 seconds apart, each stronger than the one before by half of the base damage.
    attack.m_Attributes.insert(attack.m_Attributes.end(), {Of(hits, 5), Of(interval, 0.2), Of(ramp, 0.5)});
    BaseEnemySetting& dummy = AddEnemy("Dummy", 1000);
    dummy.AttributeData.Attributes[1].V = 0;
    const EnemyBase& nearest = Spawn(dummy, {0, 0, 5});
    const EnemyBase& next = Spawn(dummy, {0, 0, 10});
    SpawnUnit(AddUnit("Grinder", "templates/LaserHero", attack), {0, 4, 0});
    Advance(1.8); // 5 strikes from 0.3 s on, then it rests
    // The ramp gives 10, 15 and 20, then stays at twice the base: 85 in all, so 915 is left.
    EXPECT_EQ(nearest.GetCurrentHealth(), 1000 - 10 - 15 - 20 - 20 - 20) << "up to twice as hot";
    EXPECT_EQ(next.GetCurrentHealth(), 1000) << "the beam ends at its target";
}

} // namespace
} // namespace Corvane
