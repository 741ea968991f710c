/*
 * Leaves a battle through the pause menu with a damaged wall and checks that the lose screen names
 * the culprits only if more than half of the wall was lost.
 */
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/StagePlayer.h"
#include "settings/SettingsManager.h"

namespace Corvane {
namespace {

TEST(LoseScreen, TellsWhoLeavesARuinWhoBrokeIt)
{
    // One value on each side of the half.
    for (const double lost : {0.4, 0.6}) {
        SCOPED_TRACE(lost);
        StagePlayer player;
        player.PlayWithoutCards();
        player.Begin();
        const auto& enemies = player.InBattle<AgentService>().ActiveEnemies();
        // The damage below is dealt in the name of the first enemy, so one has to be on the field.
        player.WaitUntil([&] { return !enemies.empty(); }, "somebody to blame", 30);
        auto& wall = player.InBattle<WallDefendedBase>();
        // A negative amount takes health away; the last argument tells whose doing it was.
        wall.AttackActionAgent().DirectResourceEffect(
            SettingsManager::Get<GameplayCommonSetting>()->HealthResourceGroupId,
            -lost * static_cast<double>(wall.GetMaxHealth()), &enemies.front()->AttackActionAgent());
        player.Tap("Pause");
        player.Wait(1);
        player.Tap("Leave");
        player.ComeTo("Lose");
        player.Wait(2);
        EXPECT_TRUE(player.Sees("Retreat"));
        EXPECT_EQ(player.Sees("Who broke the wall"), lost > 0.5);
        EXPECT_EQ(player.Errors, "");
    }
}

} // namespace
} // namespace Corvane
