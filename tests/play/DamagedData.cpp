#include "play/DamagedData.h"

#include "battle/run/StagePlayer.h"
#include "designer/DataCheck.h"
#include "engine/app/Engine.h"
#include "engine/data/Random.h"
#include "settings/SettingsManager.h"

#include <algorithm>
#include <cctype>
#include <fstream>

#include <unistd.h>

namespace Corvane {
namespace {

namespace fs = std::filesystem;

/// The game's data, but for one file of its own.
class DamagedData {
public:
    explicit DamagedData(eng::Generator& chance)
    {
        std::vector<fs::path> files;
        for (const auto& entry : fs::recursive_directory_iterator("data")) {
            const fs::path copy = m_Folder.Path() / entry.path();
            if (entry.is_directory())
                fs::create_directories(copy);
            else
                fs::create_symlink(fs::absolute(entry.path()), copy);
            if (const fs::path ending = entry.path().extension(); ending == ".json" || ending == ".xml")
                files.push_back(entry.path());
        }
        std::ranges::sort(files); // the folder's order isn't the same everywhere
        const fs::path& file = files[chance.range(size_t(0), files.size())];
        std::ifstream original(file);
        const std::string text = Damage({std::istreambuf_iterator(original), {}}, chance);
        fs::remove(m_Folder.Path() / file);
        std::ofstream(m_Folder.Path() / file) << text;
        File = file.lexically_relative("data");
        std::fprintf(
            stderr, "%s:\n%s\n", file.c_str(), text.substr(0, 4000).c_str()); // the last word of a crash
    }
    std::string Assets() const { return m_Folder.Path() + "/data"; }

    std::string File; // that is damaged

private:
    /// As hands do it: a value of another kind, a line too many or too few, half a file.
    static std::string Damage(std::string text, eng::Generator& chance)
    {
        const auto any = [&](size_t count) { return chance.range(size_t(0), std::max<size_t>(count, 1)); };
        constexpr const char* Values[] = {"-1", "0", "1e300", "9223372036854775807", "\"\"", "\"x\"", "null",
            "[]", "{}", "true", "\"gold\"", "-0.0001"};
        const size_t kind = any(10);
        if (kind == 0)
            return text.substr(0, any(text.size()));
        if (kind == 1 && !text.empty()) {
            text[any(text.size())] ^= static_cast<char>(1 << any(7));
            return text;
        }
        std::vector<std::pair<size_t, size_t>> lines, values; // begin and size
        for (size_t at = 0; at < text.size();) {
            const size_t end = std::min(text.find('\n', at), text.size() - 1) + 1;
            lines.emplace_back(at, end - at);
            at = end;
        }
        for (size_t at = text.find_first_of(":="); at != std::string::npos;
            at = text.find_first_of(":=", at + 1)) {
            const size_t begin = text.find_first_not_of(" ", at + 1);
            if (begin == std::string::npos)
                break;
            const size_t end
                = text[begin] == '"' ? text.find('"', begin + 1) + 1 : text.find_first_of(",}]\n />", begin);
            if (end != std::string::npos && end > begin)
                values.emplace_back(begin, end - begin);
        }
        if (kind <= 3 && !lines.empty()) {
            const auto [begin, size] = lines[any(lines.size())];
            return kind == 2 ? text.erase(begin, size) : text.insert(begin, text.substr(begin, size));
        }
        if (values.empty())
            return "";
        const auto [begin, size] = values[any(values.size())];
        if (kind <= 5) { // another one of the same file
            const auto [other, otherSize] = values[any(values.size())];
            return text.replace(begin, size, text.substr(other, otherSize));
        }
        std::string value = Values[any(std::size(Values))];
        if (text[begin] == '"' && value.front() != '"') // XML has no other
            value = '"' + value + '"';
        return text.replace(begin, size, value);
    }

    const TemporaryFolder m_Folder;
};

std::string Check(const DamagedData& data)
{
    eng::Engine engine({.files = {.assetFolder = data.Assets()}});
    std::string text;
    for (const std::string& mistake : CheckData(engine))
        text += mistake + "\n";
    SettingsManager::Unload();
    return text;
}

/// Up to the hub, through a battle and back. What the game says of its failure.
std::string Play(const DamagedData& data)
{
    StagePlayer player(Player::Phone{.Assets = data.Assets()});
    player.Begin();
    player.PlayToTheEnd();
    return player.Errors;
}

/// As it was before the damage; empty if there is no such file.
std::string TextOf(const fs::path& file)
{
    std::ifstream stream("data" / file);
    std::string text;
    std::getline(stream, text, '\0'); // an iterator throws for a folder, and hides the message that names it
    return text;
}

/// References leave out "settings/", and may go on to a part of the file: "BattlePass/Passes/Royal".
bool Names(const std::string& text, const fs::path& file)
{
    fs::path place = *file.begin() == "settings" ? file.lexically_relative("settings") : file;
    const std::string address = '"' + place.replace_extension().string();
    return text.find(address + '"') != std::string::npos || text.find(address + '/') != std::string::npos;
}

/// Names the file, or what is made from it ("Commander" from "commander"), or a file that names it or that
/// it named: there something may be missing now.
bool LeadsTo(const std::string& mistakes, const fs::path& damaged)
{
    const std::string name = damaged.stem();
    const auto same = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    if (!std::ranges::search(mistakes, name, same).empty())
        return true;
    const fs::path blamed = mistakes.substr(0, mistakes.find(':'));
    const std::string text = TextOf(blamed);
    return !text.empty() && (Names(text, damaged) || Names(TextOf(damaged), blamed));
}

} // namespace

void PlayWithDamagedFile(uint32_t seed)
{
    constexpr unsigned Patience = 600; // seconds
    alarm(Patience);
    eng::Generator chance(seed);
    const DamagedData data(chance);
    std::string mistakes = Check(data);
    if (mistakes.empty())
        try {
            mistakes = Play(data);
        } catch (const std::exception& error) {
            mistakes = error.what();
        }
    if (!mistakes.empty())
        EXPECT_TRUE(LeadsTo(mistakes, data.File)) << mistakes;
}

} // namespace Corvane
