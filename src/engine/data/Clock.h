#pragma once

#include "engine/data/DateTime.h"
#include "engine/tasks/Time.h"

namespace eng {

/// The device's date in UTC. It follows the steps that the engine is fed.
inline DateTime now()
{
    return DateTime(Time::current().utcTicks());
}
inline DateTime localNow()
{
    return toLocal(now());
}

} // namespace eng
