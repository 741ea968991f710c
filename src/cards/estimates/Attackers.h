#pragma once

#include "cards/estimates/DamageASecond.h"

namespace Corvane {

/// Who comes in the whole of the present battle: so a card promises the same whenever it is offered. Nobody
/// between battles.
struct Attackers {
    Foes Together;
    Foes Last; // a boss with whom the battle ends: shots meet only him
    double LastShare = 0; // of the battle's time
    double HealthASecond = 0; // that comes, on average
    double StrongestCommon = 0; // health of one who isn't a boss
};
Attackers GetAttackers(IContext& context);

} // namespace Corvane
