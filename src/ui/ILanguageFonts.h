#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"

namespace Corvane {

/// The fonts of the player's language. Until they have come, texts are in one that can be read without them.
class ILanguageFonts : public virtual Locatable {
public:
    /// For what is shown before the services start. Ends also when the device doesn't have them yet.
    virtual eng::Task<> LoadEarly() = 0;
};

} // namespace Corvane
