#pragma once

#include "designer/FieldNotes.h"
#include "engine/data/Json.h"
#include "settings/SettingsManager.h"

#include <string>
#include <vector>

namespace eng {
class DataFolder;
}

namespace Corvane {

/// JSON as data/settings keeps it: what fits stands on one line.
std::string LayOut(const eng::Json& json);

/// The file that an object stands in, its own or a parent's, to be changed.
class AuthoredFile {
public:
    /// `assets`: the folder with "settings/" in it. Throws where nothing is written.
    AuthoredFile(eng::DataFolder& assets, std::string_view path);

    eng::Json& Object() { return *m_Object; }
    void Write(); // laid out anew
    /// Writes the file with one more child; the others' lines stay as they are.
    void AddChild(const std::string& name, eng::Json child);

private:
    eng::DataFolder& m_Assets;
    std::string m_Name;
    std::unique_ptr<eng::Json> m_Json; // all of it
    eng::Json* m_Object;
};

/// Adds a new object of that class to its parent, in a file of its own unless its siblings stand among the
/// parent's "Children". Answers all members of the class with their defaults, to choose from. Throws, and
/// changes nothing, for a path that is taken, a parent without children and a class that it doesn't take.
/// `members`: what it writes of its own.
std::string CreateSettings(eng::DataFolder& assets, std::string_view path, std::string_view className,
    const eng::Json& members = eng::Json::object());

/// Adds one that is "Like" another, with a name of its own: that becomes a text beside the other's. Answers
/// what was written.
std::string CreateLike(eng::DataFolder& assets, std::string_view path, std::string_view other);

/// Who refers to it, one line each: "Items/Units/Mage: AttackActionId".
std::vector<std::string> ReferencesTo(const SettingsManager& root, std::string_view path);

/// All its members: where each has its value from, and what it is for.
std::string Explain(const SettingsManager& root, std::string_view path, const FieldNotes& notes);

} // namespace Corvane
