#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Corvane {

/// Something that the platform counts or draws curves of.
struct PlatformStats {
    std::string Name;
    std::vector<std::pair<std::string, int64_t>> Counts;
    bool operator==(const PlatformStats&) const = default;
};

/// The platform's own service for players: who they are, and what they have achieved.
class IPlatformGameServices : public virtual Locatable {
public:
    virtual bool IsAvailable() const = 0;
    /// The player's id; none when the player or the platform refuses.
    virtual eng::Task<std::optional<std::string>> SignIn() = 0;
    virtual std::string GetPlayerId() const = 0; // empty while nobody is signed in

    virtual bool HasAchievement(std::string_view id) const = 0; // one of that name is set up there
    virtual eng::Task<bool> ReportAchievement(std::string id) = 0; // it's done; false: not accepted
    virtual eng::Task<bool> ReportStats(PlatformStats stats) = 0; // false: not kept, try again
};

} // namespace Corvane
