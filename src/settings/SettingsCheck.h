#pragma once

#include <functional>
#include <string>
#include <unordered_set>
#include <vector>

namespace eng {
class TextValue;
}

namespace Corvane {

class SettingObject;
class SettingsManager;

/// Calls with every id, address, term and text in the object, and where it stands: "Waves[2].Label".
using TextVisitor
    = std::function<void(const std::string& path, const eng::TextValue& type, const void* value)>;
void ForEachText(const SettingObject& settings, const TextVisitor& call);

/// Every object of the tree, parents first.
std::vector<const SettingObject*> AllSettings(const SettingsManager& root);

/// Tells what is wrong with an id, term or address in any data.
class ReferenceCheck {
public:
    explicit ReferenceCheck(const SettingsManager& root);
    std::string MistakeIn(const eng::TextValue& type, const std::string& text) const; // empty: all is well

private:
    std::unordered_set<std::string> m_Assets, m_Ids;
};

/// Mistakes that don't keep the tree from loading: misspelt members, references that lead nowhere or to
/// another kind of settings, missing texts and assets, files that no parent lists. One line each.
std::vector<std::string> CheckSettings(const SettingsManager& root);

} // namespace Corvane
