#include "designer/SettingsPublisher.h"

#include "cloud/live/DataCache.h"
#include "settings/SettingsLoadPatcher.h"
#include "settings/SettingsPayload.h"

#include <algorithm>

namespace Corvane {

namespace {

std::string ObjectIdOf(const SettingObject& collection)
{
    return std::string(SettingsLoadPatcher::Prefix) + collection.GetPath();
}

void AddChildren(const BaseSettingsCollection& parent, bool isRoot, SettingsSnapshot& snapshot)
{
    for (size_t i = 0; i < parent.GetChildCount(); ++i) {
        const SettingObject& child = parent.GetChild(i);
        const auto* collection = dynamic_cast<const BaseSettingsCollection*>(&child);
        if (collection || !isRoot) // what lies beside the collections has no payload
            snapshot.ById[child.GetId()] = {child.GetPath(), ObjectIdOf(collection ? child : parent),
                collection != nullptr, DescribeSetting(child)};
        if (collection)
            AddChildren(*collection, false, snapshot);
    }
}

void AddLines(const std::string& place, const eng::Json& before, const eng::Json& changes,
    std::vector<std::string>& lines)
{
    for (const auto& [name, value] : changes.members()) {
        if (name == "ID")
            continue;
        const eng::Json none;
        const eng::Json* old = before.isObject() ? before.find(name) : nullptr;
        if (value.isObject() && old && old->isObject())
            AddLines(place + name + ".", *old, value, lines);
        else
            lines.push_back(place + name + " " + (old ? *old : none).toText() + " -> " + value.toText());
    }
}

} // namespace

SettingsSnapshot SettingsSnapshot::Take(const SettingsManager& root)
{
    SettingsSnapshot snapshot;
    AddChildren(root, true, snapshot);
    return snapshot;
}

SettingsChanges SettingsChanges::Between(const SettingsSnapshot& released, const SettingsSnapshot& now)
{
    SettingsChanges changes;
    std::map<std::string, SettingsPayload> payloads;
    for (const auto& [id, entry] : now.ById) {
        const auto old = released.ById.find(id);
        if (old == released.ById.end()) {
            changes.OnlyWithABuild.push_back(entry.Path + " is new");
            continue;
        }
        const std::optional<eng::Json> difference = DiffSetting(old->second.Fields, entry.Fields);
        if (!difference)
            continue;
        AddLines(entry.Path + ": ", old->second.Fields, *difference, changes.Lines);
        SettingsPayload& payload = payloads[entry.Collection];
        if (entry.IsCollection)
            payload.Collection = *difference;
        else
            payload.Settings.push_back(*difference);
    }
    for (const auto& [id, entry] : released.ById)
        if (!now.ById.contains(id))
            changes.OnlyWithABuild.push_back(entry.Path + " is gone");
    std::ranges::sort(changes.Lines);
    std::ranges::sort(changes.OnlyWithABuild);
    for (const auto& [objectId, payload] : payloads)
        changes.Payloads[objectId] = payload.ToText();
    return changes;
}

eng::Task<int> PublishSettings(FirebaseCloudService cloud, SettingsChanges changes, ChangelistNote note)
{
    std::vector<DataNode> nodes;
    for (const auto& [objectId, payload] : changes.Payloads) {
        nodes.push_back({objectId, DataCache::HashOf(payload)});
        co_await cloud.PutObjectData(nodes.back(), payload);
    }
    co_return co_await cloud.PutToc(std::move(nodes), std::move(note));
}

} // namespace Corvane
