#pragma once

#include "engine/base/Maths.h"
#include "engine/tasks/Task.h"
#include "inventory/RewardInfo.h"

namespace Corvane {

class IContext;

/// Shows on a screen what the player has just got, then opens its chests. Ends when the player has left both.
eng::Task<> ShowReward(IContext& context, RewardInfo reward);

/// How players see what has no counter on the page that they are on.
enum class Uncounted { OnScreen, InNotice };
/// What has a counter flies into it from that point of a canvas, and chests open.
void ShowClaimed(
    IContext& context, RewardInfo reward, eng::Vec3 from, Uncounted others = Uncounted::OnScreen);

} // namespace Corvane
