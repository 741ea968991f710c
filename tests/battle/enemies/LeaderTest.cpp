/*
 * Checks that a leader's shield appears only while it stops a shot aimed at an enemy behind it.
 * The test writes a small model and template, puts a copy of the leader between an archer and a
 * frozen grunt, and adds up how long the shield can be seen.
 */
#include "battle/enemies/EnemyKinds.h"
#include "engine/render/ModelRenderer.h"

namespace Corvane {
namespace {

TEST_F(EnemyKinds, TheLeaderIsSafeBehindItsShield)
{
    Write("palette.json", R"({"sky": "#55BDF8"})");
    Write("models/leader.json", R"({"name": "leader", "parts": [
  {"name": "shield", "pos": [0, 1, 0]},
  {"name": "plate", "parent": "shield", "pos": [0, 0, 0], "shape": "box", "size": [1, 1, 1], "color": "sky"}], "clips": {}})");
    Write("templates/Leader.xml", R"(
<object>
  <EnemyLeader m_Model="#body" m_Collider="#hit"/>
  <object id="body"><ModelRenderer model="models/leader"/></object>
  <object id="hit" layer="Environment"><BoxCollider centre="0 2 0" size="2 4 2"/></object>
</object>)");
    Service<AgentService>();
    const eng::Asset<eng::Object> leader = eng::load<eng::Object>(eng::AssetAddress("templates/Leader"));
    Game.Run([](eng::Asset<eng::Object> asset) -> eng::Task<> { co_await asset; }(leader));
    eng::Object& figure = eng::copy(*leader);
    figure.setPosition({0, 0, 20});
    // A hidden shield is scaled to nothing, so the first column of its joint matrix has no length.
    const auto& model = *figure.below<eng::ModelRenderer>();
    const auto isShieldShown
        = [&] { return glm::length(eng::Vec3(model.jointMatrix(model.joint("shield"))[0])) > 0; };
    EXPECT_FALSE(isShieldShown());

    // An arrow at a grunt behind it.
    const auto& arrow = AddAttack("Arrow");
    EnemyBase& grunt = Spawn(AddEnemy("Grunt", 100), {0, 0, 24});
    Freeze(grunt);
    SpawnUnit(AddUnit("Archer", "templates/Hero", arrow), {0, 1, 0});
    Advance(0.5);
    EXPECT_FALSE(isShieldShown());
    float shownFor = 0;
    // 70 frames of 0.02 s watch 1.4 s. About 20 of them must show the shield, 20 * 0.02 = 0.4.
    for (int frame = 0; frame < 70; ++frame) {
        Advance(0.02);
        shownFor += isShieldShown() ? 0.02f : 0;
    }
    EXPECT_NEAR(shownFor, 0.4f, 0.05f);
    EXPECT_EQ(grunt.GetCurrentHealth(), 100);
}

} // namespace
} // namespace Corvane
