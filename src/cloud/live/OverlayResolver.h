#pragma once

#include "cloud/live/VersionedData.h"

#include <optional>

namespace Corvane {

class IRemoteConfigService;

/// A player's part in an experiment.
using Assignment = std::pair<std::string, std::string>; // the experiment's key and the variant

/// From the remote configuration: "vd_exp_summer" = "b"; "vd_exp_enabled" = "false" ends all.
std::vector<Assignment> ReadAssignments(const IRemoteConfigService& config);

/// The changelists that these stand for, by precedence. Experiments that are disabled or meant for other
/// versions are left out, and with a warning those that nobody knows.
std::vector<LayerId> ResolveOverlays(const std::vector<Assignment>& assignments,
    const std::vector<ExperimentInfo>& experiments, std::string_view appVersion, const WarnMakers& warn);

} // namespace Corvane
