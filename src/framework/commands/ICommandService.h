#pragma once

#include "core/Locatable.h"
#include "engine/objects/Callback.h"
#include "engine/tasks/Task.h"
#include "settings/GuidReference.h"
#include "ui/UiIds.h"

namespace Corvane {

class Command;

/// Runs commands when their events come, one after the other. An empty event id does nothing.
class ICommandService : public virtual Locatable {
public:
    virtual void RegisterCommand(std::shared_ptr<Command> command) = 0;
    virtual void ProcessEvent(const CommandEventId& eventId) = 0;
    /// The show event of a scenery for somebody who is there already; whoever comes to it causes it himself.
    virtual void ProcessShowEventAgain(const ScenerySettingId& scenery) = 0;
    /// Registers the command and raises the event, which should be one of its own.
    virtual void ProcessCommand(std::shared_ptr<Command> command, const CommandEventId& eventId) = 0;
    /// Runs the event's first command whose condition holds, at once and beside all others.
    virtual eng::Task<> TryExecuteFirstCommand(CommandEventId eventId) = 0;
    /// As long as the answer lives no further command starts; those that are due wait.
    virtual eng::Subscription Block() = 0;
    /// As long as the answer lives no news starts: what is due comes with its next event.
    virtual eng::Subscription HoldNews() = 0;
    virtual bool IsBusy() const = 0; // a command runs, or waits for its turn
};

} // namespace Corvane
