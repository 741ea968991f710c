#include "settings/SettingsLoadPatcher.h"

#include "settings/BaseSettingsCollection.h"

namespace Corvane {

namespace {

using enum SettingsLoadPatcher::Problem;

std::string IdOf(const eng::Json& item)
{
    const eng::Json* id = item.isObject() ? item.find("ID") : nullptr;
    return id && id->isText() ? id->asText() : "";
}

} // namespace

bool SettingsLoadPatcher::HasPayload(const SettingObject& setting)
{
    return eng::is<BaseSettingsCollection>(&setting) || setting.GetPath().find('/') == std::string::npos;
}

void SettingsLoadPatcher::Patch(SettingObject& setting)
{
    const std::string objectId = std::string(Prefix) + setting.GetPath();
    if (HasPayload(setting))
        PatchCollection(objectId, setting);
    else
        PatchChild(objectId.substr(0, objectId.rfind('/')), setting);
}

void SettingsLoadPatcher::PatchCollection(const std::string& objectId, SettingObject& collection)
{
    const auto found = m_Payloads.find(objectId);
    if (found == m_Payloads.end())
        return;
    const std::vector<std::string> texts = std::move(found->second);
    m_Payloads.erase(found);
    bool hasOwn = false;
    for (const std::string& text : texts) {
        SettingsPayload payload;
        try {
            payload = SettingsPayload::Parse(text);
        } catch (const eng::Error& error) {
            m_Report(Broken, "ApplyData(" + objectId + "): unreadable payload (" + error.what() + ").");
            continue;
        }
        AddItems(objectId, std::move(payload.Settings));
        if (!payload.Collection)
            continue;
        hasOwn = true;
        if (IdOf(*payload.Collection) == collection.GetId())
            Apply(objectId, *payload.Collection, collection);
        else
            m_Report(Broken,
                "ApplyData(" + objectId + "): 'collection' has ID '" + IdOf(*payload.Collection)
                    + "' but the collection is '" + collection.GetId() + "', skipped.");
    }
    m_Patched += hasOwn ? 1 : 0;
}

void SettingsLoadPatcher::AddItems(const std::string& objectId, std::vector<eng::Json> items)
{
    std::map<std::string, int> counts;
    for (const eng::Json& item : items)
        ++counts[IdOf(item)];
    for (const auto& [id, count] : counts) {
        if (id.empty())
            m_Report(Skipped,
                "ApplyData(" + objectId + "): " + std::to_string(count) + " items have no ID, skipped.");
        else if (count > 1)
            m_Report(Broken,
                "ApplyData(" + objectId + "): ID '" + id + "' is in the payload more than once, skipped.");
    }
    for (eng::Json& item : items)
        if (const std::string id = IdOf(item); !id.empty() && counts[id] == 1)
            m_Pending[objectId][id].push_back(std::move(item));
}

void SettingsLoadPatcher::PatchChild(const std::string& collectionId, SettingObject& child)
{
    const auto collection = m_Pending.find(collectionId);
    if (collection == m_Pending.end())
        return;
    const auto items = collection->second.find(child.GetId());
    if (items == collection->second.end())
        return;
    for (const eng::Json& item : items->second)
        Apply(collectionId, item, child);
    collection->second.erase(items);
    if (collection->second.empty())
        m_Pending.erase(collection);
    ++m_Patched;
}

void SettingsLoadPatcher::Apply(const std::string& objectId, const eng::Json& item, SettingObject& setting)
{
    try {
        for (const std::string& problem : ApplyItem(item, setting))
            m_Report(Broken,
                "ApplyData(" + objectId + "): " + setting.GetPath() + " is partly applied (" + problem
                    + ").");
    } catch (const std::exception& error) {
        m_Report(Broken,
            "ApplyData(" + objectId + "): " + setting.GetPath() + " is partly applied (" + error.what()
                + ").");
    }
}

void SettingsLoadPatcher::Finish()
{
    for (const auto& [objectId, items] : m_Pending)
        for (const auto& [id, waiting] : items)
            m_Report(Skipped, "ApplyData(" + objectId + "): no setting with ID '" + id + "', skipped.");
    for (const auto& [objectId, texts] : m_Payloads)
        m_Report(Skipped, "ApplyData(" + objectId + "): no such collection was loaded, skipped.");
    m_Pending.clear();
}

} // namespace Corvane
