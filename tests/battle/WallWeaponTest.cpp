/*
 * Checks that the wall's weapon turns to each new enemy after a time without any, on whichever
 * side it appears.
 */
#include "battle/agents/wall/WallWeapon.h"

#include "battle/BattleFixture.h"

namespace Corvane {
namespace {

struct WallWeapons : BattleFixture { };

TEST_F(WallWeapons, PointAtWhoeverComesAfterALull)
{
    Write("templates/Bow.xml", R"(
<object id="self">
  <WallWeapon m_FirePosition="#self" m_Visual="#bow"/>
  <object id="bow"/>
</object>)");
    BaseEnemySetting& grunt = AddEnemy("Grunt");
    grunt.AttributeData.Attributes[1].V = 0; // it stands
    WallAttackSetup attack;
    attack.AttackActionId = AddAttack("Bolt");
    Agents(); // the battle stands
    auto& body = eng::create("Body").add<WallDefendedBaseData>();
    body.m_WallWeaponDummy = &body.object();
    Wall().SetBody(&body);
    Wall().AttackActionAgent().GetAttributeAgent().RegisterAttribute(Cooldown, 1);
    Game.Run(Wall().TakeArms({.Weapon = eng::AssetAddress("templates/Bow"), .Attacks = {attack}}));
    const eng::Object& bow = *Wall().GetWeapon()->object().child(0);
    for (const float x : {-9.f, 9.f, -9.f}) {
        // A round lasts 2.36 s, which is 11.8 searches, so each enemy comes at a point 0.16 s
        // further on in the 0.2 s between two searches.
        Advance(2.06); // it looks for somebody 5 times a second: each comes at another moment between
        Spawn(grunt, {x, 0, 9});
        Advance(0.3);
        // Seen from the origin, x 9 and z 9 lie at 45 degrees, hence x * 5. The remainder turns an
        // angle such as 315 into -45.
        EXPECT_NEAR(std::remainder(bow.angles().y, 360.f), x * 5, 1);
        Agents().ResetEnemiesOnly();
    }
}

} // namespace
} // namespace Corvane
