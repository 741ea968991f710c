#pragma once

#include "core/Locatable.h"
#include "engine/objects/Callback.h"

namespace Corvane {

/// Keeps the player's hands off while something runs that a tap would disturb.
class IInputBlockingService : public virtual Locatable {
public:
    enum class Blocks { Input, BackOnly };
    /// Holds as long as the answer lives: keep it in the function or object that needs it.
    virtual eng::Subscription Block(Blocks what = Blocks::Input) = 0;
    virtual bool IsInputBlocked() const = 0;
    virtual bool IsBackBlocked() const = 0;

    /// The listener hears whether input is blocked: now, and at every change.
    virtual eng::Subscription Listen(const eng::Callback<bool>& listener) = 0;
};

} // namespace Corvane
