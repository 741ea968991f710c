#pragma once

#include "designer/StageTrial.h"

#include <string>

namespace Corvane {

/// A line for each card: for each stage what it had promised there, what it did, and how far that may be off
/// by chance. A ! marks what is off by more than a third, and by more than twice that.
std::string DescribePromises(const std::vector<StageTrial>& trials);

} // namespace Corvane
