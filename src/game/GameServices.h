#pragma once

#include <span>
#include <string_view>

namespace Corvane {

class GameDependencyManager;

/// All services that live as long as the game, in the order of every phase of their lives. Each registers
/// itself from its own source file (see RegisterService.h).
std::span<const std::string_view> GameServices();

/// Makes them, and lets the crash service and the feature flags take effect.
void RegisterGameServices(GameDependencyManager& manager);

} // namespace Corvane
