#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"

#include <optional>
#include <string>

namespace Corvane {

/// The platform's own sign-in for players.
class IPlatformGameServices : public virtual Locatable {
public:
    virtual bool IsAvailable() const = 0;
    /// The player's id; none when the player or the platform refuses.
    virtual eng::Task<std::optional<std::string>> SignIn() = 0;
};

} // namespace Corvane
