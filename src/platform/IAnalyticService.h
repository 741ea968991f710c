#pragma once

#include "core/Locatable.h"

#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace Corvane {

/// Whom an event goes to; values add up.
enum class AnalyticModuleType { None = 0, Game = 1, MMP = 2, GameAndMMP = 3, Telemetry = 4, All = 7 };

/// Something that players did, with what is worth knowing of it. The names are those of the reports that are
/// made from it.
struct AnalyticEvent {
    using Value = std::variant<std::string, int64_t, double>;
    std::string Name;
    std::vector<std::pair<std::string, Value>> Parameters{};
};

class IAnalyticService : public virtual Locatable {
public:
    virtual void LogEvent(AnalyticModuleType type, const AnalyticEvent& event) = 0;
    /// Something that holds for the player from now on.
    virtual void SetUserProperty(AnalyticModuleType type, std::string_view name, std::string_view value) = 0;
    virtual void LogUserLevelUp(AnalyticModuleType type, int level) = 0;
    virtual void LogGameLogin(AnalyticModuleType type) = 0;
};

} // namespace Corvane
