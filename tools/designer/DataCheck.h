#pragma once

#include "engine/data/DateTime.h"

#include <string>
#include <vector>

namespace eng {
class Engine;
}

namespace Corvane {

/// What is wrong with all that people author below data/: texts, settings, templates, models and so on. Each
/// mistake names its file and, where there is one, its line. The settings stay loaded.
std::vector<std::string> CheckData(eng::Engine& engine);

/// What languages lack of the first one's texts: a line for each of their files. Players read these texts in
/// the first language, so the game can be played without them.
std::vector<std::string> FindUntranslated();

/// Letters that nobody gets any more, whether that is meant or a slip. The settings must stand.
std::vector<std::string> FindPastLetters(eng::DateTime nowUtc);

} // namespace Corvane
