#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"

#include <string>
#include <vector>

namespace Corvane {

/// Opens the game at a feature, as a link from outside wants it.
class IDeepLinkService : public virtual Locatable {
public:
    static constexpr std::string_view Scheme = "bastionfall://";
    /// Links that the system has opened the game with, also while it runs. The program's main file fills it.
    static inline std::vector<std::string> OpenedWith;

    /// The parts between its slashes may name actions; what they don't name does nothing. Actions wait until
    /// the player can see them.
    virtual void AddAction(std::string_view localPath) = 0;
    virtual bool IsDeepLinkReady() const = 0; // an action waits
    virtual eng::Task<> ExecuteCurrentActionAsync() = 0; // the first one that waits; none is fine
};

} // namespace Corvane
