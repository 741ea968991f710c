#pragma once

#include "castle/campaign/CastleSetting.h"

namespace Corvane {

class IContext;

/// The damage a second that fells all enemies of a stage before the last of them is at the wall, whoever does
/// it. Grows with their numbers and their health, so it stays true when either is changed.
double GetDamageAsked(const IContext& context, const StageSettingId& stage, StageDifficulty difficulty);

} // namespace Corvane
