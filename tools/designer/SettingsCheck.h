#pragma once

#include "settings/SettingsWalk.h"

#include <set>
#include <unordered_set>
#include <vector>

namespace eng {
class Json;
}

namespace Corvane {

class SettingsManager;

/// The value at such a path as "Waves[2].Label". None where nothing is written.
const eng::Json* FindMember(const eng::Json& json, std::string_view path);

/// How data name all assets that there are: by their files, without the endings.
std::set<std::string> AssetAddresses();

/// Every object of the tree, parents first.
std::vector<const SettingObject*> AllSettings(const SettingsManager& root);

/// Tells what is wrong with an id, term or address in any data.
class ReferenceCheck {
public:
    explicit ReferenceCheck(const SettingsManager& root);
    /// Empty: all is well. `written`: how the file says it, where that is known.
    std::string MistakeIn(
        const eng::TextValue& type, const std::string& text, const std::string& written) const;

private:
    const std::set<std::string> m_Assets;
    std::unordered_set<std::string> m_Ids;
};

/// Loads the tree, and tells all mistakes in it, one line each: first what keeps parts of it from loading,
/// then misspelt members, references that lead nowhere or to another kind of settings, missing texts and
/// assets, files that no parent lists.
std::vector<std::string> LoadAndCheckSettings();
/// Only those of one object.
std::vector<std::string> FindMistakesIn(const SettingsManager& root, std::string_view path);
/// What may be meant: players can do with it.
std::vector<std::string> FindHints(const SettingsManager& root);

} // namespace Corvane
