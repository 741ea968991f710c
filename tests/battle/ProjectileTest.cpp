/*
 * Fires projectiles at dummies and checks who is hit, how often, and which template is shown. The
 * tests write templates as small assets, set the figures of a shot, and let ProjectileFixture
 * place, shoot and advance. Tables of cases reuse the same dummies, so each case ends by resetting
 * their agents. One test calls VolleyGeometry alone, without a battle.
 */
#include "abilities/buffs/BuffSetting.h"
#include "battle/ProjectileFixture.h"
#include "battle/agents/attacks/VolleyGeometry.h"
#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/effects/ParticleManager.h"
#include "battle/effects/ParticleSetting.h"
#include "cards/CharacterSetting.h"
#include "cards/ICharacterService.h"
#include "device/IPerformanceService.h"

namespace Corvane {
namespace {

struct ProjectileTest : ProjectileFixture {
    ProjectileTest()
    {
        Write("templates/Area.xml", R"(<object><ProjectileAreaHits m_HitRadiusSizeRatio="1"/></object>)");
    }
};

TEST_F(ProjectileTest, ArrowsPierceSweepAndBounce)
{
    struct Case {
        const char* Why;
        double Pierce, Bounce;
        float Speed;
        // Hands the first dummy's spawn index to the shot as protected; the other cases hand over
        // 0.
        bool SparesFirst;
        std::vector<int> Hits;
    };
    // At speed 2000 a frame of 0.02 s covers 40 units, more than the 18 to the last dummy, so hits
    // must be found along the way. In the last case the shot turns at about 20: it is back at 18
    // after 0.2 s, at 14 after 0.6 s and at 4 after 1.6 s, so the third dummy is spared on the way
    // back.
    const Case cases[] = {
        {"it stays in the first one", 0, 0, 20, false, {1, 0, 0}},
        {"through one, into the next", 1, 0, 20, false, {1, 1, 0}},
        {"nobody is leapt over in a long frame", 9, 0, 2000, false, {1, 1, 1}},
        {"it may not hit where it came from", 0, 0, 20, true, {0, 1, 0}},
        {"on its way back only who had half a second", 9, 1, 20, false, {2, 2, 1}},
    };
    std::vector<ProjectileAttackActionSetting*> attacks;
    for (const Case& c : cases)
        attacks.push_back(&AddShot({Of(Pierce, c.Pierce), Of(Bounce, c.Bounce)}));
    const std::vector<int> dummies = Place({4, 14, 18});
    // The boxes are 2 thick, so their near faces are at -2 and 20.
    for (const float z : {-3, 21})
        AddEdge({0, 0, z}, {40, 40, 2});
    for (size_t i = 0; i < attacks.size(); ++i) {
        const Case& c = cases[i];
        SCOPED_TRACE(c.Why);
        Shoot(*attacks[i], c.Speed, c.SparesFirst ? dummies.front() : 0);
        Advance(3.5);
        EXPECT_EQ(HitsOfEach(), c.Hits);
        EXPECT_EQ(Service<ProjectileManager>().Count(), 0) << "it is back in its pool";
        // Gives the dummies their health back, so that the next case counts from 0.
        for (EnemyBase* dummy : Dummies)
            dummy->AttackActionAgent().ResetAgent();
    }
}

TEST_F(ProjectileTest, AreasHurtInPulses)
{
    struct Case {
        const char* Why;
        double Hits, Interval;
        std::vector<int> HitsOfEach; // of two near it, and of one beyond
    };
    // Three hits 0.5 s apart end after 1 s, so the 3 s played show that no more follow.
    const Case cases[] = {
        {"at once, and after 0.5 and 1 s", 3, 0.5, {3, 3, 0}},
        {"once", 1, 0.5, {1, 1, 0}},
        {"without an interval it can't go on", 3, 0, {1, 1, 0}},
    };
    std::vector<ProjectileAttackActionSetting*> attacks;
    for (const Case& c : cases) {
        auto& attack = AddShot({Of(Hits, c.Hits), Of(HitInterval, c.Interval)});
        attack.Visual = eng::AssetAddress("templates/Area");
        attack.m_Attributes[4] = Of(ShotSize, 4);
        attacks.push_back(&attack);
    }
    Place({2, 4, 6});
    for (size_t i = 0; i < attacks.size(); ++i) {
        SCOPED_TRACE(cases[i].Why);
        Shoot(*attacks[i], 20);
        Advance(3);
        EXPECT_EQ(HitsOfEach(), cases[i].HitsOfEach);
        for (EnemyBase* dummy : Dummies)
            dummy->AttackActionAgent().ResetAgent();
    }
}

TEST(VolleyGeometry, ARowRunsFromTheShooterToTheEndOfItsReach)
{
    std::vector<eng::Vec3> places;
    // The first piece runs from 1 + 3 = 4 to 6. A fourth would have its middle at 14, past the end
    // at 13.
    VolleyGeometry::AddDirectionRow({0, 0, 1}, {0, 0, 13}, 3, {2, 3}, 1, places); // 3 free, then 3 each
    const std::vector<eng::Vec3> row = {{0, 1, 5}, {0, 1, 8}, {0, 1, 11}};
    EXPECT_EQ(places, row) << "their middles, 2 long each";
}

TEST_F(ProjectileTest, LooksAsTheDeviceAndWhoShootsWant)
{
    struct Leader final : ICharacterService {
        CharacterSettingId GetEquippedCharacter() const override { return Id; }
        CharacterSettingId Id;
    } leader;
    leader.Id = Game.Add<CharacterSetting>("Sister");
    for (const std::string look : {"Plain", "Golden"})
        Write("templates/" + look + ".xml", "<object name=\"" + look + "\"><ProjectileArrow/></object>");
    auto& bolt = AddShot({});
    bolt.LowVisual = eng::AssetAddress("templates/Plain");
    auto& own = AddShot({});
    own.LowVisual = bolt.LowVisual;
    CharacterProjectileOverride& hers = own.m_CharacterProjectileOverrides.emplace_back();
    hers.CharacterId = leader.Id;
    hers.Visual = eng::AssetAddress("templates/Golden");

    DependencyLocator& services = Game.Context.Services();
    Game.Service<IPerformanceService>().ChooseDetails(PerformanceDetails::Low);
    // The service already there has to go first, so that a look-up finds the leader. This happens
    // before the first Shoot, which starts the battle.
    services.Unregister(*services.Require<ICharacterService>());
    services.Register(leader);
    Shoot(bolt, 20);
    EXPECT_EQ(Service<ProjectileManager>().GetNewest()->object().name(), "Plain");
    // Both shots have the same low look; the override for the equipped character wins over it.
    Shoot(own, 20);
    EXPECT_EQ(Service<ProjectileManager>().GetNewest()->object().name(), "Golden");

    for (const std::string look : {"Storm", "Puff"})
        Write("templates/" + look + ".xml",
            "<object name=\"" + look + "\"><Particle/><ParticleEffect/></object>");
    auto& smoke = Game.Add<ParticleSetting>("Smoke");
    smoke.Template = eng::AssetAddress("templates/Storm");
    smoke.LowTemplate = eng::AssetAddress("templates/Puff");
    auto& particles = Service<ParticleManager>();
    Game.Run(particles.Allocate({smoke}));
    EXPECT_EQ(particles.Spawn(smoke, {}, {1, 0, 0, 0}, 1)->object().name(), "Puff");
}

TEST_F(ProjectileTest, OnlyWhatFliesCanFlyTooFar)
{
    // Eight hits 1 s apart: the last falls at 7 s, within the 7.5 s played. Something that flew at
    // 60 would be 450 units away by then, on a field 50 long.
    auto& attack = AddShot({Of(Hits, 8), Of(HitInterval, 1)});
    attack.Visual = eng::AssetAddress("templates/Area");
    Place({0.5f});
    Shoot(attack, 60); // a figure of the attack, though it stands
    Advance(7.5);
    EXPECT_EQ(HitsOfEach(), std::vector<int>{8});
}

TEST_F(ProjectileTest, LightningStrikesAllOnItsWayAndForksToANeighbour)
{
    // The end that both templates share. It closes the element left open before it, adds the
    // object with the beam, and closes the outer object.
    const std::string parts = R"( m_BeamEmitter="#beam"/>
  <object id="beam"><BeamEmitter m_Model="#beam"/><ModelRenderer/></object></object>)";
    // The wall has health, which stands for the attribute that lets lightning fork.
    Write("templates/Lightning.xml",
        R"(<object><ProjectileVuruduvLightning m_BranchChance="1" m_BranchEnableAttribute=")"
            + MaxHealth.GetGuid().toShortText() + "\"" + parts);
    Write("templates/Fork.xml", "<object><ProjectileLightningBranch" + parts);
    auto& fork = AddShot({});
    fork.Visual = eng::AssetAddress("templates/Fork");
    fork.TargetModuleType = TargetingModuleType::ManualOnPosition;
    fork.ProjectileCastBy = ProjectileCastingBy::Position;
    auto& lightning = AddShot({});
    lightning.Visual = eng::AssetAddress("templates/Lightning");
    lightning.CustomSubAttack.AttackId = fork;
    Place({5, 10, 10, 10});
    Dummies[2]->object().setPosition({2, 0, 10}); // beside the target
    Dummies[3]->object().setPosition({8, 0, 10}); // too far from it
    Advance(0.02);
    Shoot(lightning, 20, 0, eng::Vec3(0, 1, 10));
    Advance(1);
    // The first two stand on the line to the target, the third is 2 beside it and is struck by the
    // fork, the fourth is 8 away.
    EXPECT_EQ(HitsOfEach(), (std::vector<int>{1, 1, 1, 0}));
}

TEST_F(ProjectileTest, ADuelWithShieldCriticalsAndFire)
{
    // Each hit is critical: 3 x 10. It leaves a fire of 4 damage, which burns 3 times, and begins anew with
    // the next hit.
    auto& chance = Game.Add<SetupAttributeSettings>("Critical Chance");
    auto& multiplier = Game.Add<SetupAttributeSettings>("Critical Damage");
    auto& once = Game.Add<SetupAttributeSettings>("Buffs");
    Damage.CriticalChance = chance;
    Damage.CriticalMultiplier = multiplier;
    auto& attack = AddShot({Of(chance, 1), Of(multiplier, 3)});
    BuffSetup& fire = attack.m_Buffs.emplace_back();
    fire.BuffId = Game.Add<BuffSetting>("Fire");
    fire.ApplyChance = Of(once, 1);
    fire.HitCount = Of(once, 3);
    fire.HitInterval = Of(once, 0.5);
    GenerateItemAttribute& burning = fire.AttackAttr.emplace_back();
    burning.SSid = MaxHealth; // the wall's 1000
    // 1000 x 0.004 = 4 damage for each time it burns.
    burning.V = 0.004;
    burning.TSid = Damage;
    ResourceSetup shield;
    shield.Rgi = Shield;
    shield.Attr = MaxShield;
    Dummy.AttributeData.Resources.push_back(shield);
    // Less than the 30 of a hit; the 10 left over are not passed on to the health.
    Dummy.AttributeData.Attributes.push_back(Of(MaxShield, 20));
    ResourceTargetingOverride order;
    order.Resource = Health;
    // What is meant for the health goes to the shield first.
    order.OverrideOrder = {Shield, Health};
    Dummy.AttributeData.Overrides = {order};

    Place({5});
    const EnemyBase& dummy = *Dummies.front();
    Shoot(attack, 20);
    // The shot needs 0.25 s for 5 units, so this is after the hit and before the fire first burns.
    Advance(0.3);
    EXPECT_EQ(dummy.GetCurrentDefense(), 0) << "the shield takes the whole first hit";
    EXPECT_EQ(dummy.GetCurrentHealth(), 1000);
    Advance(2);
    EXPECT_EQ(dummy.GetCurrentHealth(), 1000 - 3 * 4);
    Shoot(attack, 20);
    Advance(0.3);
    EXPECT_EQ(dummy.GetCurrentHealth(), 1000 - 3 * 4 - 30);
}

} // namespace
} // namespace Corvane
