#pragma once

#include <string>
#include <vector>

namespace eng {
class Engine;
}

namespace Corvane {

/// Buttons and pictures that nobody sees, since they stand beside the screen. The settings must stand.
std::vector<std::string> FindOutsideScreens(eng::Engine& engine);

} // namespace Corvane
