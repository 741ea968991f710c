/*
 * Tests enemies that act from a distance: archers, catapults, healers, nests, teleporters, orbs
 * and leeches. Each test builds its kinds with the fixture's helpers, mostly with long cooldowns
 * so that one shot can be told from the next, and spawns them at or near their attack distance. It
 * then advances to moments just before and after an event and compares health, positions and the
 * count of kills.
 */
#include "abilities/buffs/BuffSetting.h"
#include "battle/agents/enemies/SpecialEnemySettings.h"
#include "battle/enemies/EnemyKinds.h"

namespace Corvane {
namespace {

using eng::Vec3;

struct RangedKinds : EnemyKinds {
    // Arrows come from a shot setting named after the class, so two archer classes in one test
    // don't share one.
    BaseEnemySetting& AddArcher(const char* enemyClass)
    {
        BaseEnemySetting& archer = AddKind(enemyClass);
        archer.AttackActionId = AddShot((std::string(enemyClass) + " Shot").c_str(), "ArrowProjectile");
        archer.DistanceToAttack = 10;
        return archer;
    }
};

// Archers in one line keep 1.5 units between them: 10, 11.5 and 13. The shade stands in the same
// line but is of another kind, so it neither waits nor is waited for. The one at x = 4 has a line
// of its own and walks up to 10.
TEST_F(RangedKinds, ArchersQueueBehindTheirOwnKind)
{
    const BaseEnemySetting& archer = AddArcher("ArcherEnemy");
    const BaseEnemySetting& shade = AddArcher("HidingArcherEnemy");
    const EnemyBase& first = Spawn(archer, {0, 0, 14});
    const EnemyBase& hiding = Spawn(shade, {0, 0, 16});
    const EnemyBase& second = Spawn(archer, {0, 0, 18});
    const EnemyBase& third = Spawn(archer, {0, 0, 20});
    const EnemyBase& beside = Spawn(archer, {4, 0, 20});
    Advance(6);
    EXPECT_NEAR(first.GetPosition().z, 10, 0.1);
    EXPECT_NEAR(hiding.GetPosition().z, 10, 0.1);
    EXPECT_NEAR(second.GetPosition().z, 11.5, 0.1);
    EXPECT_NEAR(third.GetPosition().z, 13, 0.1);
    EXPECT_NEAR(beside.GetPosition().z, 10, 0.1);
    EXPECT_LT(Wall().GetCurrentHealth(), 1000);
}

TEST_F(RangedKinds, ShadesVanishWhenTheirArrowHasLanded)
{
    struct Case {
        const char* Why;
        float WoundedAt; // seconds; 0: never
        bool IsFrozen, Hides;
    };
    // Drawn at once, shot after 0.2 s, and 10 units at 20 a second: the arrow lands after 0.7 s.
    const Case cases[] = {
        {"nothing holds it", 0, false, true},
        {"a fresh wound", 0.3f, false, false},
        {"frozen", 0, true, false},
    };
    BaseEnemySetting& shade = AddArcher("HidingArcherEnemy");
    shade.AttributeData.Attributes.back() = Of(Cooldown, 30); // one arrow
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        EnemyBase& enemy = Spawn(shade, {0, 0, 10});
        float time = 0;
        // Takes moments since the spawn and advances by the difference, so the times in the cases
        // can be read as they stand.
        const auto advanceTo = [&](float until) {
            Advance(static_cast<double>(until - time));
            time = until;
        };
        advanceTo(0.4f);
        if (c.WoundedAt > 0)
            Hurt(enemy, 1);
        if (c.IsFrozen)
            Freeze(enemy);
        advanceTo(1.2f);
        // Hiding has two sides that must agree: it is no valid target, and a search of the
        // targeting layer around it finds no collider. It isn't dead, though, and must come back.
        EXPECT_EQ(enemy.IsValidTarget(), !c.Hides);
        eng::Collider* found = nullptr;
        EXPECT_EQ(eng::Colliders::current().overlapSphere(
                      enemy.GetPosition(), 2, Common.TargetingLayers.m_EnemyTargetingLayer, {&found, 1}),
            c.Hides ? 0 : 1);
        EXPECT_FALSE(enemy.IsDeadOrInCache());
        advanceTo(6.2f);
        EXPECT_TRUE(enemy.IsValidTarget()) << "5 s later it is back";
        Agents().ResetEnemiesOnly();
    }
}

TEST_F(RangedKinds, CatapultsThrowOverEverybody)
{
    BaseEnemySetting& catapult = AddKind("CatapultEnemy");
    ProjectileAttackActionSetting& stone = AddShot("Stone", "CatapultProjectile", 40);
    catapult.AttackActionId = stone;
    catapult.DistanceToAttack = 20;
    // With 30 s between throws, the loss of 40 can only come from the first stone.
    catapult.AttributeData.Attributes.back() = Of(Cooldown, 30);
    EnemyBase& enemy = Spawn(catapult, {0, 0, 20});
    Advance(1.1); // 20 units at 20 a second
    EXPECT_EQ(Wall().GetCurrentHealth(), 1000);
    Advance(0.4);
    EXPECT_EQ(Wall().GetCurrentHealth(), 960);
    auto& push = Game.Add<BuffSetting>("Push");
    push.m_ActionType = BuffActionType::KnockBack;
    static_cast<IBuffActionListener&>(enemy.BuffBehaviour()).StartBuffAction(push, 5, {{}, {0, 0, 1}});
    Advance(0.5);
    EXPECT_NEAR(enemy.GetPosition().z, 20, 0.1) << "too heavy to be pushed";
}

// The first stone flies at the scarecrow at x = 8, z = 12 and the wall loses nothing. A catapult
// that ignores scarecrows hits for 40. With an offset of 9 the stone comes down beyond the wall
// and misses it again.
TEST_F(RangedKinds, SomeCatapultsThrowPastAScarecrowAndFarther)
{
    struct Scarecrow final : IFakeEnemyTarget {
        Vec3 GetPosition() const override { return {8, 0, 12}; }
    } scarecrow;
    auto& farther = Game.Add<SetupAttributeSettings>("Farther");
    Common.TargetPositionOffsetAttributeId = farther;
    struct Case {
        const char* Why;
        const char* Fields;
        double Farther;
        int Lost;
    };
    const Case cases[] = {
        {"at the scarecrow, far from the wall", "", 0, 0},
        {"it knows a scarecrow", "m_IgnoreFakeTarget=\"true\"", 0, 40},
        {"over the wall", "m_IgnoreFakeTarget=\"true\"", 9, 0},
    };
    std::vector<const BaseEnemySetting*> catapults;
    for (const Case& c : cases) {
        // Each case has different fields in its template, so each needs a name, and with it a
        // template, of its own.
        const std::string name = "Catapult" + std::to_string(catapults.size());
        BaseEnemySetting& catapult = AddEnemy(name.c_str());
        UseClass(catapult, "CatapultEnemy", c.Fields);
        catapult.AttackActionId = AddShot((name + "Shot").c_str(), "CatapultProjectile", 40);
        catapult.DistanceToAttack = 20;
        catapult.AttributeData.Attributes.back() = Of(Cooldown, 30);
        catapult.AttributeData.Attributes.push_back(Of(farther, c.Farther));
        catapults.push_back(&catapult);
    }
    Agents(); // the battle begins
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        const int64_t before = Wall().GetCurrentHealth();
        // The distance between the addresses is the index of the case. It depends on c being a
        // reference into the array, not a copy.
        Spawn(*catapults[static_cast<size_t>(&c - cases)], {0, 0, 20}).FakeTarget = &scarecrow;
        Advance(2.5);
        EXPECT_EQ(before - Wall().GetCurrentHealth(), c.Lost);
        Agents().ResetEnemiesOnly();
    }
}

// The thrower's shot carries an enemy instead of a wound. It lands at the wall within about 1 unit
// of the thrower's x, and can strike without any walk. Killing it must leave Kills at 0.
TEST_F(RangedKinds, BoneThrowersBringOthersToTheWall)
{
    BaseEnemySetting& thrower = AddKind("CatapultEnemy");
    ProjectileAttackActionSetting& coffin = AddShot("Coffin", "UndeadCatapultProjectile");
    coffin.SpawnEnemy = AddEnemy("Passenger");
    thrower.AttackActionId = coffin;
    thrower.DistanceToAttack = 20;
    thrower.AttributeData.Attributes.back() = Of(Cooldown, 30);
    Spawn(thrower, {3, 0, 20});
    Advance(1.5);
    ASSERT_EQ(Agents().ActiveEnemies().size(), 2u) << "loaded with the thrower";
    EnemyBase& passenger = *Agents().ActiveEnemies().back();
    EXPECT_NEAR(passenger.GetPosition().x, 3, 1.06);
    EXPECT_NEAR(passenger.GetPosition().z, 1, 0.1);
    Advance(1);
    EXPECT_EQ(Wall().GetCurrentHealth(), 995) << "it strikes at once";
    Hurt(passenger, 30);
    Advance(0.1);
    EXPECT_EQ(Kills, 0) << "they are endless, so they don't count";
}

// Both healers are within 5 units of the grunt, and each gives 0.2 * 100 = 20 when its cooldown of
// 2 s is over. They heal neither themselves nor each other, and a damaged shield isn't mended
// either.
TEST_F(RangedKinds, HealersHealTheHurtOnly)
{
    BaseEnemySetting& healer = AddKind("HealerEnemy", 100);
    ProjectileAttackActionSetting& heal = Game.Add<ProjectileAttackActionSetting>("Heal");
    heal.m_Attributes = {Of(Mend, 0.2), Of(Range, 5), Of(Cooldown, 2)};
    healer.HealAttackActionId = heal;
    healer.AttackActionId = AddShot("Spark", "ArrowProjectile");
    BaseEnemySetting& guard = AddEnemy("Guard", 100);
    GiveShield(guard, 10);
    EnemyBase& first = Spawn(healer, {0, 0, 30});
    EnemyBase& second = Spawn(healer, {2, 0, 30});
    EnemyBase& grunt = Spawn(AddEnemy("Grunt", 100), {-2, 0, 30});
    EnemyBase& shielded = Spawn(guard, {0, 0, 32});
    for (EnemyBase* enemy : {&first, &second, &grunt})
        Hurt(*enemy, 50);
    Hurt(shielded, 5);
    Advance(1.9);
    EXPECT_EQ(grunt.GetCurrentHealth(), 50);
    Advance(0.3);
    EXPECT_EQ(grunt.GetCurrentHealth(), 50 + 20 + 20) << "from both";
    EXPECT_EQ(first.GetCurrentHealth(), 50);
    EXPECT_EQ(second.GetCurrentHealth(), 50);
    EXPECT_EQ(shielded.GetCurrentDefense(), 5);
}

TEST_F(RangedKinds, NestsBringSwarmsAndBurnTheWall)
{
    BaseEnemySetting& nest = AddKind("SpawnerEnemy", 100);
    ProjectileAttackActionSetting& ray = AddShot("Ray", "LaserProjectile", 7);
    // Three hits of 7, half a second apart, take the wall from 1000 to 993, 986 and 979. The
    // cooldown of 10 s keeps a second ray out of the checks.
    ray.m_Attributes = {Of(Damage, 7), Of(Hits, 3), Of(HitInterval, 0.5), Of(Cooldown, 10)};
    nest.AttackActionId = ray;
    nest.DistanceToAttack = 10;
    nest.SpawningOtherEnemiesEvent.EnemyToSpawn = AddEnemy("Hiveling");
    nest.SpawningOtherEnemiesEvent.EnemyCount = 2;
    nest.SpawningOtherEnemiesEvent.SpawnRadius = 4;
    nest.SpawningOtherEnemiesEvent.SpawnCooldown = 3;
    // So close to the side, a spawn radius of 4 would reach x = -13. The hivelings must still
    // appear inside the field, at -10 or more.
    EnemyBase& enemy = Spawn(nest, {-9, 0, 10});
    Advance(0.2);
    EXPECT_EQ(Wall().GetCurrentHealth(), 993);
    Advance(0.5);
    EXPECT_EQ(Wall().GetCurrentHealth(), 986);
    Advance(2);
    EXPECT_EQ(Wall().GetCurrentHealth(), 979) << "three hits, no more";
    Advance(0.5);
    ASSERT_EQ(Agents().ActiveEnemies().size(), 3u);
    for (const eng::Handle<EnemyBase>& one : Agents().ActiveEnemies())
        EXPECT_GE(one->GetPosition().x, -10) << "inside the field";
    Hurt(*Agents().ActiveEnemies().back(), 30);
    Advance(7);
    // The hiveling that was killed doesn't count. Only the nest does, further down.
    EXPECT_EQ(Kills, 0);
    Hurt(enemy, 100);
    Advance(0.1);
    EXPECT_EQ(Kills, 1);
}

// Every enemy walks 4 units in the first 2 s. The known kind is then carried 8 further, to 18, and
// a kind without an entry in the list just walks on to 26. A distance of 100 would end far behind
// the wall and is cut off at 0.99.
TEST_F(RangedKinds, RiftsCarryOthersForward)
{
    auto& dancer = Game.Add<TeleporterEnemySetting>("Dancer");
    static_cast<BaseEnemySetting&>(dancer).AttributeData = AddEnemy("Model").AttributeData;
    UseClass(dancer, "TeleporterEnemy");
    dancer.AttackActionId = AddShot("Shard", "ArrowProjectile");
    dancer.AllocateCount = 1;
    dancer.TeleportRadius = 6;
    dancer.TeleportCooldown = 2;
    const BaseEnemySetting& known = AddEnemy("Known");
    const BaseEnemySetting& unknown = AddEnemy("Unknown");
    const BaseEnemySetting& far = AddEnemy("Far");
    dancer.TeleportDistancePerEnemy.resize(2);
    dancer.TeleportDistancePerEnemy[0].EnemyId = known;
    dancer.TeleportDistancePerEnemy[0].Distance = 8;
    dancer.TeleportDistancePerEnemy[1].EnemyId = far;
    dancer.TeleportDistancePerEnemy[1].Distance = 100;
    Spawn(dancer, {0, 0, 30});
    EnemyBase& moved = Spawn(known, {2, 0, 30});
    EnemyBase& left = Spawn(unknown, {-2, 0, 30});
    EnemyBase& leaps = Spawn(far, {0, 0, 32});
    Advance(2.1); // all walk 2 units a second
    EXPECT_NEAR(moved.GetPosition().z, 30 - 4 - 8, 0.3);
    EXPECT_NEAR(left.GetPosition().z, 30 - 4, 0.3);
    EXPECT_NEAR(leaps.GetPosition().z, 0.99, 0.01) << "never into the wall";
}

TEST_F(RangedKinds, OrbsLiveAsLongAsTheirRing)
{
    Write("templates/Beam.xml", R"(<object id="ray"><ModelRenderer/><BeamEmitter m_Model="#ray"/></object>)");
    auto& monk = Game.Add<OrbChannelerEnemySetting>("Monk");
    monk.AttributeData = AddEnemy("Model").AttributeData;
    monk.m_BeamEmitterTemplate = eng::AssetAddress("templates/Beam");
    monk.AllocateCount = 4;
    UseClass(monk, "OrbChannelerEnemy", R"(m_BeamRoot="#muzzle")");
    BaseEnemySetting& orb = AddKind("OrbEnemy", 1, R"(m_OrbTransform="#muzzle")");
    ProjectileAttackActionSetting& flare = AddShot("Flare", "ArrowProjectile", 50);
    flare.m_Attributes.push_back(Of(Cooldown, 2));
    orb.AttackActionId = flare;
    orb.DistanceToAttack = 10;
    orb.SpawningOtherEnemiesEvent.EnemyToSpawn = monk;
    // Four monks at a radius of 2 stand a quarter turn apart, starting on the side of positive x.
    // The ring below lists them in the order in which they are spawned.
    orb.SpawningOtherEnemiesEvent.EnemyCount = 4;
    orb.SpawningOtherEnemiesEvent.SpawnRadius = 2;

    EnemyBase& carrier = Spawn(orb, {0, 0, 10});
    Advance(0.1);
    ASSERT_EQ(Agents().ActiveEnemies().size(), 5u);
    const Vec3 ring[] = {{2, 0, 10}, {0, 0, 12}, {-2, 0, 10}, {0, 0, 8}};
    std::vector<EnemyBase*> monks;
    for (size_t i = 0; i < 4; ++i) {
        // The orb comes first in the list of active enemies, so its monks begin at index 1.
        monks.push_back(Agents().ActiveEnemies()[i + 1].get());
        EXPECT_LT(glm::distance(monks[i]->GetPosition(), ring[i]), 0.05f) << "they keep their places";
    }
    Strike(Spawn(AddEnemy("Rival"), {8, 0, 49}), carrier);
    // It has a health of 1, yet neither the strike nor these 100 points end it while its monks
    // live. That it fires afterwards proves it.
    Hurt(carrier, 100);
    Advance(3.8); // 2 s to charge, 1 s until it fires, and half a second of flight
    EXPECT_EQ(Wall().GetCurrentHealth(), 950);
    Advance(2.4); // 4 s after it began to fire it charges again
    // One monk fewer makes the next charge slower. The second flare is therefore still out at the
    // first check and lands within the second after it.
    Hurt(*monks[0], 100);
    Advance(4.4); // 2 s more with one less
    EXPECT_EQ(Wall().GetCurrentHealth(), 950);
    Advance(1);
    EXPECT_EQ(Wall().GetCurrentHealth(), 900);
    // The first monk is already dead and is hurt again here. It must not count twice: the four
    // monks make four kills, and the orb that falls with them adds none.
    for (EnemyBase* one : monks)
        Hurt(*one, 100);
    Advance(0.1);
    EXPECT_TRUE(carrier.IsDeadOrInCache());
    EXPECT_EQ(Kills, 4) << "the orb is none";
}

// At 75 of 100 it drains 10 a second: 85, 95, then only 5 more up to the full 100. Each of the
// three drains also costs the wall 5, the last one too, and after that it stops, as the 4 s
// without another loss show.
TEST_F(RangedKinds, LeechesLiveOnTheirWounds)
{
    BaseEnemySetting& leech = AddEnemy("Leech", 100);
    UseClass(leech, "SimpleEnemy");
    // The template sets the LifeDrainAbility beside the enemy on the same object. The draw attack
    // it uses is the leech's second one.
    Write("templates/Leech.xml",
        R"(<object id="self" layer="Enemies"><SimpleEnemy/><LifeDrainAbility/></object>)");
    ProjectileAttackActionSetting& draw = AddShot("Draw", "ArrowProjectile", 0.5);
    // The shot is aimed at a given position and not at a target it looks for itself.
    draw.TargetModuleType = TargetingModuleType::ManualOnPosition;
    leech.Attack2ActionId = draw;
    EnemyBase& enemy = Spawn(leech, {0, 0, 40});
    Advance(3);
    EXPECT_EQ(Wall().GetCurrentHealth(), 1000) << "unhurt";
    Hurt(enemy, 25);
    Advance(0.1);
    EXPECT_EQ(enemy.GetCurrentHealth(), 85);
    Advance(1);
    EXPECT_EQ(enemy.GetCurrentHealth(), 95);
    Advance(1);
    EXPECT_EQ(enemy.GetCurrentHealth(), 100);
    Advance(4);
    EXPECT_EQ(Wall().GetCurrentHealth(), 1000 - 3 * 5) << "half of 10 for each";
}

} // namespace
} // namespace Corvane
