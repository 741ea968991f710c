#pragma once

#include "ads/AdIds.h"
#include "engine/tasks/Task.h"

namespace Corvane {

/// Shows advertisements that fill the screen.
class IAdvertisementPlayer : public virtual Locatable {
public:
    /// Until the player has seen it. False, at once, when none may be shown or none has loaded.
    virtual eng::Task<bool> Show(AdvertisementActionSettingId action) = 0;
};

} // namespace Corvane
