#pragma once

#include "battle/agents/attacks/GameAttackActionAgent.h"

namespace Corvane {

class AttackFeatureSetting;
struct WallSetup;

/// Somebody as he would come into battle now: to ask for his figures. He can't fight.
class ModelFighter final : public GameAttackActionAgent {
public:
    ModelFighter(IContext& context, const UnitInventoryItem& unit, int levelsAbove = 0);
    ModelFighter(IContext& context, const EnemySettingId& enemy);
    ModelFighter(IContext& context, const AttackFeatureSetting& feature, int level);
    ModelFighter(IContext& context, const WallSetup& wall);
    ~ModelFighter() { DeInitialize(); }

private:
    explicit ModelFighter(IContext& context) { Initialize(context, Use::OnlyFigures); }
};

} // namespace Corvane
