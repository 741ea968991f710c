#pragma once

#include "core/Locatable.h"

#include <functional>
#include <string>

namespace Corvane {

/// What developers type into the console.
struct DebugCommand {
    std::string Name;
    std::string Help; // one line
    std::function<void(const std::string& rest)> Run; // with what follows the name
};

/// What developers look at while the game runs.
class IDebugService : public virtual Locatable {
public:
    /// `./run --developer` says so. Players never see anything of this.
    static inline bool IsForDevelopers = false;

    virtual void ToggleFPSView() = 0; // the frames a second, over everything else
    virtual void ShowScreen() = 0; // the console
    virtual void CloseScreen() = 0;
    virtual void AddCommand(DebugCommand command) = 0; // in place of one of the same name
};

} // namespace Corvane
