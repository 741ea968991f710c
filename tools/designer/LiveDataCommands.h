#pragma once

#include <string>
#include <vector>

namespace Corvane {

/// What `tools/settings` does with live data: COMMAND FOLDER REVISION ... The folder holds the game of that
/// revision, which players have.
bool IsLiveDataCommand(const std::vector<std::string>& words);
int RunLiveDataCommand(const std::vector<std::string>& words);

} // namespace Corvane
