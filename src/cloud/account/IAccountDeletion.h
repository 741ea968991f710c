#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"

namespace Corvane {

/// Deletes all that is kept of the player, in the cloud and on this device, and closes the game.
class IAccountDeletion : public virtual Locatable {
public:
    /// Asks the player first. When the cloud can't be reached nothing is deleted, and the player is told.
    virtual eng::Task<> DeleteUser() = 0;
};

} // namespace Corvane
