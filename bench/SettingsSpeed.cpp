#include "Measure.h"

#include "engine/app/Engine.h"
#include "engine/data/Guid.h"
#include "engine/data/Json.h"
#include "settings/SettingsCheck.h"
#include "settings/SettingsManager.h"

#include <chrono>
#include <filesystem>
#include <fstream>

using namespace Corvane;

namespace {

namespace fs = std::filesystem;

constexpr size_t Files = 1500; // as many as the finished game may have

eng::Json read(const fs::path& file)
{
    std::ifstream stream(file);
    return eng::Json::parse(std::string(std::istreambuf_iterator<char>(stream), {}), file.string());
}
void write(const fs::path& file, const eng::Json& json)
{
    std::ofstream(file) << json.toText(eng::JsonStyle::Indented);
}

/// The game's own settings, with copies of its largest families under new ids.
void fill(const fs::path& folder)
{
    fs::create_directories(folder);
    fs::copy("data/settings", folder / "settings", fs::copy_options::recursive);
    fs::copy("data/palette.json", folder);
    size_t count = 0;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder / "settings"))
        count += entry.is_regular_file();
    const char* const families[] = {
        "Enemies setting/Classes", "Gameplay/Castles/Spawn Presets", "Gameplay/Castles/Stages", "Items/Gems"};
    while (count < Files) {
        for (const char* family : families) {
            const fs::path parentFile = folder / "settings" / (std::string(family) + ".json");
            eng::Json parent = read(parentFile);
            const std::string original = parent["K"].at(count % 6)["N"].asText(),
                              name = "copy " + std::to_string(count);
            eng::Json copy = read(folder / "settings" / family / (original + ".json"));
            copy["ID"] = eng::Guid::random().toShortText();
            write(folder / "settings" / family / (name + ".json"), copy);
            parent["K"].add(eng::Json::object({{"N", name}}));
            write(parentFile, parent);
            ++count;
        }
    }
}

double load()
{
    const fs::path folder = fs::temp_directory_path() / ("bastionfall-speed-" + eng::Guid::random().toText());
    fill(folder);
    eng::EngineOptions options;
    options.files.assetFolder = folder.string();
    const eng::Engine engine(options);
    double best = 1e9;
    for (int i = 0; i < 5; ++i) {
        const auto start = std::chrono::steady_clock::now();
        const SettingsManager& root = SettingsManager::LoadSetting();
        const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
        best = std::min(best, taken.count());
        if (AllSettings(root).size() < Files)
            throw std::runtime_error("not all files were loaded");
        SettingsManager::Unload();
    }
    fs::remove_all(folder);
    return best;
}

const bench::Register All{{"settings_load_ms", "ms", load}};

} // namespace
