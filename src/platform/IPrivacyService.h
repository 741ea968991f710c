#pragma once

#include "core/Locatable.h"
#include "engine/objects/Callback.h"
#include "engine/tasks/Task.h"
#include "platform/Permissions.h"

namespace Corvane {

class IContext;

/// What the player lets others know.
class IPrivacyService : public virtual Locatable {
public:
    virtual void DisableFirebaseCollection() = 0; // until consent says otherwise
    /// Asks for consent where it must be given. The game's services initialise after that.
    virtual eng::Task<> ResolveStartupAsync(IContext& context) = 0;

    virtual const Permissions& Allows() const = 0;
    virtual bool IsChild() const = 0; // the platform says so, or the player
    eng::Notice<> Changed; // other things are allowed

    virtual bool CanShowPrivacyOptions() const = 0;
    virtual eng::Task<> ShowPrivacyOptionsAsync() = 0; // ends when the player has closed them
    virtual bool RestartRequired() const = 0; // before a change of theirs holds
};

} // namespace Corvane
