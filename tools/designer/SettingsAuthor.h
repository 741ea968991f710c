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

/// Writes a file for a new object of that class and enters it in its parent's list. `assets` is the folder
/// with "settings/" in it. Answers all members of the class with their defaults, to choose from. Throws, and
/// changes nothing, for a path that is taken, a parent without a list and an unknown class.
std::string CreateSettings(eng::DataFolder& assets, std::string_view path, std::string_view className);

/// Who refers to it, one line each: "settings/Items/Units/Mage.json: AttackActionId".
std::vector<std::string> ReferencesTo(const SettingsManager& root, std::string_view path);

} // namespace Corvane
