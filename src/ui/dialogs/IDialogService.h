#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"

#include <functional>
#include <string>

namespace Corvane {

/// Prompts that the platform draws over the game, such as a consent form, come one after the other. The
/// game's own dialogs are sceneries, and don't wait here.
class IDialogService : public virtual Locatable {
public:
    /// `show` is called in its turn; its task ends with the prompt. The answer fails as it does, and the next
    /// prompt comes either way.
    virtual eng::Task<> StartAction(std::string name, std::function<eng::Task<>()> show) = 0;
};

} // namespace Corvane
