#pragma once

#include "engine/types/Type.h"

#include <filesystem>
#include <map>
#include <string>

namespace Corvane {

/// What the game's sources say of each field, for people who don't read them.
class FieldNotes {
public:
    static FieldNotes Read(const std::filesystem::path& sources); // of all files below; none is fine
    /// Empty where nothing is said.
    std::string Of(const eng::Type& type, const std::string& field) const;
    /// Whether there are fields of that name, and nothing is said of any.
    bool IsSilentOn(const std::string& field) const;

private:
    void AddFile(const std::filesystem::path& path);

    std::map<std::pair<std::string, std::string>, std::string> m_Notes; // by class and stored name
};

} // namespace Corvane
