#pragma once

#include "engine/data/Guid.h"

#include <memory>
#include <string_view>

namespace eng {
class Type;
}

namespace Corvane {

class SettingObject;

/// The JSON files below data/settings. Each is read once, whoever asks first: its parent, or a reference that
/// names it by its path.
class SettingsFiles {
public:
    static bool Exists(std::string_view path);
    /// The object of that file; it tells its class, which must be `expected` or derive from it. None without
    /// a file; throws for a broken one, naming the file and the line.
    static std::unique_ptr<SettingObject> Load(std::string_view path, const eng::Type& expected);
    /// Throws for a path without a file or a file without an id.
    static eng::Guid GuidOf(std::string_view path);
    /// The id of the entry of that name in one of the file's lists. Throws without one.
    static eng::Guid GuidOfRecord(std::string_view path, std::string_view name);
    static void Forget(); // once the tree stands
};

} // namespace Corvane
