#include "settings/SettingsPayload.h"

#include "engine/assets/AssetRef.h"
#include "engine/data/Files.h"
#include "engine/data/JsonConverter.h"
#include "settings/SettingObject.h"

#include <algorithm>
#include <map>

namespace Corvane {

namespace {

using eng::Json;
using Kind = eng::ValueType::Kind;
constexpr std::string_view IdMember = "ID", KeysMember = "K", ClassMember = "$type";

[[noreturn]] void Refuse(const std::string& why)
{
    throw eng::Error(eng::ErrorKind::InvalidData, why);
}

/// Players have the assets of their version, and nothing outside of its folder.
class AssetsStayInside final : public eng::JsonConverter {
    bool takes(const eng::ValueType& type, const eng::Field*) const override
    {
        return dynamic_cast<const eng::AssetAddressValue*>(&type);
    }
    Json write(const eng::ValueType& type, const void* value, eng::JsonWriter&) const override
    {
        return static_cast<const eng::TextValue&>(type).get(value);
    }
    void read(const Json& json, const eng::ValueType& type, void* value, eng::JsonReader&) const override
    {
        eng::assetFiles().pathOf(json.asText()); // throws
        static_cast<const eng::TextValue&>(type).set(value, json.asText());
    }
};

/// Maps are lists of { "K", "V" } in the order of their keys: equal ones then read alike.
class MapsAsLists final : public eng::JsonConverter {
    bool takes(const eng::ValueType& type, const eng::Field*) const override
    {
        return type.kind == Kind::Map;
    }
    Json write(const eng::ValueType& type, const void* value, eng::JsonWriter& writer) const override
    {
        const auto& map = static_cast<const eng::MapValue&>(type);
        std::map<std::string, Json> sorted;
        map.forEach(value, [&](const std::string& key, const void* element) {
            sorted[key] = writer.write(map.element(), element);
        });
        Json list = Json::list();
        for (auto& [key, element] : sorted)
            list.add(Json::object({{"K", key}, {"V", std::move(element)}}));
        return list;
    }
    void read(
        const Json& json, const eng::ValueType& type, void* value, eng::JsonReader& reader) const override
    {
        const auto& map = static_cast<const eng::MapValue&>(type);
        const Json::List& entries = json.items(); // throws before anything is lost
        map.clear(value);
        for (const Json& entry : entries)
            if (const Json* key = entry.isObject() ? entry.find("K") : nullptr; key && key->isText()) {
                void* element = map.insert(value, key->asText());
                if (const Json& content = entry["V"]; !content.isNull())
                    reader.read(content, map.element(), element);
            }
    }
};

// --- lists whose elements keep what a payload doesn't name

std::string ClassOf(const Json& element)
{
    const Json* name = element.isObject() ? element.find(ClassMember) : nullptr;
    return name ? name->asText() : "";
}

/// An element's own id: a text, or a record that holds one.
std::string IdOf(const Json& element)
{
    for (const char* name : {"ID", "Id", "id", "m_ID", "m_Id", "m_id", "_id", "_ID"}) {
        const Json* id = element.isObject() ? element.find(name) : nullptr;
        if (id && id->isObject())
            id = id->find("I");
        if (id && id->isText())
            return id->asText();
    }
    return "";
}

using Elements = std::vector<const Json*>;

/// By their ids; none unless each has one of its own.
std::optional<std::map<std::string, const Json*>> IndexById(const Elements& elements)
{
    std::map<std::string, const Json*> index;
    for (const Json* element : elements)
        if (const std::string id = IdOf(*element); id.empty() || !index.emplace(id, element).second)
            return {};
    return index;
}

/// For each new element the old one that it changes, or none. Elements of one class are matched by their
/// ids if all have them, else by their order.
Elements FindDonors(const Json::List& before, const Json::List& now)
{
    std::map<std::string, std::pair<Elements, std::vector<size_t>>> classes;
    for (const Json& element : before)
        classes[ClassOf(element)].first.push_back(&element);
    for (size_t i = 0; i < now.size(); ++i) {
        // An element that names no class is of the only one that there is.
        std::string name = ClassOf(now[i]);
        if (name.empty() && classes.size() == 1)
            name = classes.begin()->first;
        if (now[i].isObject() && classes.contains(name))
            classes[name].second.push_back(i);
    }
    Elements donors(now.size());
    for (const auto& [name, match] : classes) {
        const auto& [old, places] = match;
        Elements wanted;
        for (const size_t place : places)
            wanted.push_back(&now[place]);
        const auto byId = IndexById(old);
        const bool usesIds = byId && IndexById(wanted);
        for (size_t i = 0; i < places.size(); ++i) {
            if (usesIds) {
                const auto found = byId->find(IdOf(*wanted[i]));
                donors[places[i]] = found == byId->end() ? nullptr : found->second;
            } else if (i < old.size()) {
                donors[places[i]] = old[i];
            }
        }
    }
    return donors;
}

class ListsMerge final : public eng::JsonConverter {
    bool takes(const eng::ValueType& type, const eng::Field*) const override
    {
        if (type.kind != Kind::List)
            return false;
        const Kind element = static_cast<const eng::ListValue&>(type).element().kind;
        return element == Kind::Record || element == Kind::Owned || element == Kind::List;
    }
    Json write(const eng::ValueType& type, const void* value, eng::JsonWriter& writer) const override
    {
        const auto& list = static_cast<const eng::ListValue&>(type);
        Json json = Json::list();
        for (size_t i = 0; i < list.size(value); ++i)
            json.add(writer.write(list.element(), list.at(value, i)));
        return json;
    }
    void read(
        const Json& json, const eng::ValueType& type, void* value, eng::JsonReader& reader) const override;
};

const eng::JsonOptions& Options()
{
    static const AssetsStayInside assets;
    static const MapsAsLists maps;
    static const ListsMerge lists;
    static const eng::JsonOptions options{.ownFieldsFirst = true, .converters = {&assets, &maps, &lists}};
    return options;
}

void ListsMerge::read(
    const Json& json, const eng::ValueType& type, void* value, eng::JsonReader& reader) const
{
    const auto& list = static_cast<const eng::ListValue&>(type);
    const Json* wrapped = json.isObject() ? json.find("$values") : nullptr;
    const Json::List none;
    const Json::List& now = json.isNull() ? none : (wrapped ? *wrapped : json).items();
    const Json before = eng::JsonWriter(Options()).write(type, value);
    const auto fill = [&](const Json::List& elements, const Elements& donors) {
        list.resize(value, 0); // so that all start with their defaults
        list.resize(value, elements.size());
        for (size_t i = 0; i < elements.size(); ++i) {
            if (donors[i])
                reader.read(*donors[i], list.element(), list.at(value, i));
            reader.read(elements[i], list.element(), list.at(value, i));
        }
    };
    try {
        fill(now, FindDonors(before.items(), now));
    } catch (...) { // half of a list is worse than the old one
        fill(before.items(), Elements(before.size()));
        throw;
    }
}

void CollectPaths(const std::string& path, const Json& value, std::vector<std::string>& paths)
{
    if (!value.isObject() || value.size() == 0 || value.find(ClassMember)) {
        paths.push_back(path);
        return;
    }
    for (const auto& [name, member] : value.members())
        CollectPaths(path + "/" + name, member, paths);
}

bool IsKept(const KeptPaths& kept, const std::string& path)
{
    const auto next = kept.lower_bound(path + "/");
    return kept.contains(path) || (next != kept.end() && next->starts_with(path + "/"));
}

std::optional<Json> Diff(const Json& before, const Json& now, const Json& everybody, const KeptPaths& kept,
    const std::string& path)
{
    Json changes = Json::object();
    for (const auto& [name, value] : now.members()) {
        const Json *old = before.find(name), *theirs = everybody.find(name);
        const std::string place = path + "/" + name;
        const bool isKnown = (old && *old == value) || (theirs && *theirs == value);
        if (isKnown && !IsKept(kept, place))
            continue;
        const auto isSameKind = [&value](const Json* other) {
            return other && other->isObject() && value.isObject() && ClassOf(*other) == ClassOf(value);
        };
        const bool isWhole = !isSameKind(old) || !isSameKind(theirs) || kept.contains(place);
        if (const auto inner = isWhole ? value : Diff(*old, value, *theirs, kept, place))
            changes[name] = *inner;
    }
    return changes.size() > 0 ? std::optional(changes) : std::nullopt;
}

std::string TextIdOf(const Json& item)
{
    const Json* id = item.isObject() ? item.find(IdMember) : nullptr;
    return id && id->isText() ? id->asText() : "";
}

/// Each id with its item, or with none when several have it.
std::map<std::string, const Json*> UniqueById(const std::vector<Json>& items)
{
    std::map<std::string, const Json*> unique;
    for (const Json& item : items)
        if (const std::string id = TextIdOf(item); !id.empty())
            if (const auto [entry, isNew] = unique.emplace(id, &item); !isNew)
                entry->second = nullptr;
    return unique;
}

} // namespace

SettingsPayload SettingsPayload::Parse(std::string_view text)
{
    SettingsPayload payload;
    if (text.empty())
        return payload;
    Json json = Json::parse(text);
    for (auto& [name, value] : json.members()) {
        if (name == "collection" && value.isObject())
            payload.Collection = std::move(value);
        else if (name == "settings" && value.isList())
            payload.Settings = std::move(value.items());
        else if (name == "collection" || name == "settings")
            Refuse("'" + name + "' is not " + (name == "settings" ? "an array" : "an object"));
        else
            Refuse("unknown member '" + name + "'");
    }
    return payload;
}

std::string SettingsPayload::ToText() const
{
    Json json = Json::object();
    if (Collection)
        json["collection"] = *Collection;
    if (!Settings.empty()) {
        json["settings"] = Json::list();
        json["settings"].items() = Settings;
    }
    return json.toText();
}

const Json* SettingsPayload::Find(std::string_view id) const
{
    if (Collection && TextIdOf(*Collection) == id)
        return &*Collection;
    const auto found = std::ranges::find(Settings, id, TextIdOf);
    return found == Settings.end() ? nullptr : &*found;
}

std::vector<std::string> SettingsPayload::GetTouchedPaths() const
{
    std::vector<std::string> paths;
    const auto collect = [&](const Json& item) {
        const std::string id = TextIdOf(item);
        if (id.empty())
            return;
        for (const auto& [name, value] : item.members())
            if (name != IdMember)
                CollectPaths(id + "/" + name, value, paths);
    };
    if (Collection)
        collect(*Collection);
    std::ranges::for_each(Settings, collect);
    return paths;
}

UnsharedItems WithoutSharedItems(SettingsPayload left, SettingsPayload right)
{
    int count = 0;
    if (left.Collection && left.Collection == right.Collection) {
        left.Collection.reset();
        right.Collection.reset();
        ++count;
    }
    std::set<std::string> shared;
    const auto ofLeft = UniqueById(left.Settings), ofRight = UniqueById(right.Settings);
    for (const auto& [id, item] : ofLeft)
        if (const auto other = ofRight.find(id);
            item && other != ofRight.end() && other->second && *item == *other->second)
            shared.insert(id);
    for (SettingsPayload* payload : {&left, &right})
        std::erase_if(payload->Settings, [&](const Json& item) { return shared.contains(TextIdOf(item)); });
    return {std::move(left), std::move(right), count + static_cast<int>(shared.size())};
}

Json DescribeSetting(const SettingObject& setting)
{
    Json json = eng::toJson(setting, Options());
    json.remove(KeysMember);
    return json;
}

Json WithItem(Json setting, const Json* item)
{
    if (!item)
        return setting;
    for (const auto& [name, value] : item->members()) {
        const Json* old = setting.find(name);
        const bool isPart = old && old->isObject() && value.isObject() && !value.find(ClassMember);
        setting[name] = isPart ? WithItem(*old, &value) : value;
    }
    return setting;
}

std::optional<Json> DiffSetting(
    const Json& before, const Json& now, const Json& everybody, const KeptPaths& kept)
{
    const std::string id = TextIdOf(now);
    const std::optional<Json> changes = Diff(before, now, everybody, kept, id);
    if (!changes)
        return {};
    Json item = Json::object({{std::string(IdMember), id}});
    for (const auto& [name, value] : changes->members())
        if (name != IdMember)
            item[name] = value;
    return item;
}

std::vector<std::string> ApplyItem(const Json& item, SettingObject& setting)
{
    Json fields = item;
    fields.remove(IdMember);
    fields.remove(KeysMember);
    std::vector<eng::JsonProblem> problems;
    eng::JsonOptions options = Options();
    options.problems = &problems;
    eng::fromJson(fields, setting, options);
    std::vector<std::string> texts;
    for (const eng::JsonProblem& problem : problems)
        texts.push_back(problem.message);
    return texts;
}

} // namespace Corvane
