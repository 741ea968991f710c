#include "battle/agents/enemies/EnemyFigures.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/GameAttackActionAgent.h"
#include "framework/IContext.h"

namespace Corvane {

EnemyFigures GetEnemyFigures(IContext& context, const EnemySettingId& enemy)
{
    const auto& common = context.Settings<GameplayCommonSetting>();
    GameAttackActionAgent agent;
    agent.Initialize(context, GameAttackActionAgent::Use::OnlyFigures);
    agent.InitEnemy(enemy);
    const EnemyFigures figures{
        static_cast<double>(agent.GetAttributeAgent().GetResourceMaxValue(common.HealthResourceGroupId)),
        agent.GetAgentAttributePower(common.MoveSpeedAttributeId)};
    agent.DeInitialize();
    return figures;
}

} // namespace Corvane
