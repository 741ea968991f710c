#include "cards/estimates/Attackers.h"

#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/agents/enemies/EnemyFigures.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "cards/estimates/Shares.h"
#include "framework/IContext.h"

#include <unordered_map>

namespace Corvane {

Attackers GetAttackers(IContext& context)
{
    Attackers all;
    const auto* spawner = context.Services().Get<EnemySpawnService>();
    if (!spawner)
        return all;
    std::unordered_map<eng::Guid, int> army;
    for (const EnemySettingId& enemy : spawner->GetArmy())
        ++army[enemy.GetGuid()];
    for (const auto& [guid, count] : army) {
        const EnemySettingId enemy(guid);
        const double health = GetEnemyFigures(context, enemy).Health;
        const bool isBoss = enemy->Class == EnemyClass::Boss;
        (isBoss && spawner->EndsWithBoss() ? all.Last : all.Together).Add(health, count);
        if (!isBoss)
            all.StrongestCommon = std::max(all.StrongestCommon, health);
    }
    const double together = static_cast<double>(spawner->GetLength()) + Share::WayToTheWall;
    all.Together.Closeness
        = std::min(all.Together.Count() / together / Share::UsualCrowd, Share::DensestCrowd);
    all.Last.Closeness = 0;
    const double last = all.Last.Count() > 0 ? Share::FightWithLastBoss : 0, seconds = together + last,
                 health = all.Together.Health() + all.Last.Health();
    all.LastShare = last / seconds;
    all.HealthASecond = health / seconds;
    return all;
}

} // namespace Corvane
