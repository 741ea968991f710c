#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// Counts the single things that players haven't looked at yet, for badges.
class IMiniNotificationService : public virtual Locatable {
public:
    virtual int HasMiniNotification(int category) const = 0; // how many
};

} // namespace Corvane
