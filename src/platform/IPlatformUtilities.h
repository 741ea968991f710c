#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// What the device does for the game beside running it.
class IPlatformUtilities : public virtual Locatable {
public:
    virtual bool CanAskForReview() const = 0; // there is a store that takes stars
    virtual void AskForReviewNow() = 0; // the platform decides whether it really asks
};

} // namespace Corvane
