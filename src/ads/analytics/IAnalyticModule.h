#pragma once

#include "platform/IAnalyticService.h"

namespace Corvane {

/// Somebody outside who is told what players do. The AnalyticService asks the player's consent before each
/// call.
class IAnalyticModule : public virtual Locatable {
public:
    virtual AnalyticModuleType GetModuleType() const = 0; // the groups that it belongs to
    virtual void LogEvent(const AnalyticEvent& event) = 0;
    virtual void SetUserProperty(std::string_view name, std::string_view value) = 0;
    virtual void Forget() = 0; // the player doesn't want to be known any more
};

} // namespace Corvane
