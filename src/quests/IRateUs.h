#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// Takes down what the player thinks of the game. Handed to the rate-us screen as its data.
class IRateUs : public virtual Locatable {
public:
    virtual void OpenNativeReview() = 0; // the platform asks for stars; counts as liked
    virtual void NotLikeGame() = 0;
};

} // namespace Corvane
