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
    const AttributeAgent& resources = agent.GetAttributeAgent();
    const EnemyFigures figures{static_cast<double>(resources.GetResourceMaxValue(common.HealthResourceGroupId)
                                   + resources.GetResourceMaxValue(common.DefenseResourceGroupId)),
        agent.GetAgentAttributePower(common.MoveSpeedAttributeId)};
    agent.DeInitialize();
    return figures;
}

} // namespace Corvane
