#pragma once

#include "engine/data/DescribedJson.h"

#include <optional>

namespace Corvane {

/// Small JSON files in the player's folder, each named after its key. A failure is reported, and never leaves
/// these calls.
class LocalDataUtility {
public:
    static bool DataExists(std::string_view dataKey);
    /// Nobody waits for the disk, not even a battle; all other calls see at once what was saved.
    static void Save(std::string_view json, std::string_view dataKey);
    static std::optional<std::string> LoadText(
        std::string_view dataKey); // none for a missing or unreadable file
    static bool Delete(std::string_view dataKey);
    /// Tries each file but those; answers which of the others are left.
    static std::vector<std::string> DeleteAll(const std::vector<std::string>& kept = {});

    template <class T> static void SaveObject(const T& object, std::string_view dataKey)
    {
        Save(eng::toJson(object).toText(), dataKey);
    }
    /// Over the object: fields that the file lacks keep their values. It stays as it was when the file can't
    /// be read.
    template <class T> static bool LoadObject(T& object, std::string_view dataKey)
    {
        const std::optional<eng::Json> json = LoadJson(dataKey);
        return json && Read(*json, eng::typeOf(object), &object, dataKey);
    }

private:
    static std::optional<eng::Json> LoadJson(std::string_view dataKey);
    static bool Read(const eng::Json& json, const eng::Type& type, void* object, std::string_view dataKey);
};

} // namespace Corvane
