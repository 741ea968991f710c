#pragma once

#include "settings/SettingsManager.h"

#include <string>
#include <vector>

namespace eng {
class DataFolder;
class Json;
}

namespace Corvane {

/// JSON as data/settings keeps it: what fits stands on one line.
std::string LayOut(const eng::Json& json);

/// Adds a new object of that class to its parent, in a file of its own unless its siblings stand among the
/// parent's "Children". `assets` is the folder with "settings/" in it. Answers all members of the class with
/// their defaults, to choose from. Throws, and changes nothing, for a path that is taken, a parent without
/// children and a class that it doesn't take.
std::string CreateSettings(eng::DataFolder& assets, std::string_view path, std::string_view className);

/// Who refers to it, one line each: "Items/Units/Mage: AttackActionId".
std::vector<std::string> ReferencesTo(const SettingsManager& root, std::string_view path);

/// All its members, one line each, and where each has its value from.
std::string Explain(const SettingsManager& root, std::string_view path);

} // namespace Corvane
