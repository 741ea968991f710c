/*
 * Measures how long it takes to load the settings, and how much longer with a patch of live data.
 * For the first, fill makes a temporary folder with at least 1500 files, which load reads five
 * times. For the second, makePatch compares a changed snapshot with the released one, and loadOnce
 * loads the game's own settings with those payloads or with none. All loads end with Unload, so
 * that the next starts from nothing.
 */
#include "Measure.h"

#include "designer/SettingsCheck.h"
#include "designer/SettingsPublisher.h"
#include "designer/TemporaryFolder.h"
#include "engine/app/Engine.h"
#include "engine/data/Guid.h"
#include "engine/data/Json.h"
#include "settings/SettingsLoadPatcher.h"
#include "settings/SettingsManager.h"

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
    fs::copy("data/settings", folder / "settings", fs::copy_options::recursive);
    fs::copy("data/palette.json", folder);
    size_t count = 0;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder / "settings"))
        count += entry.is_regular_file();
    const char* const families[] = {
        "Enemies setting/Classes", "Gameplay/Castles/Spawn Presets", "Gameplay/Castles/Stages", "Items/Gems"};
    // The limit is checked after a whole turn of four families, so 1499 files become 1503.
    while (count < Files) {
        for (const char* family : families) {
            const fs::path parentFile = folder / "settings" / (std::string(family) + ".json");
            eng::Json parent = read(parentFile);
            eng::Json& children = parent["Children"];
            // Each family needs at least six children. As count grows by 4 a turn, a family uses
            // every second one of the six: from 100 on, the first takes 4, 2, 0 and 4 again. Both
            // names refer into children, so they mustn't be used once it has grown below.
            const auto& [original, inside] = children.members().at(count % 6);
            const std::string name = "copy " + std::to_string(count);
            // A child with an ID stands whole in its parent's file; otherwise its content is in a
            // file of its own.
            eng::Json copy
                = inside.find("ID") ? inside : read(folder / "settings" / family / (original + ".json"));
            // A copy with the original's ID would clash with it.
            copy["ID"] = eng::Guid::random().toShortText();
            write(folder / "settings" / family / (name + ".json"), copy);
            // The parent just names the child, as the content went into the new file. It is
            // written each time, because the next turn reads it again.
            children[name] = eng::Json::object();
            write(parentFile, parent);
            ++count;
        }
    }
}

double load()
{
    // Before the engine, so that the folder is removed only after the engine has gone.
    const TemporaryFolder folder;
    fill(folder.Path());
    const eng::Engine engine({.files = {.assetFolder = folder.Path()}});
    double best = 1e9;
    for (int i = 0; i < 5; ++i) {
        best = std::min(best, bench::timeOf<std::milli>([] { SettingsManager::LoadSetting(); }));
        // Outside the clock: makes sure that the fast time isn't that of a half empty folder.
        if (AllSettings(SettingsManager::LoadSetting()).size() < Files)
            throw std::runtime_error("not all files were loaded");
        SettingsManager::Unload();
    }
    return best;
}

constexpr size_t Changed = 200; // settings, as in a typical release of live data

/// A number more or less in each of them.
SettingsLoadPatcher::Payloads makePatch()
{
    const SettingsSnapshot released = SettingsSnapshot::Load("data");
    SettingsSnapshot now = released;
    size_t count = 0;
    for (auto& [id, entry] : now.ById) {
        // Changes the first number of a setting and leaves the rest, so 200 changes are 200
        // settings. Collections are passed over.
        for (eng::Json::Member& member : entry.Fields.members())
            if (member.value.isNumber() && !entry.IsCollection && count < Changed) {
                // Always a different value: 5 becomes 0, while 0 and -3 become 1. An equal one
                // would be no change and make no payload.
                member.value = member.value.asFloat() > 0 ? 0 : 1;
                ++count;
                break;
            }
    }
    if (count < Changed)
        throw std::runtime_error("too few settings have numbers");
    SettingsLoadPatcher::Payloads payloads;
    for (const auto& [objectId, payload] : SettingsChanges::Between(released, now).Payloads)
        payloads[objectId] = {payload};
    return payloads;
}

double loadOnce(const SettingsLoadPatcher::Payloads& payloads)
{
    SettingsLoadPatcher patcher(
        payloads, [](auto, const std::string& problem) { throw std::runtime_error(problem); });
    // Has to stand before the load, which is when patching happens. It is declared after the
    // patcher, so it ends before the patcher does.
    const eng::Subscription patching
        = SettingsManager::BeforeInitialize().subscribe({&patcher, &SettingsLoadPatcher::Patch});
    const double time = bench::timeOf<std::milli>([&] {
        SettingsManager::LoadSetting();
        // Within the clock, as finishing is part of what a patch costs.
        patcher.Finish();
    });
    SettingsManager::Unload();
    if (!payloads.empty() && patcher.Patched() < static_cast<int>(Changed))
        throw std::runtime_error("not all settings were changed");
    return time;
}

/// By how much live data makes the start longer.
double patch()
{
    const SettingsLoadPatcher::Payloads payloads = makePatch(); // with an engine of its own
    const eng::Engine engine({});
    double with = 1e9, without = 1e9;
    for (int i = 0; i < 7; ++i) {
        // Without payloads the load still goes through a patcher, so the difference is the work on
        // the changes alone. The two take turns, so that a slow spell of the machine hits both,
        // and the best of seven counts for each.
        without = std::min(without, loadOnce({}));
        with = std::min(with, loadOnce(payloads));
    }
    return with - without;
}

const bench::Register All{{"settings_load_ms", "ms", load}, {"settings_patch_ms", "ms", patch}};

} // namespace
