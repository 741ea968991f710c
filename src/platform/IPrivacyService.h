#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"

namespace Corvane {

class IContext;

/// What the player lets others know.
class IPrivacyService : public virtual Locatable {
public:
    virtual void DisableFirebaseCollection() = 0; // until consent says otherwise
    /// Asks for consent where it must be given. The game's services initialise after that.
    virtual eng::Task<> ResolveStartupAsync(IContext& context) = 0;
};

} // namespace Corvane
