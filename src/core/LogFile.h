#pragma once

#include <string>

namespace Corvane {

inline constexpr const char* LogFolder = "LogResources"; // of the player's

/// Writes a new file there, named after the time as well. Answers its path in the player's folder.
std::string WriteLogFile(const std::string& name, const std::string& content);

} // namespace Corvane
