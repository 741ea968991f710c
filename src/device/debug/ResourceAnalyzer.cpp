/*
 * Builds a text report of what is loaded and hands it to a log file. The loaded assets are
 * measured one by one and grouped by the first part of their address, while a walk through the
 * active and the kept scene counts objects and components. The report then gives memory, totals by
 * kind, the assets of each kind and the component classes, in that order. It is a snapshot:
 * nothing is kept between two calls.
 */
#include "device/debug/ResourceAnalyzer.h"

#include "core/LogFile.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Sound.h"
#include "engine/data/Files.h"
#include "engine/data/Format.h"
#include "engine/objects/Scene.h"
#include "engine/render/Texture.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace Corvane {

namespace {

struct LoadedObject {
    std::string Name;
    int64_t Size = 0; // bytes
    std::string Additional;
};
using LoadedObjects = std::map<std::string, std::vector<LoadedObject>>; // by the folder of their kind

// Only ever lengthens: a text longer than the width stays whole, so a long name pushes its column
// to the right instead of being cut.
std::string Padded(std::string text, size_t width, char with = ' ')
{
    text.resize(std::max(width, text.size()), with);
    return text;
}
std::string Title(const std::string& text)
{
    constexpr size_t Width = 80;
    return Padded(text, Width, '-') + "\n";
}

std::string TotalLine(const std::string& kind, int count)
{
    return " -Total " + Padded(kind, 28) + " count: " + std::to_string(count) + "\n";
}

/// What can't be asked for its size counts as the bytes of its files.
int64_t FileSize(const std::string& address)
{
    int64_t size = 0;
    // The address has no extension, so the pattern finds its files whatever their type. Each is
    // read whole just for its length, which makes a report slow when many assets are loaded.
    for (const std::string& file : eng::assetFiles().list(address + ".*"))
        size += static_cast<int64_t>(eng::assetFiles().readBytes(file).size());
    return size;
}

LoadedObject Measure(const eng::Assets::Loaded& loaded)
{
    // The kind must be compared before the cast, as the asset pointer does not carry its type.
    // Textures count their pixels in memory, all else the bytes of its files.
    if (loaded.kind == typeid(eng::Texture)) {
        const auto& texture = *static_cast<const eng::Texture*>(loaded.asset.get());
        return {loaded.address, static_cast<int64_t>(texture.pixels().size()),
            std::to_string(texture.size().x) + "x" + std::to_string(texture.size().y)};
    }
    if (loaded.kind == typeid(eng::Sound)) {
        const auto& sound = *static_cast<const eng::Sound*>(loaded.asset.get());
        return {loaded.address, FileSize(loaded.address), eng::format("{0:0.0} s", sound.seconds())};
    }
    return {loaded.address, FileSize(loaded.address), ""};
}

std::string FolderOf(const eng::Assets::Loaded& loaded)
{
    // "Textures/Hero" gives "Textures". Without a slash, find returns npos and the whole address
    // becomes the kind.
    return loaded.address.substr(0, loaded.address.find('/'));
}

int64_t SizeOf(const std::vector<LoadedObject>& objects)
{
    int64_t size = 0;
    for (const LoadedObject& object : objects)
        size += object.Size;
    return size;
}

std::string MemoryLines()
{
#ifdef __GLIBC__
    // Blocks that were mapped on their own are not part of the arena, so they are added to both
    // sums. With an arena of 100, 70 of it in use, and 50 mapped, this tells 120 allocated, 150
    // reserved and 30 unused.
    const struct mallinfo2 memory = mallinfo2();
    const auto size = [](size_t bytes) { return ResourceAnalyzer::GetSize(static_cast<int64_t>(bytes)); };
    return " -TotalAllocated: " + size(memory.uordblks + memory.hblkhd) + "\n -TotalReserved: "
        + size(memory.arena + memory.hblkhd) + "\n -TotalUnusedReserved: " + size(memory.fordblks) + "\n";
#else
    return "";
#endif
}

/// Everything in the open scenes.
struct SceneCounts {
    int Objects = 0, Components = 0;
    std::map<std::string, int> OfClass{}; // components
};

void Count(const eng::Object& object, SceneCounts& counts)
{
    ++counts.Objects;
    for (const eng::Component* component : object.components()) {
        ++counts.Components;
        // The dereferenced component gives its most derived class, so it is not counted under its
        // bases.
        ++counts.OfClass[eng::className(typeid(*component))];
    }
    for (const eng::Object* child : object.children())
        Count(*child, counts);
}

SceneCounts CountScenes()
{
    SceneCounts counts;
    for (const eng::Scene* scene : {&eng::Scenes::current().active(), &eng::Scenes::current().kept()})
        for (const eng::Object* root : scene->roots())
            Count(*root, counts);
    return counts;
}

} // namespace

std::string ResourceAnalyzer::GetSize(int64_t sizeInBytes)
{
    constexpr const char* Units[] = {"B", "KB", "MB", "GB"};
    auto size = static_cast<double>(sizeInBytes);
    size_t unit = 0;
    // Exactly 1024 still reads "1024.00 B", as only more than that moves on. The second condition
    // stops at the last unit: 5 * 1024 GB reads "5120.00 GB".
    for (; size > 1024 && unit + 1 < std::size(Units); ++unit)
        size /= 1024;
    return eng::format("{0:0.00} {1}", size, Units[unit]);
}

std::string ResourceAnalyzer::CreateLog()
{
    LoadedObjects kinds;
    for (const eng::Assets::Loaded& loaded : eng::Assets::current().loaded())
        kinds[FolderOf(loaded)].push_back(Measure(loaded));

    const SceneCounts scenes = CountScenes();
    std::string log = Title("Memory") + MemoryLines() + Title("AssetsSize")
        + TotalLine("Object", scenes.Objects) + TotalLine("Component", scenes.Components);
    // Sorts each kind in place, and the listing below relies on that order. Equal sizes go by
    // name, so that reports can be compared.
    for (auto& [kind, objects] : kinds) {
        std::sort(objects.begin(), objects.end(), [](const LoadedObject& a, const LoadedObject& b) {
            return a.Size != b.Size ? a.Size > b.Size : a.Name < b.Name;
        });
        log += " -Total " + Padded(kind, 29) + " size: " + Padded(GetSize(SizeOf(objects)), 12)
            + " Total count: " + std::to_string(objects.size()) + "\n";
    }
    for (const auto& [kind, objects] : kinds) {
        log += Title("Listing " + kind);
        for (const LoadedObject& object : objects)
            log += "   - " + Padded(object.Name, 50) + " | " + Padded(GetSize(object.Size), 12) + " | "
                + object.Additional + "\n";
    }
    log += Title("Listing components");
    for (const auto& [name, count] : scenes.OfClass)
        log += "   - " + Padded(name, 50) + " | " + std::to_string(count) + "\n";
    return log;
}

std::string ResourceAnalyzer::Analyze()
{
    return WriteLogFile("ResAn_" + eng::Scenes::current().active().name(), CreateLog());
}

} // namespace Corvane
