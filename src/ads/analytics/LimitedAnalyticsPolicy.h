#pragma once

#include "platform/IAnalyticService.h"

namespace Corvane::LimitedAnalyticsPolicy {

/// What may be told of somebody who doesn't want to be known: the event, without all that leads to the
/// player, the device or a purchase.
AnalyticEvent Strip(const AnalyticEvent& event);

} // namespace Corvane::LimitedAnalyticsPolicy
