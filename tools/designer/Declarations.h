#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace Corvane {

/// What settings can hold, as the game's sources declare it: classes with their fields, and enumerations. Two
/// versions of the data only mean the same to two games that agree in this.
class Declarations {
public:
    static Declarations Read(const std::filesystem::path& sources); // of all files below; none is fine

    /// What a game with the `older` declarations takes otherwise, one line each. Classes and fields that are
    /// new only count when they are in use. Nothing when one of the two is unknown.
    std::vector<std::string> NewsSince(const Declarations& older, const std::set<std::string>& used) const;

private:
    struct Class {
        std::set<std::string> Bases, Parts; // names in what it derives from, and in its fields' types
        std::map<std::string, std::string> Fields; // whole declarations, by their stored names
    };
    void AddFile(const std::string& code);
    std::set<std::string> FindClassesOfSettings() const;

    std::map<std::string, Class> m_Classes; // an enumeration is one with a single field
};

} // namespace Corvane
