#include "settings/SettingsFiles.h"

#include "engine/base/Log.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Files.h"
#include "settings/GuidReference.h"
#include "settings/LocalServices.h"
#include "settings/SettingObject.h"
#include "settings/WrittenTimes.h"

#include <algorithm>
#include <atomic>
#include <thread>
#include <unordered_map>

namespace Corvane {

namespace {

constexpr std::string_view Root = "SettingsManager";
constexpr int LongestLikeness = 16; // a circle of settings that are like each other has no end

struct TextHash : std::hash<std::string_view> {
    using is_transparent = void;
};
template <class Value> using ByPath = std::unordered_map<std::string, Value, TextHash, std::equal_to<>>;

ByPath<eng::Json> s_Read; // nothing: it is broken, and whoever asks for it hears why
bool s_HasReadAll = false; // what isn't there has no file
ByPath<SettingsPart> s_Found; // most are asked for again and again, by references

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

bool HasFile(std::string_view path)
{
    return s_Read.contains(path) || (!s_HasReadAll && eng::assetFiles().exists(FileOf(path)));
}

const eng::Json& Read(std::string_view path)
{
    const auto known = s_Read.find(path);
    if (known != s_Read.end() && !known->second.isNull())
        return known->second;
    const std::string file = FileOf(path);
    return s_Read[std::string(path)] = eng::Json::parseAuthored(eng::assetFiles().readText(file), file);
}

/// What a parent says of a child: all of it, or only that it has a file.
bool IsWhole(const eng::Json& child)
{
    return child.isObject() && std::ranges::any_of(child.members(), [](const eng::Json::Member& member) {
        return member.name != "Groups";
    });
}

const SettingsPart& OwnPart(std::string_view path);

SettingsPart FindOwnPart(std::string_view path)
{
    if (HasFile(path))
        return {&Read(path), FileOf(path)};
    if (path == Root)
        return {};
    SettingsPart parent = OwnPart(SettingsFiles::ParentOf(path));
    const eng::Json* children = parent.Json ? parent.Json->find("Children") : nullptr;
    parent.Json = children ? children->find(path.substr(path.rfind('/') + 1)) : nullptr;
    return parent.Json && IsWhole(*parent.Json) ? parent : SettingsPart();
}

/// Without JSON where nothing is written.
const SettingsPart& OwnPart(std::string_view path)
{
    static const SettingsPart None;
    const auto known = s_Found.find(path);
    if (known != s_Found.end())
        return known->second;
    SettingsPart part = FindOwnPart(path);
    if (!part.Json)
        return None; // it may be written yet
    return s_Found.emplace(path, std::move(part)).first->second;
}

void AddParts(std::string_view path, int likeness, std::vector<SettingsPart>& parts)
{
    const SettingsPart& own = OwnPart(path);
    if (!own.Json)
        return;
    if (const SettingsPart& parent = OwnPart(SettingsFiles::ParentOf(path)); parent.Json && path != Root)
        if (const eng::Json* defaults = parent.Json->find("Defaults"))
            parts.push_back({defaults, parent.File});
    if (const eng::Json* like = own.Json->find("Like")) {
        const size_t before = parts.size();
        if (likeness == LongestLikeness)
            own.Fail(*like, "\"Like\" leads back to itself");
        if (like->isText())
            AddParts(like->asText(), likeness + 1, parts);
        if (parts.size() == before)
            own.Fail(*like, "\"Like\" leads nowhere: " + like->toText());
    }
    parts.push_back(own);
}

/// The last part that names it decides.
const eng::Type& ClassOf(const std::vector<SettingsPart>& parts, const eng::Type& expected)
{
    const eng::Type* type = &expected;
    for (auto part = parts.rbegin(); part != parts.rend(); ++part)
        if (const eng::Json* name = part->Json->find("$type")) {
            try {
                type = &eng::Type::require(name->asText(), expected);
            } catch (const eng::Error& error) {
                part->Fail(*name, error.what());
            }
            break;
        }
    if (!type->make)
        parts.back().Fail(*parts.back().Json, type->name + " is abstract: \"$type\" must name a class");
    return *type;
}

/// The keys of the children, as a collection keeps them.
eng::Json KeysOf(const eng::Json& children)
{
    eng::Json keys = eng::Json::list();
    for (const auto& [name, child] : children.members()) {
        eng::Json key = eng::Json::object({{"N", name}});
        if (!IsWhole(child))
            key["G"] = child["Groups"];
        keys.add(std::move(key));
    }
    return eng::Json::object({{"K", std::move(keys)}});
}

const eng::Json& Require(const SettingsPart& own, std::string_view path)
{
    if (!own.Json)
        throw eng::Error(eng::ErrorKind::MissingAsset, "there are no settings " + std::string(path));
    return *own.Json;
}

eng::Guid ReadId(const SettingsPart& own, const eng::Json& holder, const char* member)
{
    const eng::Json& id = holder[member];
    eng::Guid guid;
    try {
        guid.setText(id.isText() ? id.asText() : "");
    } catch (const eng::Error& error) {
        own.Fail(id, std::string(member) + ": " + error.what());
    }
    return guid;
}

} // namespace

std::string SettingsPart::PlaceOf(const eng::Json& inside) const
{
    return File + ":" + std::to_string(inside.line());
}

void SettingsPart::Fail(const eng::Json& inside, const std::string& message) const
{
    throw eng::Error(eng::ErrorKind::InvalidData, PlaceOf(inside) + ": " + message);
}

std::string_view SettingsFiles::ParentOf(std::string_view path)
{
    const size_t slash = path.rfind('/');
    return slash == std::string_view::npos ? Root : path.substr(0, slash);
}

bool SettingsFiles::Exists(std::string_view path)
{
    return OwnPart(path).Json;
}

std::vector<SettingsPart> SettingsFiles::PartsOf(std::string_view path)
{
    std::vector<SettingsPart> parts;
    AddParts(path, 0, parts);
    return parts;
}

std::unique_ptr<SettingObject> SettingsFiles::Load(std::string_view path, const eng::Type& expected)
{
    const std::vector<SettingsPart> parts = PartsOf(path);
    if (parts.empty())
        return nullptr;
    const eng::Type& type = ClassOf(parts, expected);
    std::unique_ptr<SettingObject> settings(
        static_cast<SettingObject*>(type.upTo(eng::typeOf<SettingObject>(), type.make())));
    for (const SettingsPart& part : parts) {
        eng::fromJson(*part.Json, *settings, {.source = part.File, .converters = {&WrittenTimes()}});
    }
    if (const eng::Json* children = parts.back().Json->find("Children"))
        eng::fromJson(KeysOf(*children), *settings);
    ApplyLocalService(path, *settings);
    settings->SetGuid(GuidOf(path)); // its own, not that of what it is like
    settings->SetPath(path);
    return settings;
}

eng::Guid SettingsFiles::GuidOf(std::string_view path)
{
    const SettingsPart& own = OwnPart(path);
    const eng::Guid guid = ReadId(own, Require(own, path), "ID");
    if (guid.isEmpty())
        own.Fail(*own.Json, "\"ID\" is missing");
    return guid;
}

eng::Guid SettingsFiles::GuidOfRecord(std::string_view path, std::string_view name)
{
    const SettingsPart& own = OwnPart(path);
    for (const auto& [list, value] : Require(own, path).members())
        for (size_t i = 0; i < value.size() && value.isList(); ++i)
            if (const eng::Json& record = RecordIn(value.at(i)); record["Name"] == eng::Json(name))
                return ReadId(own, record, "I");
    throw eng::Error( // the mistake stands where the name does
        eng::ErrorKind::MissingAsset, std::string(path) + " lists no \"" + std::string(name) + "\"");
}

void SettingsFiles::ReadAll()
{
    constexpr std::string_view Folder = "settings/", Ending = ".json";
    constexpr int Helpers = 3; // beside this thread
    const eng::Folder& files = eng::assetFiles();
    const std::vector<std::string> names = files.list("settings/**/*.json");
    std::vector<eng::Json> read(names.size());
    std::atomic<size_t> next = 0;
    const auto readNext = [&] {
        for (size_t i = next++; i < names.size(); i = next++) {
            try {
                read[i] = eng::Json::parseAuthored(files.readText(names[i]), names[i]);
            } catch (const eng::Error&) { // told when somebody asks for it
            }
        }
    };
    {
        std::vector<std::jthread> threads;
        for (int i = 0; i < Helpers; ++i)
            threads.emplace_back(readNext);
        readNext();
    }
    for (size_t i = 0; i < names.size(); ++i) // what a template has asked for is in use already
        s_Read.try_emplace(names[i].substr(Folder.size(), names[i].size() - Folder.size() - Ending.size()),
            std::move(read[i]));
    s_HasReadAll = true;
}

void SettingsFiles::Forget()
{
    s_HasReadAll = false;
    s_Found.clear();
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
