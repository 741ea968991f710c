#pragma once

#include "events/EventIds.h"

namespace Corvane::EasyDungeon {

EventeryEventSettingId Event();
/// Whoever enters it wins each floor in a moment.
void Make();

} // namespace Corvane::EasyDungeon
