/*
 * Runs the game's own units and enemies on the test range instead of made-up ones. The first test
 * spawns the contents of both settings collections and expects the game to have logged no errors.
 * The second lets two-barrelled weapons fire straight ahead at a slim enemy, which must lose
 * health.
 */
#include "battle/TestRange.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/WeaponUnit.h"
#include "cards/BaseUnitSetting.h"
#include "settings/SettingsManager.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(UnitModels, HaveTheMovementsThatTheirAnimatorsShow)
{
    TestRange range;
    const auto spawnAll = [&](const BaseSettingsCollection& kinds, auto spawn) {
        // An empty collection would otherwise pass without testing anything. The assertion leaves
        // just this lambda, not the test.
        ASSERT_GT(kinds.GetChildCount(), 0u);
        for (size_t i = 0; i < kinds.GetChildCount(); ++i)
            (range.*spawn)(kinds.GetChild(i).GetName().c_str(), {static_cast<float>(i) - 10, 0, 25});
    };
    spawnAll(*SettingsManager::Get<UnitsSettingCollection>(), &TestRange::SpawnUnit);
    spawnAll(*SettingsManager::Get<EnemySettingCollection>(), &TestRange::SpawnEnemy);
    range.Advance(0.1);
    EXPECT_EQ(range.Game.Errors, "");
}

TEST(UnitModels, HoldBothBarrelsSoThatTheyHitWhomOneAimsAt)
{
    for (const char* name : {"Twin Cannon", "Hand Bows"}) {
        SCOPED_TRACE(name);
        // A new range for each weapon, so that back() below finds this weapon and this enemy.
        TestRange range;
        range.SpawnUnit(name, {0, 4.2f, -0.5f});
        range.Advance(0.5); // until the leader stands there, or holds it
        range.SpawnEnemy("Hiveling", {0, 0, 20}); // nobody is slimmer
        const auto& agents = range.Service<AgentService>();
        auto* weapon = eng::as<WeaponUnit>(agents.SpawnedUnits().back().get());
        const EnemyBase& enemy = *agents.ActiveEnemies().back();
        for (int frame = 0; frame < 60; ++frame) {
            // The aim is renewed before each step, or the weapon would go back to choosing its own
            // targets during these 1.2 seconds.
            weapon->AimManually(0);
            range.Advance(0.02);
        }
        EXPECT_LT(enemy.GetCurrentHealth(), enemy.GetMaxHealth());
    }
}

} // namespace
} // namespace Corvane
