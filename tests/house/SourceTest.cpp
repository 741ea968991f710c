#include "engine/types/Type.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

// The house rules that a compiler doesn't check.

namespace {

namespace fs = std::filesystem;

/// From the lowest floor to the highest. A file lies on the first one that its path begins with.
const std::vector<std::string> Floors = {"engine/base", "engine/types", "engine/objects", "engine/tasks",
    "engine/data", "engine/assets", "engine", "core", "platform", "framework", "settings", "userdata", "ui",
    "cloud", "inventory", "abilities", "battle", "castle", "cards", "shop", "events", "quests", "tutorial",
    "offers", "minigames", "ads", "inbox", "device", "desktop", "game"};

const char* const LibrariesForSourcesOnly[]
    = {"pugixml", "SDL", "epoxy/", "ft2build", "freetype/", "openssl/", "curl/"};

struct Source {
    std::string path; // from src/
    std::vector<std::string> lines;

    bool isHeader() const { return path.ends_with(".h"); }
    std::string place(size_t line) const { return "src/" + path + ":" + std::to_string(line + 1); }
};

std::vector<Source> allSources()
{
    std::vector<Source> sources;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator("src")) {
        if (!entry.is_regular_file())
            continue;
        Source& source = sources.emplace_back(fs::relative(entry.path(), "src").string());
        std::ifstream file(entry.path());
        for (std::string line; std::getline(file, line);)
            source.lines.push_back(line);
    }
    return sources;
}

/// What stands between `opening` and `closing`, if the line begins so.
std::string argument(const std::string& line, const std::string& opening, const char* closing)
{
    return line.starts_with(opening)
        ? line.substr(opening.size(), line.find_first_of(closing, opening.size()) - opening.size())
        : "";
}

size_t floorOf(const std::string& path)
{
    for (size_t floor = 0; floor < Floors.size(); ++floor) {
        if (path.starts_with(Floors[floor] + "/"))
            return floor;
    }
    return Floors.size();
}

/// Interfaces, settings, ids, saved modules and records: told by their names, or by having no source of their
/// own.
bool isOpenToAll(const std::string& header)
{
    if (header.starts_with("engine/"))
        return false;
    const std::string name = fs::path(header).stem();
    if (name.size() > 1 && name[0] == 'I' && std::isupper(name[1]) && std::islower(name.back()))
        return true;
    for (const char* ending : {"Setting", "Settings", "Id", "ID", "Data", "Info"}) {
        if (name.ends_with(ending))
            return true;
    }
    return !fs::exists(fs::path("src") / fs::path(header).replace_extension(".cpp"));
}

} // namespace

TEST(Sources, IncludeWhatLiesOnTheirFloorOrBelow)
{
    for (const Source& source : allSources()) {
        const size_t floor = floorOf(source.path);
        EXPECT_LT(floor, Floors.size())
            << "src/" << source.path << " lies on no floor: name its folder in " << __FILE__;
        for (size_t i = 0; i < source.lines.size(); ++i) {
            const std::string header = argument(source.lines[i], "#include \"", "\"");
            if (!header.empty() && floorOf(header) > floor && !isOpenToAll(header)) {
                ADD_FAILURE()
                    << source.place(i) << ": " << header
                    << " lies on a higher floor. Ask through an interface "
                    << "(IThing.h) or listen to a message; only interfaces, settings, ids, saved modules and "
                    << "records are open to all floors.";
            }
        }
    }
}

TEST(Sources, KeepHeavyLibrariesOutOfHeaders)
{
    for (const Source& source : allSources()) {
        for (size_t i = 0; source.isHeader() && i < source.lines.size(); ++i) {
            const std::string header = argument(source.lines[i], "#include <", ">");
            for (const char* library : LibrariesForSourcesOnly) {
                EXPECT_FALSE(header.starts_with(library))
                    << source.place(i) << ": every file that includes this one "
                    << "would read " << header << " too. Include it in a .cpp.";
            }
        }
    }
}

TEST(Sources, AreLaidOutAlike)
{
    if (std::system("tools/format --version | grep -q 'version 19'") == 0) // others differ in a few lines
        EXPECT_EQ(std::system("tools/format --dry-run --Werror"), 0) << "tools/format mends it.";
}

TEST(Sources, HaveAtMost600Lines)
{
    for (const Source& source : allSources())
        EXPECT_LE(source.lines.size(), 600u) << "src/" << source.path << " holds two ideas: split it.";
}

TEST(Sources, RegisterEveryDescribedClass)
{
    for (const Source& source : allSources()) {
        for (size_t i = 0; i < source.lines.size(); ++i) {
            const std::string name = argument(source.lines[i], "    DESCRIBED(", ",)");
            if (!name.empty())
                EXPECT_TRUE(eng::Type::find(name))
                    << source.place(i) << ": the program doesn't know " << name;
        }
    }
}
