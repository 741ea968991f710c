/*
 * Builds agents from a unit, an enemy, a feature or a wall; each public constructor first runs the
 * private one, which fetches the services that Init needs.
 */
#include "battle/agents/attacks/ModelFighter.h"

#include "battle/agents/features/AttackFeatureSetting.h"
#include "battle/agents/wall/WallDefendedBase.h"

namespace Corvane {

// The object counts as constructed once the private constructor is done, so DeInitialize runs even
// if InitUnit throws.
ModelFighter::ModelFighter(IContext& context, const UnitInventoryItem& unit, int levelsAbove)
    : ModelFighter(context)
{
    InitUnit(unit, levelsAbove);
}

ModelFighter::ModelFighter(IContext& context, const EnemySettingId& enemy)
    : ModelFighter(context)
{
    InitEnemy(enemy);
}

ModelFighter::ModelFighter(IContext& context, const AttackFeatureSetting& feature, int level)
    : ModelFighter(context)
{
    const eng::Guid id = feature.GetGuid();
    const LeveledUpgrades upgrades(feature.AttrUpgrades, level);
    Init({feature.OwnerType, feature.AttributeData, {id}, id, &upgrades, level});
    InitAdditionalAttack(feature.MainAttackAction, &upgrades);
}

ModelFighter::ModelFighter(IContext& context, const WallSetup& wall)
    : ModelFighter(context)
{
    Init({AttackOwner::Player, wall.Attributes, wall.GetGroups(), wall.SkinId, wall.GetOverride(),
        wall.Level});
    // After Init, which makes the attribute agent that is handed over here.
    wall.Strengthen(GetAttributeAgent());
}

} // namespace Corvane
