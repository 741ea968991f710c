#pragma once

#include "battle/BattleIds.h"

namespace Corvane {

class IContext;

/// What an enemy would be like who came now, with the cards that act on him.
struct EnemyFigures {
    double Health; // with its shield
    double Speed; // units a second
};
EnemyFigures GetEnemyFigures(IContext& context, const EnemySettingId& enemy);

} // namespace Corvane
