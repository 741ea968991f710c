#include "designer/SettingsPublisher.h"

#include "cloud/live/DataCache.h"
#include "device/BuilderData.h"
#include "engine/app/Engine.h"
#include "engine/assets/AssetRef.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Files.h"
#include "engine/text/Texts.h"
#include "settings/SettingsCheck.h"
#include "settings/SettingsFiles.h"
#include "settings/SettingsLoadPatcher.h"
#include "settings/SettingsManager.h"
#include "ui/LocalizedTermId.h"

#include <algorithm>

namespace Corvane {

namespace {

constexpr const char* NeverInKeys = "~.#$[]"; // "~" stands for "/" there

/// Whatever settings of that version may name, besides other settings.
std::set<std::string> FindTextsAndAssets()
{
    std::set<std::string> names;
    const eng::Folder& files = eng::assetFiles();
    for (const std::string& file : files.list("**/*"))
        names.insert(WithoutEnding(file));
    for (const std::string& file :
        files.list("texts/" + eng::Texts::current().languages().front().code + "/*.json")) {
        const eng::Json terms = eng::Json::parse(files.readText(file), file);
        for (const auto& [term, text] : terms.members())
            names.insert(term);
    }
    return names;
}

std::string ReadVersion()
{
    constexpr std::string_view File = "BuilderData.json";
    BuilderData build;
    eng::fromJson(eng::Json::parse(eng::assetFiles().readText(File), File), build);
    return build.GetVersionText();
}

bool IsName(const eng::TextValue& type)
{
    return type.type() == typeid(LocalizedTermId) || dynamic_cast<const eng::AssetAddressValue*>(&type)
        || eng::className(type.type()).starts_with("SettingsID<");
}

/// One line for each value that differs. `now` may lack members that are as before.
void AddLines(const std::string& place, const eng::Json& before, const eng::Json& now, const ReadableIds& ids,
    std::vector<std::string>& lines)
{
    if (before == now)
        return;
    if (before.isObject() && now.isObject()) {
        for (const auto& [name, value] : now.members())
            if (name != "ID")
                AddLines(place + (place.ends_with(' ') ? "" : ".") + name, before[name], value, ids, lines);
    } else if (before.isList() && now.isList() && before.size() == now.size()) {
        for (size_t i = 0; i < now.size(); ++i)
            AddLines(place + "[" + std::to_string(i) + "]", before.at(i), now.at(i), ids, lines);
    } else {
        lines.push_back(place + " " + ids.In(before).toText() + " -> " + ids.In(now).toText());
    }
}

/// All members and classes in it.
void AddNames(const eng::Json& json, std::set<std::string>& names)
{
    if (json.isList())
        for (const eng::Json& item : json.items())
            AddNames(item, names);
    if (json.isObject())
        for (const auto& [name, value] : json.members()) {
            names.insert(name == "$type" ? value.asText() : name);
            AddNames(value, names);
        }
}

/// What keeps a payload from making the one of the other; empty when it can.
std::string FindObstacle(const SettingsSnapshot::Entry& before, const SettingsSnapshot::Entry& now)
{
    if (before.Path != now.Path)
        return "was " + before.Path;
    if (before.Class != now.Class)
        return "is a " + now.Class + " now, no " + before.Class;
    return "";
}

} // namespace

void SettingsSnapshot::Add(SettingObject& setting)
{
    const std::string &path = setting.GetPath(), parent(SettingsFiles::ParentOf(path));
    const bool isCollection = dynamic_cast<const BaseSettingsCollection*>(&setting);
    Entry entry{path, eng::className(setting), {}, isCollection, DescribeSetting(setting), {}};
    if (isCollection || path.find('/') != std::string::npos)
        entry.ObjectId = std::string(SettingsLoadPatcher::Prefix) + (isCollection ? path : parent);
    ForEachText(setting, [&](const std::string& member, const eng::TextValue& type, const void* value) {
        if (const std::string name = type.get(value); !name.empty() && IsName(type))
            entry.Names[member] = name;
    });
    Ids.Add(setting.GetId(), path, entry.Fields);
    Children[parent].push_back(setting.GetId());
    ById[setting.GetId()] = std::move(entry);
}

SettingsSnapshot SettingsSnapshot::Load(const std::string& assets)
{
    const eng::Engine engine({.files = {.assetFolder = assets}});
    const std::shared_ptr<void> atEnd(nullptr, [](void*) { SettingsManager::Unload(); });
    SettingsSnapshot snapshot;
    snapshot.TextsAndAssets = FindTextsAndAssets();
    snapshot.Version = ReadVersion();
    const eng::Subscription loading
        = SettingsManager::BeforeInitialize().subscribe({&snapshot, &SettingsSnapshot::Add});
    snapshot.Mistakes = LoadAndCheckSettings();
    return snapshot;
}

SettingsChanges SettingsChanges::Between(const SettingsSnapshot& released, const SettingsSnapshot& now)
{
    SettingsChanges changes;
    std::vector<std::string>& refused = changes.OnlyWithAVersion;
    std::map<std::string, SettingsPayload> payloads;
    std::set<std::string> used;
    for (const auto& [id, entry] : now.ById) {
        const auto old = released.ById.find(id);
        const std::string obstacle = old == released.ById.end() ? "is new" : FindObstacle(old->second, entry);
        if (!obstacle.empty()) {
            refused.push_back(entry.Path + " " + obstacle);
            continue;
        }
        const std::optional<eng::Json> difference = DiffSetting(old->second.Fields, entry.Fields);
        if (!difference)
            continue;
        if (entry.ObjectId.find_first_of(NeverInKeys) != std::string::npos)
            refused.push_back(entry.Path + ": the cloud can't store a path with one of " + NeverInKeys);
        AddLines(entry.Path + ": ", old->second.Fields, *difference, now.Ids,
            entry.ObjectId.empty() ? refused : changes.Lines);
        for (const auto& [member, name] : entry.Names)
            if (!released.ById.contains(name) && !released.TextsAndAssets.contains(name))
                refused.push_back(entry.Path + ": " + member + " names " + now.Ids(name) + ", which is new");
        AddNames(*difference, used);
        if (entry.ObjectId.empty())
            continue;
        SettingsPayload& payload = payloads[entry.ObjectId];
        if (entry.IsCollection)
            payload.Collection = *difference;
        else
            payload.Settings.push_back(*difference);
    }
    for (const auto& [id, entry] : released.ById)
        if (!now.ById.contains(id))
            refused.push_back(entry.Path + " is gone");
    for (const auto& [parent, children] : now.Children)
        if (const auto old = released.Children.find(parent); old != released.Children.end()
            && old->second != children && std::ranges::is_permutation(old->second, children))
            refused.push_back(parent + ": its children stand in another order");
    for (const std::string& news : now.Code.NewsSince(released.Code, used))
        refused.push_back("in the code, " + news);
    std::ranges::sort(changes.Lines);
    std::ranges::sort(refused);
    for (const auto& [objectId, payload] : payloads)
        changes.Payloads[objectId] = payload.ToText();
    return changes;
}

eng::Task<int> PublishSettings(FirebaseCloudService cloud, SettingsChanges changes, ChangelistNote note)
{
    if (!changes.OnlyWithAVersion.empty())
        throw eng::Error(eng::ErrorKind::Argument, "only a new version brings all of this to players");
    if (changes.Payloads.empty()) // players would stay with what was released before
        throw eng::Error(eng::ErrorKind::Argument, "nothing differs from the players' version");
    std::vector<DataNode> nodes;
    for (const auto& [objectId, payload] : changes.Payloads) {
        nodes.push_back({objectId, DataCache::HashOf(payload)});
        co_await cloud.PutObjectData(nodes.back(), payload);
    }
    co_return co_await cloud.PutToc(std::move(nodes), std::move(note));
}

} // namespace Corvane
