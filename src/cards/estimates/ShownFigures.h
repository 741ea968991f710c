#pragma once

#include "battle/agents/attacks/ModelFighter.h"

namespace Corvane {

/// What somebody's main attack would be worth if a battle began now, for screens that tell it.
class ShownFigures {
public:
    ShownFigures(IContext& context, const UnitInventoryItem& card, int levelsAbove);
    ShownFigures(IContext& context, const AttackFeatureSetting& feature, int level);

    double Get(const AttributeSettingId& attribute) const;
    double GetBeamTime() const; // seconds for which each burns before the pause; 0 for shots

private:
    const AttackActionSettingId m_Attack;
    const ModelFighter m_Agent;
};

/// What a trap does at once: it has no damage a second.
double GetTrapDamage(IContext& context, const UnitInventoryItem& card, int levelsAbove = 0);

} // namespace Corvane
