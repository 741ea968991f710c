#include "settings/SettingsFiles.h"

#include "engine/data/DescribedJson.h"
#include "engine/data/Files.h"
#include "settings/GuidReference.h"
#include "settings/SettingObject.h"

#include <unordered_map>

namespace Corvane {

namespace {

std::unordered_map<std::string, eng::Json> s_Read;

/// An entry is a named record, or holds one.
const eng::Json& RecordIn(const eng::Json& entry)
{
    const eng::Json* record = entry.isObject() ? entry.find("m_ID") : nullptr;
    return record ? *record : entry;
}

std::string FileOf(std::string_view path)
{
    return "settings/" + std::string(path) + ".json";
}

const eng::Json& Read(std::string_view path)
{
    const auto [place, isNew] = s_Read.try_emplace(std::string(path));
    if (isNew) {
        const std::string file = FileOf(path);
        place->second = eng::Json::parse(eng::assetFiles().readText(file), file);
    }
    return place->second;
}

} // namespace

bool SettingsFiles::Exists(std::string_view path)
{
    return s_Read.contains(std::string(path)) || eng::assetFiles().exists(FileOf(path));
}

std::unique_ptr<SettingObject> SettingsFiles::Load(std::string_view path, const eng::Type& expected)
{
    if (!Exists(path))
        return nullptr;
    const eng::Json& json = Read(path);
    const std::string file = FileOf(path);
    eng::JsonOptions options;
    options.source = file;
    const eng::TypedObject made = eng::makeFromJson(json, expected, options);
    std::unique_ptr<SettingObject> settings(
        static_cast<SettingObject*>(made.type->upTo(eng::typeOf<SettingObject>(), made.object)));
    settings->SetPath(path);
    if (settings->GetGuid().isEmpty())
        throw eng::Error(eng::ErrorKind::InvalidData, file + ": \"ID\" is missing");
    return settings;
}

eng::Guid SettingsFiles::GuidOf(std::string_view path)
{
    const eng::Json& id = Read(path)["ID"];
    eng::Guid guid;
    if (id.isText())
        guid.setText(id.asText());
    if (guid.isEmpty())
        throw eng::Error(eng::ErrorKind::InvalidData, FileOf(path) + ": \"ID\" is missing");
    return guid;
}

eng::Guid SettingsFiles::GuidOfRecord(std::string_view path, std::string_view name)
{
    for (const auto& [list, value] : Read(path).members())
        for (size_t i = 0; i < value.size() && value.isList(); ++i)
            if (const eng::Json& record = RecordIn(value.at(i)); record["Name"] == eng::Json(name)) {
                eng::Guid guid;
                guid.setText(record["I"].asText());
                return guid;
            }
    throw eng::Error(eng::ErrorKind::InvalidData, FileOf(path) + " lists no \"" + std::string(name) + "\"");
}

void SettingsFiles::Forget()
{
    s_Read.clear();
}

eng::Guid ReadRecordId(std::string_view text)
{
    if (const size_t hash = text.find('#'); hash != std::string_view::npos)
        return SettingsFiles::GuidOfRecord(text.substr(0, hash), text.substr(hash + 1));
    eng::Guid guid;
    guid.setText(text);
    return guid;
}

} // namespace Corvane
