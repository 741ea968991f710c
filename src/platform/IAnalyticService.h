#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// Whom an event goes to; values add up.
enum class AnalyticModuleType { None = 0, Game = 1, MMP = 2, Telemetry = 4, All = 7 };

class IAnalyticService : public virtual Locatable {
public:
    virtual void LogGameLogin(AnalyticModuleType type) = 0;
};

} // namespace Corvane
