#pragma once

#include "engine/base/Maths.h"
#include "engine/tasks/Task.h"
#include "inventory/RewardInfo.h"

namespace Corvane {

class IContext;

/// Shows on a screen what the player has just got, then opens its chests. Ends when the player has left both.
eng::Task<> ShowReward(IContext& context, RewardInfo reward);
/// The same, but what has a counter flies into it from that point of a canvas.
void ShowClaimed(IContext& context, RewardInfo reward, eng::Vec3 from = eng::Vec3(0));

} // namespace Corvane
