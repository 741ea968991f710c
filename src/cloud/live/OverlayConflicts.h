#pragma once

#include "cloud/live/VersionedData.h"

#include <functional>

namespace Corvane {

/// The values that a payload sets; one empty path stands for all of the object.
using PathsOfNode = std::function<std::vector<std::string>(const DataNode&)>;

/// Leaves out experiments that would set a value which an earlier one sets already, and tells which.
DataLayers WithoutConflicts(
    const DataLayers& layers, const PathsOfNode& pathsOf, std::vector<std::string>& skipped);

} // namespace Corvane
