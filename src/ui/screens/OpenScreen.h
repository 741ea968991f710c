#pragma once

#include "ui/UiIds.h"
#include "ui/sceneries/SceneryData.h"

namespace Corvane {

/// A screen that should be open, and what it is opened with. The visit's number tells apart when the player
/// comes to it a second time.
struct OpenScreen {
    ScreenSettingID Id;
    uint64_t Visit = 0;
    SceneryData Data;
    bool WasShown = false; // the player comes back to it
};

} // namespace Corvane
