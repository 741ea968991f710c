#pragma once

#include "core/Locatable.h"

#include <string>
#include <utility>
#include <vector>

namespace Corvane {

/// A service's report on itself.
struct ServiceDiagnosticsSnapshot {
    std::string ServiceName, Phase, Health;
    std::vector<std::pair<std::string, std::string>> State; // in the order of adding

    std::string ToString() const;
};

class IServiceDiagnostics : public virtual Locatable {
public:
    virtual double NormalInitMaxTime() const = 0; // seconds
    virtual double NormalStartMaxTime() const = 0; // seconds; a longer start is reported once
    virtual ServiceDiagnosticsSnapshot CaptureDiagnostics() const = 0;
};

} // namespace Corvane
