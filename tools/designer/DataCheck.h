#pragma once

#include <string>
#include <vector>

namespace eng {
class Engine;
}

namespace Corvane {

/// What is wrong with all that people author below data/: texts, settings, templates, models and so on. Each
/// mistake names its file and, where there is one, its line. The settings stay loaded.
std::vector<std::string> CheckData(eng::Engine& engine);

} // namespace Corvane
