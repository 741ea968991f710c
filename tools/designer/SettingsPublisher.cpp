/*
 * Compares two states of the settings and turns what differs into payloads for the cloud.
 * SettingsSnapshot::Load gathers one state through Add while the tree loads. Between holds the new
 * state against the released one and against what everybody has by now; what a payload can't bring
 * goes to OnlyWithAVersion, and PublishSettings refuses to start while anything stands there.
 * CompareChangelists tells how two sets of payloads differ, such as FetchPayloads reads.
 */
#include "designer/SettingsPublisher.h"

#include "cloud/live/DataCache.h"
#include "designer/SettingsCheck.h"
#include "device/BuilderData.h"
#include "engine/app/Engine.h"
#include "engine/assets/AssetRef.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Files.h"
#include "engine/text/Texts.h"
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
    std::set<std::string> names = AssetAddresses();
    const eng::Folder& files = eng::assetFiles();
    // The terms are taken from the first language alone, so a term that only another language has
    // isn't among the names.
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
    return type.type() == typeid(LocalizedTermId) || type.type() == typeid(eng::Hue)
        || dynamic_cast<const eng::AssetAddressValue*>(&type)
        || eng::className(type.type()).starts_with("SettingsID<");
}

/// One line for each value that differs. `now` may lack members that are as before.
void AddLines(const std::string& place, const eng::Json& before, const eng::Json& now, const ReadableIds& ids,
    std::vector<std::string>& lines)
{
    if (before == now)
        return;
    if (before.isObject() && now.isObject()) {
        // Goes by the members of `now`, so one that only `before` has isn't told: it counts as
        // unchanged. "ID" says which item this is and is no change either.
        for (const auto& [name, value] : now.members())
            if (name != "ID")
                AddLines(place + (place.ends_with(' ') ? "" : ".") + name, before[name], value, ids, lines);
    } else if (before.isList() && now.isList() && before.size() == now.size()) {
        // Lists of the same length are compared entry by entry. If the lengths differ, the last
        // branch tells both lists whole.
        for (size_t i = 0; i < now.size(); ++i)
            AddLines(place + "[" + std::to_string(i) + "]", before.at(i), now.at(i), ids, lines);
    } else {
        // With 5 before and 7 now this reads "Items/Gems/Pearl: Price 5 -> 7". The first place
        // ends with a space, by which the callers' step above knows to put no dot before the first
        // member.
        lines.push_back(place + " " + ids.In(before).toText() + " -> " + ids.In(now).toText());
    }
}

/// `path`: member names with "/" between them. None when it leads nowhere.
const eng::Json* FindValue(const eng::Json& fields, std::string_view path)
{
    const eng::Json* value = &fields;
    while (value && !path.empty()) {
        const size_t end = std::min(path.find('/'), path.size());
        value = value->isObject() ? value->find(path.substr(0, end)) : nullptr;
        // The last step has no "/" behind it, and end + 1 would then be past the end, hence the
        // min. Lists can't be entered: a step into one gives null.
        path.remove_prefix(std::min(end + 1, path.size()));
    }
    return value;
}

void AddSharedLists(const std::string& place, const eng::Json& before, const eng::Json& everybody,
    const eng::Json& difference, std::vector<std::string>& lists)
{
    // Where everybody still has the released value, no payload has touched it, and nothing below
    // can be shared.
    if (before == everybody)
        return;
    // This list was changed for everybody already, and the difference writes it too. It is told as
    // a whole, without a look at its entries.
    if (difference.isList())
        lists.push_back(place);
    else if (difference.isObject() && before.isObject() && everybody.isObject())
        for (const auto& [name, value] : difference.members())
            AddSharedLists(place + (place.ends_with(' ') ? "" : ".") + name, before[name], everybody[name],
                value, lists);
}

/// All members and classes in it.
void AddNames(const eng::Json& json, std::set<std::string>& names)
{
    if (json.isList())
        for (const eng::Json& item : json.items())
            AddNames(item, names);
    if (json.isObject())
        for (const auto& [name, value] : json.members()) {
            // The text of "$type" is a class and goes in by its value; other members go in by
            // their name.
            names.insert(name == "$type" ? value.asText() : name);
            AddNames(value, names);
        }
}

/// What changes is told anyway.
void AddKeptLine(const SettingsSnapshot::Entry& entry, const eng::Json& everybody, std::string path,
    const ReadableIds& ids, std::vector<std::string>& lines)
{
    const eng::Json *value = FindValue(entry.Fields, path), *theirs = FindValue(everybody, path);
    // Told only if the new settings and everybody's have the same value there.
    if (!value || !theirs || *value != *theirs)
        return;
    std::ranges::replace(path, '/', '.');
    lines.push_back(entry.Path + ": " + path + " stays " + ids.In(*value).toText());
}

/// What keeps a payload from making the one of the other; empty when it can.
std::string FindObstacle(const SettingsSnapshot::Entry& before, const SettingsSnapshot::Entry& now)
{
    // The path is compared first, so a setting that has both moved and changed its class is told
    // as moved.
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
    // A setting without a payload of its own goes into its parent's, so several entries can have
    // the same ObjectId. Between and CompareChangelists gather them by it.
    const bool hasPayload = SettingsLoadPatcher::HasPayload(setting);
    Entry entry{path, eng::className(setting),
        std::string(SettingsLoadPatcher::Prefix) + (hasPayload ? path : parent), hasPayload,
        DescribeSetting(setting), {}};
    ForEachText(setting, [&](const std::string& member, const eng::TextValue& type, const void* value) {
        if (const std::string name = type.get(value); !name.empty() && IsName(type))
            entry.Names[member] = name;
    });
    Ids.Add(setting.GetId(), path, entry.Fields);
    Children[parent].push_back(setting.GetId());
    // The entry is moved away here, so Ids.Add has to read its Fields before this.
    ById[setting.GetId()] = std::move(entry);
}

SettingsSnapshot SettingsSnapshot::Load(const std::string& assets)
{
    const eng::Engine engine({.files = {.assetFolder = assets}});
    // Locals end in reverse order: declared after the engine, this unloads the settings while the
    // engine still exists.
    const std::shared_ptr<void> atEnd(nullptr, [](void*) { SettingsManager::Unload(); });
    SettingsSnapshot snapshot;
    snapshot.TextsAndAssets = FindTextsAndAssets();
    snapshot.Palette = eng::readPalette(eng::assetFiles().readText("palette.json"));
    snapshot.Version = ReadVersion();
    // Must stand before the load, or Add would miss the settings. The subscription holds the
    // address of `snapshot` and, declared later, ends before it.
    const eng::Subscription loading
        = SettingsManager::BeforeInitialize().subscribe({&snapshot, &SettingsSnapshot::Add});
    snapshot.Mistakes = LoadAndCheckSettings();
    return snapshot;
}

// Takes `cloud` by value because a coroutine outlives its first suspension, when a reference might
// be gone. A changelist of 0 or less gives no payloads and asks the cloud for nothing.
eng::Task<PayloadsById> FetchPayloads(FirebaseCloudService cloud, int changelist)
{
    PayloadsById payloads;
    if (changelist > 0)
        for (const DataNode& node : co_await cloud.GetToc(changelist))
            payloads[node.FullId] = SettingsPayload::Parse(co_await cloud.GetObjectData(node));
    co_return payloads;
}

KeptPaths FindKeptPaths(const SettingsSnapshot& settings, const std::vector<std::string>& values)
{
    KeptPaths kept;
    for (const std::string& value : values) {
        // In "Items/Gems/Pearl: Price" the colon is at 16 and the member starts at 18. Without a
        // colon both cuts stop at the end, `member` is empty, and the value is refused below.
        const size_t colon = std::min(value.find(": "), value.size());
        const auto entry = std::ranges::find(
            settings.ById, value.substr(0, colon), [](const auto& named) { return named.second.Path; });
        std::string member = value.substr(std::min(colon + 2, value.size()));
        std::ranges::replace(member, '.', '/');
        if (entry == settings.ById.end() || member.empty() || !FindValue(entry->second.Fields, member))
            throw eng::Error(eng::ErrorKind::Argument,
                "there is no value \"" + value + "\": write it like \"Items/Gems/Pearl: Price\"");
        // The key has the id in place of the path, as Between looks for its entries by id + "/".
        kept.insert(entry->first + "/" + member);
    }
    return kept;
}

SettingsChanges SettingsChanges::Between(
    const SettingsSnapshot& released, const SettingsSnapshot& now, const ExperimentGround& ground)
{
    SettingsChanges changes;
    std::vector<std::string>& refused = changes.OnlyWithAVersion;
    std::map<std::string, SettingsPayload> payloads;
    std::set<std::string> used;
    for (const auto& [id, entry] : now.ById) {
        const auto old = released.ById.find(id);
        // A setting that is new, moved or of another class has nothing to be compared with, so it
        // is refused and gets no payload.
        const std::string obstacle = old == released.ById.end() ? "is new" : FindObstacle(old->second, entry);
        if (!obstacle.empty()) {
            refused.push_back(entry.Path + " " + obstacle);
            continue;
        }
        const eng::Json& before = old->second.Fields;
        const auto payload = ground.Everybody.find(entry.ObjectId);
        // What players have is the released setting together with its item in the present payload,
        // if there is one. The difference is made against both.
        const eng::Json everybody
            = WithItem(before, payload == ground.Everybody.end() ? nullptr : payload->second.Find(id));
        const std::optional<eng::Json> difference = DiffSetting(before, entry.Fields, everybody, ground.Kept);
        if (!difference)
            continue;
        if (entry.ObjectId.find_first_of(NeverInKeys) != std::string::npos)
            refused.push_back(entry.Path + ": the cloud can't store a path with one of " + NeverInKeys);
        AddLines(entry.Path + ": ", everybody, *difference, now.Ids, changes.Lines);
        AddSharedLists(entry.Path + ": ", before, everybody, *difference, changes.SharedLists);
        for (const std::string& path : ground.Kept)
            if (path.starts_with(id + "/"))
                AddKeptLine(entry, everybody, path.substr(id.size() + 1), now.Ids, changes.Lines);
        // A changed setting may name only what the released version knows: a setting's id, a text
        // or asset, or a colour of its palette.
        for (const auto& [member, name] : entry.Names)
            if (!released.ById.contains(name) && !released.TextsAndAssets.contains(name)
                && !released.Palette.contains(name))
                refused.push_back(entry.Path + ": " + member + " names " + now.Ids(name) + ", which is new");
        AddNames(*difference, used);
        SettingsPayload& own = payloads[entry.ObjectId];
        // The setting that the payload belongs to fills Collection; those that share their
        // parent's payload are added to Settings.
        if (entry.IsCollection)
            own.Collection = *difference;
        else
            own.Settings.push_back(*difference);
    }
    for (const auto& [id, entry] : released.ById)
        if (!now.ById.contains(id))
            refused.push_back(entry.Path + " is gone");
    // Only the same children in another order are told here. One that was added or has gone is
    // refused above.
    for (const auto& [parent, children] : now.Children)
        if (const auto old = released.Children.find(parent); old != released.Children.end()
            && old->second != children && std::ranges::is_permutation(old->second, children))
            refused.push_back(parent + ": its children stand in another order");
    // `used` holds just the members and classes that stand in the differences, so it has to be
    // complete by now.
    for (const std::string& news : now.Code.NewsSince(released.Code, used))
        refused.push_back("in the code, " + news);
    // The entries came in the order of their ids; sorted, the lines stand by path.
    std::ranges::sort(changes.Lines);
    std::ranges::sort(refused);
    for (const auto& [objectId, payload] : payloads)
        changes.Payloads[objectId] = payload.ToText();
    return changes;
}

ChangelistComparison CompareChangelists(
    const SettingsSnapshot& released, const PayloadsById& before, const PayloadsById& now)
{
    ChangelistComparison result;
    PayloadsById all = before;
    // insert leaves the keys that are there as they are. That does no harm: the loop takes just
    // the ids from `all` and looks both payloads up again.
    all.insert(now.begin(), now.end());
    const auto of = [](const PayloadsById& payloads, const std::string& objectId) {
        const auto found = payloads.find(objectId);
        return found == payloads.end() ? SettingsPayload() : found->second;
    };
    for (const auto& [objectId, payload] : all) {
        const auto [older, newer, sameCount] = WithoutSharedItems(of(before, objectId), of(now, objectId));
        result.SameCount += sameCount;
        // Both payloads are laid over the same released fields, so a value that one of them lacks
        // is compared as it was released.
        for (const auto& [id, entry] : released.ById)
            if (entry.ObjectId == objectId)
                AddLines(entry.Path + ": ", WithItem(entry.Fields, older.Find(id)),
                    WithItem(entry.Fields, newer.Find(id)), released.Ids, result.Lines);
    }
    std::ranges::sort(result.Lines);
    return result;
}

eng::Task<int> PublishSettings(FirebaseCloudService cloud, SettingsChanges changes, ChangelistNote note)
{
    // Both refusals come before the first upload, so a refused call leaves the cloud as it was.
    if (!changes.OnlyWithAVersion.empty())
        throw eng::Error(eng::ErrorKind::Argument, "only a new version brings all of this to players");
    if (changes.Payloads.empty()) // players would stay with what was released before
        throw eng::Error(eng::ErrorKind::Argument, "nothing differs from what players have");
    std::vector<DataNode> nodes;
    for (const auto& [objectId, payload] : changes.Payloads) {
        nodes.push_back({objectId, DataCache::HashOf(payload)});
        // The reference to nodes.back() has to last until the upload is done; nothing is added to
        // `nodes` in the meantime.
        co_await cloud.PutObjectData(nodes.back(), payload);
    }
    // Comes last: if an upload above throws, no PutToc follows, and nodes are handed over only
    // after their data were put.
    co_return co_await cloud.PutToc(std::move(nodes), std::move(note));
}

} // namespace Corvane
