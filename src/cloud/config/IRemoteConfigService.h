#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"

#include <optional>
#include <string>
#include <vector>

namespace Corvane {

/// Values that the makers set for this player from outside.
class IRemoteConfigService : public virtual Locatable {
public:
    /// Once in each run of the game, whoever asks first, what was fetched last becomes what the others
    /// answer. True when it's from the server and for this version of the game.
    virtual eng::Task<bool> EnsureActivated(eng::CancelToken token = {}) = 0;

    virtual std::optional<std::string> TryGetString(std::string_view key) const = 0;
    virtual std::optional<bool> TryGetBool(std::string_view key) const = 0; // none for any other text
    virtual std::vector<std::string> KeysWithPrefix(std::string_view prefix) const = 0;
};

} // namespace Corvane
