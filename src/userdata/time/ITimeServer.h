#pragma once

#include "core/Locatable.h"
#include "engine/data/DateTime.h"
#include "engine/tasks/Task.h"

#include <optional>

namespace Corvane {

/// Somebody other than the device who knows the time.
class ITimeServer : public virtual Locatable {
public:
    virtual eng::Task<std::optional<eng::DateTime>> GetServerTime() = 0; // UTC; none without an answer
};

} // namespace Corvane
