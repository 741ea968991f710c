#pragma once

#include "engine/data/Guid.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace eng {
class Json;
class Type;
}

namespace Corvane {

class SettingObject;

/// JSON that tells something of a settings object.
struct SettingsPart {
    const eng::Json* Json = nullptr; // until the files are forgotten
    std::string File;

    std::string PlaceOf(const eng::Json& inside) const; // "settings/Items/Gems.json:12"
    [[noreturn]] void Fail(const eng::Json& inside, const std::string& message) const;
};

/// The JSON files below data/settings. Each is read once, whoever asks first: its parent, or a reference that
/// names it by its path. An object has a file of its own or, when it is small, stands among its parent's
/// "Children".
class SettingsFiles {
public:
    static std::string_view ParentOf(std::string_view path); // that of the root is the root
    static bool Exists(std::string_view path);
    /// The object at that path, which must be `expected` or derive from it. None where nothing is written;
    /// throws for what is broken, naming the file and the line.
    static std::unique_ptr<SettingObject> Load(std::string_view path, const eng::Type& expected);
    /// What the object is made of, each part over those before it: the "Defaults" of its collection, all of
    /// what it is "Like", and last its own members. Empty where nothing is written.
    static std::vector<SettingsPart> PartsOf(std::string_view path);
    /// Throws for a path without an object or an object without an id.
    static eng::Guid GuidOf(std::string_view path);
    /// The id of the entry of that name in one of the object's lists. Throws without one.
    static eng::Guid GuidOfRecord(std::string_view path, std::string_view name);
    static void ReadAll(); // at once, on several threads: for who needs them all
    static void Forget(); // once the tree stands, and when it goes
};

} // namespace Corvane
