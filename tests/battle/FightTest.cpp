/*
 * Plays small battles and checks where enemies stand and what health is left after a given time.
 * Settings are made first, Spawn or Service starts the battle, and Advance moves it on in frames
 * of 0.02 s. Times add up within a test, so a check depends on every Advance before it.
 */
#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/attributes/BonusAttributeSetting.h"
#include "battle/BattleFixture.h"

namespace Corvane {
namespace {

TEST_F(BattleFixture, EnemiesWalkToTheWallAndStrikeIt)
{
    EnemyBase& grunt = Spawn(AddEnemy("Grunt"), {3, 5, 11});
    Advance(2);
    EXPECT_NEAR(grunt.GetPosition().z, 11 - 2 * 2, 0.1) << "2 units a second";
    EXPECT_EQ(Wall().GetCurrentHealth(), 1000);
    // From 11 to 1 are 10 units, 5 s at this speed; 5.2 s have passed by then.
    Advance(3.2); // it stands 1 unit before the wall
    EXPECT_NEAR(grunt.GetPosition().z, 1, 0.1);
    Advance(0.5); // the first blow lands after 0.4 s
    EXPECT_EQ(Wall().GetCurrentHealth(), 995);
    Advance(2);
    EXPECT_EQ(Wall().GetCurrentHealth(), 985);
}

TEST_F(BattleFixture, MudSlowsWhoeverComesNext)
{
    auto& pace = Game.Add<BonusMultiplyAttributeSetting>("Pace");
    MoveSpeed.m_Effects = {pace};
    BaseEnemySetting& grunt = AddEnemy("Grunt");
    Game.Run(Agents().AllocateEnemy(grunt)); // as before each battle
    AttributeProvider mud;
    mud.Initialize(AttributeGroupId{grunt.GetGuid()});
    mud.AddPower(pace, -0.5);
    Service<AttributeSystemService>().RegisterProvider(mud);
    const EnemyBase& slowed = Spawn(grunt, {0, 0, 20});
    Advance(2);
    EXPECT_NEAR(slowed.GetPosition().z, 18, 0.1) << "half of 2 units a second";
    // The provider is a local of this test, while the battle lives on in the fixture until after
    // it.
    Service<AttributeSystemService>().UnRegisterProvider(mud);
}

TEST_F(BattleFixture, AWeaponAndAHeroStopAWave)
{
    const BaseEnemySetting& grunt = AddEnemy("Grunt", 30);
    const auto& bolt = AddAttack("Bolt", 20);
    const auto& arrow = AddAttack("Arrow", 10);
    SpawnUnit(AddUnit("Ballista", "templates/Weapon", bolt), {0, 4, 0});
    SpawnUnit(AddUnit("Archer", "templates/Hero", arrow), {4, 4, 0});
    // Six with 30 health each: a bolt of 20 needs two hits for one, an arrow of 10 needs three.
    for (int i = 0; i < 6; ++i)
        Spawn(grunt, {i * 2 - 5, 0, 30 + i});
    EXPECT_FALSE(Agents().AreAllEnemiesDead());
    Advance(25);
    EXPECT_TRUE(Agents().AreAllEnemiesDead());
    EXPECT_TRUE(Agents().ActiveEnemies().empty()) << "they are back in their pool";
    EXPECT_EQ(Service<ProjectileManager>().Count(), 0);
}

} // namespace
} // namespace Corvane
