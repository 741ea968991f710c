/*
 * Works out an enemy's health and speed from a ModelFighter built for its id, without needing an
 * EnemyBase.
 */
#include "battle/agents/enemies/EnemyFigures.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/ModelFighter.h"
#include "framework/IContext.h"

namespace Corvane {

EnemyFigures GetEnemyFigures(IContext& context, const EnemySettingId& enemy)
{
    const auto& common = context.Settings<GameplayCommonSetting>();
    const ModelFighter model(context, enemy);
    const AttributeAgent& resources = model.GetAttributeAgent();
    // Both maxima are summed before the cast: 100 health and 50 defence give 150.
    return {static_cast<double>(resources.GetResourceMaxValue(common.HealthResourceGroupId)
                + resources.GetResourceMaxValue(common.DefenseResourceGroupId)),
        model.GetAgentAttributePower(common.MoveSpeedAttributeId)};
}

} // namespace Corvane
