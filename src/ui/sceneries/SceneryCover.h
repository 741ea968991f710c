#pragma once

#include "engine/objects/Callback.h"
#include "engine/tasks/Task.h"
#include "ui/UiIds.h"

namespace Corvane {

class ISceneryService;

/// Covers the game while others' software takes its time, until the answer ends. It's only a cover: one that
/// can't be shown keeps nobody from what comes behind it, and an empty id shows none.
eng::Task<eng::Subscription> ShowCover(ISceneryService& sceneries, ScenerySettingId scenery);

} // namespace Corvane
