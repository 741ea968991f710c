/*
 * Tests enemies that act close to the wall or by their own death: a gong, kamikazes, kegs, eggs,
 * dancers and rams. Most tests build their kinds in the EnemyKinds fixture with round numbers and
 * compare the health of the wall, the neighbours and the count of kills at chosen times. The last
 * one uses the real ram in a TestRange, since it looks at the effects in its template.
 */
#include "battle/TestRange.h"
#include "battle/enemies/EnemyKinds.h"
#include "engine/render/ParticleEffect.h"

namespace Corvane {
namespace {

using eng::Vec3;

TEST_F(EnemyKinds, ABrokenGongMendsTheShieldsAroundIt)
{
    ProjectileAttackActionSetting& beat = Game.Add<ProjectileAttackActionSetting>("Beat");
    beat.m_Attributes = {Of(Mend, 0.5), Of(Range, 5)};
    // Mend is pointed at the shield, so the gong restores half of a shield's full strength: 0.5 *
    // 40 = 20. Its range of 5 takes in the guards 3 units away but not the one at 8.
    Mend.TargetResource = Shield;
    BaseEnemySetting& gong = AddKind("DefenseRechargerEnemy");
    gong.HealAttackActionId = beat;
    GiveShield(gong, 20);
    BaseEnemySetting& guard = AddEnemy("Guard");
    GiveShield(guard, 40);

    EnemyBase& bearer = Spawn(gong, {0, 0, 30});
    EnemyBase& hurt = Spawn(guard, {3, 0, 30});
    EnemyBase& unshielded = Spawn(guard, {-3, 0, 30});
    EnemyBase& farAway = Spawn(guard, {8, 0, 30});
    Advance(0.1);
    Hurt(hurt, 30);
    Hurt(farAway, 30);
    Hurt(unshielded, 40);
    // 19 of 20 leave the gong one point of shield, and nobody is mended yet. The next single point
    // breaks it and sets off the mending.
    Hurt(bearer, 19);
    EXPECT_EQ(hurt.GetCurrentDefense(), 10) << "the gong still holds";
    Hurt(bearer, 1);
    EXPECT_EQ(hurt.GetCurrentDefense(), 10 + 20);
    EXPECT_EQ(farAway.GetCurrentDefense(), 10);
    EXPECT_EQ(unshielded.GetCurrentDefense(), 0) << "what has broken stays broken";
}

TEST_F(EnemyKinds, SomeStrikeOnceAndAreGone)
{
    EnemyBase& daredevil = Spawn(AddKind("KamikazeEnemy"), {0, 0, 1});
    Advance(0.9);
    EXPECT_EQ(Wall().GetCurrentHealth(), 1000);
    EXPECT_FALSE(daredevil.IsDeadOrInCache());
    Advance(0.2);
    EXPECT_EQ(Wall().GetCurrentHealth(), 995);
    EXPECT_TRUE(Agents().ActiveEnemies().empty()) << "no body is left";
    // Ending itself counts as a kill here, unlike the hatching of an egg.
    EXPECT_EQ(Kills, 1);
    Advance(3);
    EXPECT_EQ(Wall().GetCurrentHealth(), 995);
}

TEST_F(EnemyKinds, ExplosionsHurtTheOthers)
{
    ProjectileAttackActionSetting& blast = Game.Add<ProjectileAttackActionSetting>("Blast");
    blast.m_Attributes = {Of(Damage, 10), Of(Range, 3), Of(Delay, 0.2)};
    BaseEnemySetting& keg = AddKind("ExplodingEnemy");
    keg.Attack2ActionId = blast;
    struct Case {
        const char* Why;
        float Z;
        double Wound;
        int LostNearby, LostByWall;
    };
    // The near grunt is about 2.2 units away, within the range of 3, and the other about 8. At the
    // wall two blasts of 10 cost the near one 20, while the wall loses just the 5 of the strike:
    // blasts don't hurt it.
    const Case cases[] = {
        {"killed on its way", 20, 30, 10, 0},
        {"at the wall it explodes as it strikes and as it dies", 1, 0, 20, 5},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        EnemyBase& bomb = Spawn(keg, {0, 0, c.Z});
        EnemyBase& near = Spawn(AddEnemy("Grunt", 100), {2, 0, c.Z + 1});
        EnemyBase& farAway = Spawn(AddEnemy("Other", 100), {8, 0, c.Z + 1});
        Advance(0.04);
        if (c.Wound > 0)
            Hurt(bomb, c.Wound);
        // Only 0.06 s have passed since the wound, less than the delay of 0.2 s, so the blast
        // can't have landed yet.
        Advance(0.06);
        EXPECT_EQ(near.GetCurrentHealth(), 100) << "the blast needs a moment";
        Advance(0.8);
        EXPECT_EQ(near.GetCurrentHealth(), 100 - c.LostNearby);
        EXPECT_EQ(farAway.GetCurrentHealth(), 100);
        EXPECT_EQ(Wall().GetCurrentHealth(), 1000 - c.LostByWall);
        Agents().ResetEnemiesOnly();
    }
    EXPECT_EQ(Kills, 2);
}

TEST_F(EnemyKinds, WhoExplodesAtTheWallWasShotByNobody)
{
    BaseEnemySetting& keg = AddKind("ExplodingEnemy");
    EnemyBase& shooter = Spawn(AddEnemy("Shooter"), {8, 0, 40});
    EnemyBase* bomb = &Spawn(keg, {0, 0, 20});
    Advance(0.04);
    for (int hit = 0; hit < 6; ++hit)
        Strike(shooter, *bomb);
    Advance(3);
    EXPECT_NE(LastKiller, 0);
    // The first life ended by the shooter's hand, which LastKiller shows. The reused instance is
    // only scratched by the same shooter and then dies of its own explosion, so neither the former
    // life nor the scratch may name a killer.
    bomb = &Spawn(keg, {0, 0, 1}); // the same one, out of its pool
    Advance(0.04);
    Strike(shooter, *bomb); // a scratch
    Advance(2);
    EXPECT_EQ(Kills, 2);
    EXPECT_EQ(LastKiller, 0);
}

TEST_F(EnemyKinds, EggsHatchUnlessTheyAreCracked)
{
    BaseEnemySetting& egg = AddKind("EggEnemy");
    // The cooldown is the time until it hatches. At 3.9 s the whole egg is still alone, at 4.1 s
    // three hivelings have joined it, and a second later the empty shell is gone.
    egg.AttributeData.Attributes.back() = Of(Cooldown, 4);
    egg.SpawningOtherEnemiesEvent.EnemyToSpawn = AddEnemy("Hiveling");
    egg.SpawningOtherEnemiesEvent.EnemyCount = 3;
    Spawn(egg, {3, 0, 20});
    EnemyBase& far = Spawn(egg, {-3, 0, 49});
    EXPECT_LE(far.GetPosition().z, 34) << "within reach";
    Hurt(far, 30);
    Advance(3.9);
    EXPECT_EQ(Kills, 1) << "the cracked one";
    ASSERT_EQ(Agents().ActiveEnemies().size(), 1u);
    Advance(0.2);
    EXPECT_EQ(Agents().ActiveEnemies().size(), 4u) << "the shell is still there";
    Advance(1);
    ASSERT_EQ(Agents().ActiveEnemies().size(), 3u);
    for (const eng::Handle<EnemyBase>& enemy : Agents().ActiveEnemies())
        EXPECT_EQ(enemy->GetPosition().x, 3);
    EXPECT_EQ(Kills, 1) << "hatching is no kill";
}

TEST_F(EnemyKinds, DancersSwingBesideTheirWay)
{
    // To the side and back once in 4 s, 2 units wide.
    const BaseEnemySetting& jester = AddKind("DodgerEnemy", 30,
        R"(m_WalkCurveSide="Left" m_WalkCurveFrequencyRange="0.25 0.25" m_WalkCurveAmplitudeRange="2 2")",
        R"(<m_WalkCurve postWrapMode="Loop"><keys><k time="0" value="0"/><k time="0.5" value="1"/>
           <k time="1" value="0"/></keys></m_WalkCurve>)");
    EnemyBase& enemy = Spawn(jester, {5, 0, 13});
    // After half a swing the curve is at its peak: x = 5 - 2 = 3. The walk goes on underneath at 2
    // units a second, so z falls from 13 to about 9.
    Advance(2.02);
    EXPECT_NEAR(enemy.GetPosition().x, 3, 0.05);
    EXPECT_NEAR(enemy.GetPosition().z, 9, 0.1);
    Advance(2);
    EXPECT_NEAR(enemy.GetPosition().x, 5, 0.05);
    enemy.MoveAgent({5, 0, 20});
    Advance(0.1);
    EXPECT_NEAR(enemy.GetPosition().z, 20, 0.3) << "from there on it dances again";
    enemy.MoveAgent({5, 0, 1});
    Advance(0.1);
    EXPECT_NEAR(enemy.GetForward().z, -1, 0.001) << "it strikes straight ahead";
}

TEST_F(EnemyKinds, ARamStrikesHarderTheFasterItCame)
{
    auto& force = Game.Add<SetupAttributeSettings>("Force");
    const std::string fields
        = "m_AccelerationDamageMultiplierAttributeId=\"" + AttributeSettingId(force).toText() + "\"";
    BaseEnemySetting& ram = AddKind("AcceleratingEnemy", 10000, fields,
        R"(<m_AccelerationCurve><keys><k time="0" value="0" outTangent="1"/>
           <k time="1" value="1" inTangent="1"/></keys></m_AccelerationCurve>)");
    // AddKind makes the attack itself, so its attributes are replaced through the setting: 10
    // damage, and a factor of 3 for a ram at full swing.
    auto& hit = const_cast<ProjectileAttackActionSetting&>(
        *eng::as<const ProjectileAttackActionSetting>(ram.AttackActionId.GetSettings()));
    hit.m_Attributes = {Of(Damage, 10), Of(force, 3)};

    EnemyBase& enemy = Spawn(ram, {2, 0, 31});
    EnemyBase& rival = Spawn(AddEnemy("Rival"), {8, 0, 45});
    // Steps until the wall loses health and returns the loss. The callback runs before each step,
    // so it can act on the ram on its way. The limit of 2000 frames, 40 s, ends the loop if it
    // never strikes; the result is then 0.
    const auto runUntilItStrikes = [&](const auto& onTheWay) {
        const int64_t before = Wall().GetCurrentHealth();
        for (int frame = 0; frame < 2000 && Wall().GetCurrentHealth() == before; ++frame) {
            onTheWay();
            Advance(0.02);
        }
        return before - Wall().GetCurrentHealth();
    };
    EXPECT_NEAR(runUntilItStrikes([] { }), 10 * 3, 1);
    Advance(1.0);
    EXPECT_NEAR(enemy.GetPosition().z, 1, 0.5);
    for (int frame = 0; frame < 10; ++frame) {
        // Pulled to the very spot where it stands, it must still make its way back to where it
        // started.
        enemy.PullAgent(enemy.GetPosition());
        Advance(0.02);
    }
    EXPECT_GT(enemy.GetPosition().z, 30) << "back where it came from, whatever whirls there";
    // Hit within the last units, it has no room to gain speed again and does the bare 10 without
    // the factor.
    const int64_t slowed = runUntilItStrikes([&] {
        if (enemy.GetPosition().z < 4)
            Strike(rival, enemy);
    });
    EXPECT_NEAR(slowed, 10, 2) << "a hit just before the wall took its swing";

    Advance(1.2);
    bool wasSentBack = false;
    const int64_t sentBack = runUntilItStrikes([&] {
        // The ram is hit and sent back once only. Otherwise it would be moved away each time it
        // came near and never reach the wall.
        if (wasSentBack || enemy.GetPosition().z > 4)
            return;
        Strike(rival, enemy);
        enemy.MoveAgent({2, 0, 31});
        wasSentBack = true;
    });
    EXPECT_TRUE(wasSentBack);
    EXPECT_NEAR(sentBack, 10 * 3, 1) << "it has its whole way again";
}

TEST(Rams, LeaveTheirDustBehindWhenAWhirlTakesThem)
{
    TestRange range;
    range.SpawnEnemy("Ram", {0, 0, 40});
    EnemyBase& ram = *range.Service<AgentService>().ActiveEnemies().front();
    AttributeAgent& attributes = ram.AttackActionAgent().GetAttributeAgent();
    attributes.RegisterAttribute(*Named<AttributeSettingId>("AttributeSystem/Attributes/Max Health"), 10'000);
    // Raising the maximum alone doesn't fill up its health; the reset does.
    attributes.Reset(); // it survives the whirl
    std::vector<eng::ParticleEffect*> effects;
    ram.object().below(effects);
    const auto dust = std::ranges::find(
        effects, "Dust", [](const eng::ParticleEffect* effect) { return effect->object().name(); });
    ASSERT_NE(dust, effects.end());
    // It first has to run fast enough to raise dust, for 20 s at most. Without this wait the last
    // check would also pass for a ram that never had any.
    for (int frame = 0; frame < 1000 && !(*dust)->isPlaying(); ++frame)
        range.Advance(0.02);
    range.Advance(0.5);
    const float before = ram.GetPosition().z;
    range.SpawnUnit("Whirl Gate", {0, 0, before - 1});
    for (int frame = 0; frame < 100 && ram.GetPosition().z <= before; ++frame)
        range.Advance(0.02);
    EXPECT_GT(ram.GetPosition().z, before + 1);
    EXPECT_FALSE((*dust)->isPlaying());
}

} // namespace
} // namespace Corvane
