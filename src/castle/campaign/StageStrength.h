#pragma once

#include "castle/campaign/CastleSetting.h"

namespace Corvane {

class IContext;

/// The damage a second that fells all enemies of a stage before the last of them is at the wall, whoever does
/// it. Grows with their numbers and their health, so it stays true when either is changed.
double GetDamageAsked(const IContext& context, const StageSettingId& stage, StageDifficulty difficulty);
/// The number of the campaign's last stage before somebody who is no boss survives such a hit; 0: there is
/// none.
int GetLastStageFelledBy(const IContext& context, double hit);

} // namespace Corvane
