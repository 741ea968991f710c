#pragma once

#include <string>
#include <utility>
#include <vector>

namespace Corvane {

/// How a service fares, for the makers.
struct ServiceDiagnosticsSnapshot {
    std::string ServiceName, Phase, Health;
    std::vector<std::pair<std::string, std::string>> State; // in the order of adding

    std::string ToString() const;
};

} // namespace Corvane
