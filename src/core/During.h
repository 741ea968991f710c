#pragma once

#include "core/Locatable.h"
#include "engine/objects/Callback.h"
#include "engine/tasks/Cancel.h"

namespace Corvane {

/// `isRunning`, a member of the owner, is true as long as the answer lives. A wait may end after its owner.
[[nodiscard]] inline eng::Subscription During(bool& isRunning, const Locatable& owner)
{
    isRunning = true;
    return eng::Subscription([&isRunning, life = eng::life(owner.lifeMark())] {
        if (!life.isCancelled())
            isRunning = false;
    });
}

} // namespace Corvane
