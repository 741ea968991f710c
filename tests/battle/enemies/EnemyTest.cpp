/*
 * Tests what enemies of different kinds have in common: failures in their own code, buffs,
 * shields, reuse from the pool, how they stand beside each other and how their blows sound. The
 * tests add settings to the EnemyKinds fixture, spawn enemies from them, advance the battle by
 * seconds and then look at positions, health or counters. A grunt walks towards smaller z at 2
 * units a second, which is what most of the expected positions rest on. Buffs extends the fixture
 * with a few ready-made buffs.
 */
#include "Reports.h"
#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/attributes/BonusAttributeSetting.h"
#include "abilities/buffs/BuffSetting.h"
#include "battle/agents/enemies/EnemyStates.h"
#include "battle/effects/Particle.h"
#include "battle/effects/ParticleManager.h"
#include "battle/effects/ParticleSetting.h"
#include "battle/enemies/EnemyKinds.h"

namespace Corvane {
namespace {

using eng::Vec3;

enum class Moment { Never, Spawn, Update, Hit, Death };
// Shared by all ClumsyEnemy instances. A test arms it just before the step that is to fail and
// must set it back to Never, or later spawns and updates would throw as well.
Moment s_Fault = Moment::Never;

void FailAt(Moment moment)
{
    if (s_Fault == moment)
        throw eng::Error(eng::ErrorKind::InvalidState, "it has tripped");
}

// An enemy that throws at the chosen moment. Its Spawn lets the base class finish first, so the
// failure hits an enemy that has already been set up and has to be taken back.
class ClumsyEnemy final : public EnemyBase {
    DESCRIBED(ClumsyEnemy, EnemyBase)
    void Spawn(Vec3 worldPosition, AgentService& owner, int spawnIndex) override
    {
        EnemyBase::Spawn(worldPosition, owner, spawnIndex);
        FailAt(Moment::Spawn);
    }
    void CreateEnemyStates(EnemyStateMachine& states) override { states.Add<EnemyStateWalk>(*this); }
    void OnUpdateInternal(float) override { FailAt(Moment::Update); }
    void OnHit(bool) override { FailAt(Moment::Hit); }
};

TEST_F(EnemyKinds, OnlyWhoFailsLeaves)
{
    const BaseEnemySetting& clumsy = AddKind("ClumsyEnemy");
    const BaseEnemySetting& grunt = AddEnemy("Grunt");
    for (const Moment moment : {Moment::Spawn, Moment::Update, Moment::Hit}) {
        SCOPED_TRACE(static_cast<int>(moment));
        EnemyBase& before = Spawn(grunt, {-3, 0, 30});
        // The instance is allocated while nothing is armed, so that only the spawn itself, an
        // update or a hit can trip.
        Game.Run(Agents().AllocateEnemy(clumsy));
        s_Fault = moment;
        const Reports reports;
        EnemyBase* enemy = Agents().SpawnEnemy(clumsy, {0, 0, 30});
        // Only a failing Spawn yields null. In the other two rounds the enemy arrives and fails
        // later, during the strike or the advance.
        EXPECT_EQ(enemy == nullptr, moment == Moment::Spawn);
        EnemyBase& after = Spawn(grunt, {3, 0, 30});
        if (moment == Moment::Hit)
            Strike(before, *enemy);
        Advance(1);
        s_Fault = Moment::Never;

        // The grunts spawned before and after the clumsy one are left. Both have walked from 30 to
        // 28 in that second, so the failure has not held up the others' updates.
        EXPECT_EQ(Agents().ActiveEnemies().size(), 2u);
        EXPECT_NEAR(before.GetPosition().z, 28, 0.1);
        EXPECT_NEAR(after.GetPosition().z, 28, 0.1);
        const size_t first = reports.text().find("it has tripped");
        ASSERT_NE(first, std::string::npos);
        // The second search starts one character after the first find. Without its removal the
        // enemy would fail again in each update and be reported each time.
        EXPECT_EQ(reports.text().find("it has tripped", first + 1), std::string::npos) << "told once";
        Agents().ResetEnemiesOnly();
    }
}

struct Buffs : EnemyKinds {
    const BuffSetting& Add(const char* name, BuffActionType action)
    {
        auto& buff = Game.Add<BuffSetting>(name);
        buff.m_ActionType = action;
        return buff;
    }
    static IBuffActionListener& On(EnemyBase& enemy) { return enemy.BuffBehaviour(); }

    // These initialisers call Add, which needs Game. That works because the base fixture is
    // constructed before the members of this struct.
    const BuffSetting& Mud = Add("Mud", BuffActionType::SlowDown);
    const BuffSetting& Tar = Add("Tar", BuffActionType::SlowDown);
    const BuffSetting& Ice = Add("Ice", BuffActionType::Freeze);
    const BuffSetting& Snare = Add("Snare", BuffActionType::Root);
    const BuffSetting& Push = Add("Push", BuffActionType::KnockBack);
};

TEST_F(Buffs, SlowAndFreezeUntilTheLastHasEnded)
{
    struct Step {
        const char* Why;
        const BuffSetting& Buff;
        std::optional<float> Power; // none: it ends
        float Speed; // share of the normal one
    };
    // The steps build on each other, so their order matters. Mud sets the speed to 0.7 and Tar,
    // though stronger, leaves it there until both have ended. A power of 1.5 stops at 0 and
    // doesn't turn the enemy round. In the last three, Mud starts under ice and has no effect even
    // after the ice has gone.
    const Step steps[] = {
        {"a third slower", Mud, 0.3f, 0.7f},
        {"a stronger one changes nothing", Tar, 0.6f, 0.7f},
        {"frozen", Ice, 1, 0},
        {"frozen, one of two slow ones ends", Mud, {}, 0},
        {"still slow", Ice, {}, 0.7f},
        {"free", Tar, {}, 1},
        {"more than all of its speed", Tar, 1.5f, 0},
        {"free again", Tar, {}, 1},
        {"held", Snare, 1, 0},
        {"let go", Snare, {}, 1},
        {"frozen first", Ice, 1, 0},
        {"slowed while frozen", Mud, 0.5f, 0},
        {"by design that slowness never comes", Ice, {}, 1},
    };
    EnemyBase& enemy = Spawn(AddEnemy("Grunt"), {0, 0, 40});
    for (const Step& step : steps) {
        SCOPED_TRACE(step.Why);
        if (step.Power)
            On(enemy).StartBuffAction(step.Buff, *step.Power, {});
        else
            On(enemy).EndBuffAction(step.Buff);
        EXPECT_FLOAT_EQ(enemy.MoveSpeedMultiplier(), step.Speed);
        const float before = enemy.GetPosition().z;
        Advance(0.5);
        // Half a second at full speed is 1 unit, so the share of the speed is also the distance:
        // 0.7 units when slowed by 0.3, none when frozen.
        EXPECT_NEAR(before - enemy.GetPosition().z, 1 * step.Speed, 0.05);
    }
}

TEST_F(Buffs, SomeAreSeenWithEachOfTheirTicks)
{
    Write("templates/Flame.xml", "<object><Particle/><ParticleEffect/></object>");
    auto& flame = Game.Add<ParticleSetting>("Flame");
    flame.Template = eng::AssetAddress("templates/Flame");
    flame.CacheAllocationCount = 1;
    auto& burning = Game.Add<BuffSetting>("Burning");
    burning.m_ActionType = BuffActionType::HitParticle;
    burning.EffectId = flame;
    EnemyBase& enemy = Spawn(AddEnemy("Grunt"), {0, 0, 40});
    // One flame is allocated beforehand. The check after StartBuffAction shows that this waiting
    // instance doesn't count as seen, and that starting the buff alone shows nothing.
    Game.Run(Service<ParticleManager>().Allocate({flame}));
    const auto isSeen = [] {
        std::vector<Particle*> seen;
        for (const eng::Object* root : eng::Scenes::current().active().roots())
            root->below(seen);
        return !seen.empty();
    };
    On(enemy).StartBuffAction(burning, 1, {});
    EXPECT_FALSE(isSeen());
    On(enemy).HitBuffAction(burning);
    EXPECT_TRUE(isSeen());
}

// The push carries the enemy from x = 8 to about 9 in 0.1 s and stops at the edge, x = 10. Ice
// that starts in mid-flight takes hold when the push is over: the multiplier stays above 0 until
// then and is 0 afterwards. As it neither walks while flying nor while frozen, z remains what it
// was before the push.
TEST_F(Buffs, PushesComeBeforeIceAndEndAtTheEdge)
{
    EnemyBase& enemy = Spawn(AddEnemy("Grunt"), {8, 0, 30});
    Advance(0.04);
    const float z = enemy.GetPosition().z;
    On(enemy).StartBuffAction(Push, 4, {{}, {1, 0, 0}});
    Advance(0.1);
    On(enemy).StartBuffAction(Ice, 1, {});
    EXPECT_GT(enemy.MoveSpeedMultiplier(), 0) << "it still flies";
    EXPECT_NEAR(enemy.GetPosition().x, 9, 0.2);
    Advance(0.14);
    EXPECT_FLOAT_EQ(enemy.GetPosition().x, 10);
    EXPECT_EQ(enemy.MoveSpeedMultiplier(), 0);
    Advance(1);
    EXPECT_NEAR(enemy.GetPosition().z, z, 0.05);
}

// At 58 the enemy is still beyond the end of the field. Holding a push to the field's limits must
// not snap it to 50, so z may hardly change at all.
TEST_F(Buffs, PushesNeverDrawInWhoIsStillEntering)
{
    EnemyBase& enemy = Spawn(AddEnemy("Grunt"), {0, 0, 58}); // the field ends at 50
    Advance(0.04);
    const float z = enemy.GetPosition().z;
    On(enemy).StartBuffAction(Push, 4, {{}, {0, 0, 1}});
    Advance(0.24);
    EXPECT_NEAR(enemy.GetPosition().z, z, 0.2);
}

TEST_F(Buffs, PushesTowardsTheWallEndBeforeIt)
{
    EnemyBase& enemy = Spawn(AddEnemy("Grunt"), {0, 0, 3});
    Advance(0.04);
    On(enemy).StartBuffAction(Push, 4, {{}, {0, 0, -1}});
    Advance(0.24);
    EXPECT_NEAR(enemy.GetPosition().z, 1, 0.01);
}

// Left alone it would walk the 29 units to the wall in about 15 s. With a push back every second
// it gets 60 s and must have arrived by then.
TEST_F(Buffs, PushesHoldNobodyOffForever)
{
    EnemyBase& enemy = Spawn(AddEnemy("Grunt"), {0, 0, 30});
    for (int second = 0; second < 60; ++second) {
        On(enemy).StartBuffAction(Push, 4, {{}, {0, 0, 1}});
        Advance(1);
    }
    EXPECT_TRUE(enemy.IsInDistanceToAttack());
}

// The shield of 20 takes 15, and the next blow of 10 breaks the 5 that are left. The other 5
// points are lost, so health stays at 30. Later only the enemy that still had its shield charges
// at 4; the one whose shield was broken keeps walking at 2.
TEST_F(EnemyKinds, ShieldsGoFirstAndFallNearTheWall)
{
    auto& chargeSpeed = Game.Add<SetupAttributeSettings>("Charge Speed");
    Common.EnemyAttackMoveSpeedAttributeId = chargeSpeed;
    BaseEnemySetting& guard = AddEnemy("Guard");
    GiveShield(guard, 20);
    guard.AttributeData.Attributes.push_back(Of(chargeSpeed, 4));
    EnemyBase& hurt = Spawn(guard, {4, 0, 8});
    EnemyBase& whole = Spawn(guard, {0, 0, 8});
    Hurt(hurt, 15);
    EXPECT_TRUE(hurt.HasDefense());
    Hurt(hurt, 10);
    EXPECT_FALSE(hurt.HasDefense());
    EXPECT_EQ(hurt.GetCurrentHealth(), 30) << "what a shield can't hold is lost with it";
    Advance(2.3); // 3.5 units before the wall
    EXPECT_FALSE(whole.HasDefense()) << "it drops the shield to charge";
    EXPECT_EQ(whole.GetVelocity().z, -4);
    EXPECT_EQ(hurt.GetVelocity().z, -2);
}

TEST_F(EnemyKinds, MudSlowsThoseWhoDroppedTheirShieldsToo)
{
    auto& mud = Game.Add<BonusMultiplyAttributeSetting>("Mud");
    auto& chargeSpeed = Game.Add<SetupAttributeSettings>("Charge Speed");
    chargeSpeed.m_Effects = {mud};
    Common.EnemyAttackMoveSpeedAttributeId = chargeSpeed;
    BaseEnemySetting& guard = AddEnemy("Guard");
    GiveShield(guard, 20);
    guard.AttributeData.Attributes.push_back(Of(chargeSpeed, 4));
    // Spawned and sent back at once, so that the spawn below reuses this instance. The card is
    // registered in between, and the reused enemy must take its effect into account.
    Spawn(guard, {0, 0, 8}).Despawn();

    AttributeProvider card;
    // The provider is bound to the guard's own id. Its -0.5 on Mud halves the charge speed, 4 * (1
    // - 0.5) = 2.
    card.Initialize(AttributeGroupId{guard.GetGuid()});
    card.AddPower(mud, -0.5);
    Service<AttributeSystemService>().RegisterProvider(card);
    const EnemyBase& again = Spawn(guard, {0, 0, 8}); // out of the pool
    Advance(2.3);
    EXPECT_EQ(again.GetVelocity().z, -2);
    // The card is a local variable and must not stay registered once the test returns.
    Service<AttributeSystemService>().UnRegisterProvider(card);
}

// Aside is an offset for display that leaves GetPosition alone. Neighbours may overlap a little,
// as 0.7 between centres is less than their width of 0.85. The flyer shares the place but not the
// ground, so it isn't moved.
TEST_F(EnemyKinds, WhoStandInOnePlaceAreSeenBesideEachOther)
{
    const BaseEnemySetting& grunt = AddEnemy("Grunt");
    BaseEnemySetting& flyer = AddEnemy("Flyer");
    flyer.GroundLevel = TargetGroundLevelType::Flying;
    const Vec3 place(0, 0, 40);
    std::vector<EnemyBase*> row;
    for (const float x : {0.f, 0.f, 0.5f, 1.f}) // they are 0.85 wide
        row.push_back(&Spawn(grunt, place + Vec3(x, 0, 0)));
    const EnemyBase& above = Spawn(flyer, place);
    Advance(3);
    for (const EnemyBase* one : row) {
        EXPECT_EQ(one->GetPosition().z, row[0]->GetPosition().z) << "shots find it where it was";
        EXPECT_LT(glm::length(one->Aside()), 0.91f);
        for (const EnemyBase* other : row)
            EXPECT_TRUE(one == other
                || glm::distance(one->GetPosition() + one->Aside(), other->GetPosition() + other->Aside())
                    > 0.7f);
    }
    EXPECT_EQ(above.Aside(), Vec3(0));

    const float before = glm::length(row[0]->Aside());
    for (size_t i = 1; i < row.size(); ++i)
        Hurt(*row[i], 1000);
    Advance(2);
    EXPECT_LT(glm::length(row[0]->Aside()), before) << "there is room again";
}

TEST_F(EnemyKinds, EachBlowAtTheWallSoundsOnce)
{
    struct Case {
        const char *Enemy, *Shot;
    };
    constexpr Case Cases[] = {
        {"SimpleEnemy", "ArrowProjectile"}, // which it doesn't shoot: it strikes
        {"ArcherEnemy", "ArrowProjectile"},
        {"CatapultEnemy", "CatapultProjectile"},
        {"SpawnerEnemy", "LaserProjectile"},
    };
    constexpr double Later = 30; // seconds: each attacks once
    const AudioActionSettingsId sound{eng::Guid::random()};
    // The archers' common hit sound and the sound of each attack are the same here. If a blow
    // played both, the counter would rise by 2.
    Common.ArcherHitAudio = sound;
    std::vector<const BaseEnemySetting*> kinds;
    for (const Case& c : Cases) {
        ProjectileAttackActionSetting& attack = AddShot((std::string(c.Enemy) + " Shot").c_str(), c.Shot);
        attack.HitSound = sound;
        attack.m_Attributes.push_back(Of(Cooldown, Later));
        BaseEnemySetting& enemy = AddKind(c.Enemy);
        enemy.AttackActionId = attack;
        enemy.AttributeData.Attributes.back() = Of(Cooldown, Later);
        kinds.push_back(&enemy);
    }
    // All kinds have to be registered before the first call of Agents.
    Agents(); // the battle begins
    for (size_t i = 0; i < kinds.size(); ++i) {
        SCOPED_TRACE(Cases[i].Enemy);
        const int64_t health = Wall().GetCurrentHealth();
        const uint32_t heard = Sounds.Played;
        Spawn(*kinds[i], {0, 0, 1});
        Advance(2);
        EXPECT_EQ(health - Wall().GetCurrentHealth(), 10);
        EXPECT_EQ(Sounds.Played - heard, 1u);
        Agents().ResetEnemiesOnly();
    }
}

} // namespace
} // namespace Corvane
