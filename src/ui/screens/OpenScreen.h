#pragma once

#include "ui/UiIds.h"
#include "ui/sceneries/SceneryData.h"

namespace Corvane {

/// One time that the player comes to a place. The way back holds it, and the screen that shows it; it is over
/// when both have let go.
using SceneryVisit = std::shared_ptr<const void>;

/// A screen that should be open, and what it is opened with.
struct OpenScreen {
    ScreenSettingID Id{};
    SceneryVisit Visit{};
    SceneryData Data{};
    bool WasShown = false; // the player comes back to it
    /// Of the screen: visits with data have one each, so that what was covered comes back as it was.
    int Copy = 0;
};

} // namespace Corvane
