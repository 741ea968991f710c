#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// What developers look at while the game runs.
class IDebugService : public virtual Locatable {
public:
    virtual void ToggleFPSView() = 0; // the frames a second, over everything else
};

} // namespace Corvane
