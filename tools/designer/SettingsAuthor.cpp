#include "designer/SettingsAuthor.h"

#include "designer/ReadableIds.h"
#include "designer/SettingsCheck.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Files.h"
#include "settings/CheckedClass.h"
#include "settings/SettingsFiles.h"
#include "settings/WrittenTimes.h"

#include <set>

namespace Corvane {

namespace {

constexpr size_t Width = 106;

/// As people write settings.
eng::JsonOptions Readable()
{
    return {.enumerations = eng::EnumerationForm::Name, .converters = {&WrittenTimes()}};
}

std::string FileOf(std::string_view path)
{
    return "settings/" + std::string(path) + ".json";
}

std::string OnOneLine(const eng::Json& json)
{
    if (!json.isObject() && !json.isList())
        return json.toText();
    std::string inside;
    if (json.isList())
        for (const eng::Json& item : json.items())
            inside += (inside.empty() ? "" : ", ") + OnOneLine(item);
    else
        for (const auto& [name, value] : json.members())
            inside += (inside.empty() ? "" : ", ") + eng::Json(name).toText() + ": " + OnOneLine(value);
    if (json.isList())
        return "[" + inside + "]";
    return inside.empty() ? "{}" : "{ " + inside + " }";
}

void LayOut(const eng::Json& json, size_t indent, std::string& text)
{
    const std::string line = OnOneLine(json);
    if (json.size() == 0 || (indent > 0 && indent + line.size() <= Width)) {
        text += line;
        return;
    }
    const std::string newLine = "\n" + std::string(indent + 2, ' ');
    const char* separator = "";
    text += json.isList() ? "[" : "{";
    if (json.isList()) {
        for (const eng::Json& item : json.items()) {
            text += std::exchange(separator, ",") + newLine;
            LayOut(item, indent + 2, text);
        }
    } else {
        for (const auto& [name, value] : json.members()) {
            text += std::exchange(separator, ",") + newLine + eng::Json(name).toText() + ": ";
            LayOut(value, indent + 2, text);
        }
    }
    text += "\n" + std::string(indent, ' ') + (json.isList() ? "]" : "}");
}

/// The class that a collection's children have when they name none; some are abstract, and each names its
/// own.
const eng::Type& ChildType(const eng::Type& collection)
{
    for (const eng::Type* type = &collection; type; type = type->base)
        if (type->name.starts_with("SettingsCollection<")) {
            const size_t start = type->name.find_last_of("<:") + 1;
            if (const auto* child = eng::Type::find(type->name.substr(start, type->name.size() - 1 - start)))
                return *child;
        }
    return eng::typeOf<SettingObject>();
}

/// "GemSetting", or all that are one.
std::string ClassesIn(const eng::Type& usual)
{
    std::string names;
    for (const eng::Type* type : eng::Type::heirsOf(usual))
        names += (names.empty() ? "" : ", ") + type->name;
    return names;
}

/// Settings that name no class are what their parent's children usually are.
const eng::Type& ClassOf(eng::DataFolder& assets, std::string_view path)
{
    AuthoredFile file(assets, path);
    const eng::Json* name = file.Object().find("$type");
    return name ? eng::Type::require(name->asText(), eng::typeOf<SettingObject>())
                : ChildType(ClassOf(assets, SettingsFiles::ParentOf(path)));
}

const SettingObject& Require(const SettingsManager& root, std::string_view path)
{
    for (const SettingObject* settings : AllSettings(root))
        if (settings->GetPath() == path)
            return *settings;
    throw eng::Error(eng::ErrorKind::Argument, "there are no settings " + std::string(path));
}

size_t StartOfLine(const std::string& text, int line)
{
    size_t start = 0;
    for (int i = 1; i < line; ++i)
        start = text.find('\n', start) + 1;
    return start;
}

/// Behind the object that opens there.
size_t EndOfObject(const std::string& text, size_t at)
{
    int depth = 0;
    for (bool isText = false; at < text.size(); ++at) {
        if (text[at] == '\\')
            ++at;
        else if (text[at] == '"')
            isText = !isText;
        else if (!isText && text[at] == '{')
            ++depth;
        else if (!isText && text[at] == '}' && --depth == 0)
            return at + 1;
    }
    return at;
}

/// The file's text with one more child at that place, and all else as people have laid it out. None where
/// children share their lines.
std::optional<std::string> WithChild(
    std::string text, const eng::Json& children, size_t place, const eng::Json::Member& child)
{
    const eng::Json::Object& others = children.members();
    const size_t beside = std::min(place, others.size() - 1); // the next one, or the last
    const int above = beside > 0 ? others[beside - 1].value.line() : children.line();
    if (others[beside].value.line() == above)
        return {};
    const size_t line = StartOfLine(text, others[beside].value.line()), start = text.find('"', line);
    const std::string indent = text.substr(line, start - line);
    std::string added = eng::Json(child.name).toText() + ": ";
    LayOut(child.value, indent.size(), added);
    if (place < others.size())
        return text.insert(line, indent + added + ",\n");
    return text.insert(EndOfObject(text, start), ",\n" + indent + added);
}

/// In order where the others are, else as the last one.
size_t PlaceFor(const std::string& name, const eng::Json::Object& children)
{
    const auto place = std::ranges::is_sorted(children, {}, &eng::Json::Member::name)
        ? std::ranges::upper_bound(children, name, {}, &eng::Json::Member::name)
        : children.end();
    return static_cast<size_t>(place - children.begin());
}

/// The record that such a value is, or a list of them; none for others. Conditions have a list of their own.
const eng::Type* RecordIn(const eng::ValueType& type)
{
    switch (type.kind) {
    case eng::ValueType::Kind::Record:
        return &static_cast<const eng::RecordValue&>(type).type();
    case eng::ValueType::Kind::List:
        return RecordIn(static_cast<const eng::ListValue&>(type).element());
    case eng::ValueType::Kind::Optional:
        return RecordIn(static_cast<const eng::OptionalValue&>(type).element());
    default:
        return nullptr;
    }
}

/// What is said of the members of all records in such an object, each once.
std::string DescribeParts(const eng::Type& type, const FieldNotes& notes, std::set<const eng::Type*>& told)
{
    std::string text;
    for (const eng::Type* part = &type; part; part = part->base)
        for (const eng::Field& field : part->fields) {
            const eng::Type* record = RecordIn(field.type());
            std::string lines;
            for (const eng::Type* base = record; base && told.insert(base).second; base = base->base)
                for (const eng::Field& inner : base->fields)
                    if (const std::string name(inner.name), note = notes.Of(*base, name); !note.empty())
                        lines += "    " + name + ": " + note + "\n";
            if (!lines.empty())
                text += "in " + std::string(field.name) + "\n" + lines + DescribeParts(*record, notes, told);
        }
    return text;
}

/// What the settings say there, or those that they are "Like". Empty for what is no text.
std::string TextIn(eng::DataFolder& assets, std::string path, std::string_view member)
{
    constexpr int LongestLikeness = 20;
    for (int i = 0; i < LongestLikeness; ++i) {
        AuthoredFile file(assets, path);
        if (const eng::Json* text = file.Object().find(member))
            return text->isText() ? text->asText() : "";
        const eng::Json* like = file.Object().find("Like");
        if (!like)
            break;
        path = like->asText();
    }
    return "";
}

/// "Frost Troll" is FROST_TROLL in a text's key.
std::string KeyOf(std::string name)
{
    for (char& letter : name)
        letter = std::isalnum(static_cast<unsigned char>(letter)) ? static_cast<char>(std::toupper(letter))
                                                                  : '_';
    return name;
}

/// "31 Gate" is called "Gate".
std::string WithoutNumber(const std::string& name)
{
    return name.substr(std::min(name.find_first_not_of("0123456789 "), name.size()));
}

struct NewText {
    std::string Term, File, Content;
};

/// For ENEMY_BRUTE of the Brute that is ENEMY_TROLL for a Troll, in the same file of the first language. None
/// for what is no term there.
std::optional<NewText> TextBeside(
    eng::DataFolder& assets, std::string term, const std::string& otherName, const std::string& name)
{
    const eng::Json languages = eng::Json::parse(assets.readText("texts/languages.json"));
    const std::string folder = "texts/" + languages.at(0)["code"].asText() + "/";
    for (const std::string& path : assets.list(folder + "*.json")) {
        const std::string content = assets.readText(path);
        const eng::Json terms = eng::Json::parse(content, path);
        const auto known = std::ranges::find(terms.members(), term, &eng::Json::Member::name);
        if (term.empty() || known == terms.members().end())
            continue;
        const auto place // behind the other's, but never the last one: that has no comma
            = std::min(static_cast<size_t>(known - terms.members().begin()) + 1, terms.size() - 1);
        const std::string key = KeyOf(otherName);
        const size_t at = term.find(key);
        term = at == term.npos ? term.substr(0, term.rfind('_') + 1) + KeyOf(name)
                               : term.replace(at, key.size(), KeyOf(name));
        if (terms.find(term))
            return NewText{term, path, content};
        if (const auto text = WithChild(content, terms, place, {term, eng::Json(WithoutNumber(name))}))
            return NewText{term, path, *text};
    }
    return {};
}

} // namespace

std::string LayOut(const eng::Json& json)
{
    std::string text;
    LayOut(json, 0, text);
    return text + "\n";
}

AuthoredFile::AuthoredFile(eng::DataFolder& assets, std::string_view path)
    : m_Assets(assets)
{
    std::vector<std::string_view> way; // from the file to the object
    std::string_view owner = path;
    for (; !assets.exists(FileOf(owner)) && owner != SettingsFiles::ParentOf(owner);
        owner = SettingsFiles::ParentOf(owner))
        way.push_back(owner.substr(owner.rfind('/') + 1));
    m_Name = FileOf(owner);
    m_Json = std::make_unique<eng::Json>(eng::Json::parseAuthored(assets.readText(m_Name), m_Name));
    m_Object = m_Json.get();
    for (; m_Object && !way.empty(); way.pop_back()) {
        eng::Json* children = m_Object->find("Children");
        m_Object = children ? children->find(way.back()) : nullptr;
    }
    if (!m_Object)
        throw eng::Error(eng::ErrorKind::Argument, "there are no settings " + std::string(path));
}

void AuthoredFile::Write()
{
    m_Assets.write(m_Name, LayOut(*m_Json));
}

void AuthoredFile::AddChild(const std::string& name, eng::Json child)
{
    eng::Json& children = Object()["Children"];
    if (children.isNull())
        children = eng::Json::object();
    eng::Json::Object& members = children.members();
    const size_t place = PlaceFor(name, members);
    const eng::Json::Member added{name, std::move(child)};
    const std::optional<std::string> text
        = members.empty() ? std::nullopt : WithChild(m_Assets.readText(m_Name), children, place, added);
    members.insert(members.begin() + static_cast<ptrdiff_t>(place), added);
    if (text)
        m_Assets.write(m_Name, *text);
    else
        Write();
}

std::string CreateSettings(
    eng::DataFolder& assets, std::string_view path, std::string_view className, const eng::Json& members)
{
    const std::string_view parentPath = SettingsFiles::ParentOf(path);
    AuthoredFile file(assets, parentPath);
    eng::Json& parent = file.Object();
    const eng::Type& parentType = ClassOf(assets, parentPath);
    if (!parentType.isA(eng::typeOf<BaseSettingsCollection>()))
        throw eng::Error(eng::ErrorKind::Argument, std::string(parentPath) + " can't have children");
    const eng::Type& usualType = ChildType(parentType);
    if (!eng::Type::find(className))
        throw eng::Error(eng::ErrorKind::InvalidData,
            "unknown class \"" + std::string(className) + "\": " + std::string(parentPath) + " holds "
                + ClassesIn(usualType));
    const eng::Type& type = eng::Type::require(className, usualType);

    const eng::Json* children = parent.find("Children");
    const std::string name(path.substr(path.rfind('/') + 1));
    if (assets.exists(FileOf(path)) || (children && children->find(name)))
        throw eng::Error(eng::ErrorKind::Argument, std::string(path) + " exists already");

    const auto made = eng::make<SettingObject>(className);
    made->SetGuid(eng::Guid::random());
    eng::Json text = eng::Json::object({{"$type", className}, {"ID", made->GetId()}});
    for (const auto& [member, value] : members.members())
        text[member] = value;
    const auto standsHere = [](const eng::Json::Member& child) { return child.value.size() > 0; };
    if (children && std::ranges::any_of(children->members(), standsHere)) { // as its siblings
        const eng::Json* defaults = parent.find("Defaults");
        const eng::Json* usual = defaults ? defaults->find("$type") : nullptr;
        if (usual ? *usual == eng::Json(className) : &type == &usualType)
            text.remove("$type");
        file.AddChild(name, std::move(text));
    } else {
        file.AddChild(name, eng::Json::object());
        const std::string newFile = FileOf(path);
        assets.makeFolder(newFile.substr(0, newFile.rfind('/')));
        assets.write(newFile, LayOut(text));
    }
    return LayOut(eng::toJson(*made, Readable()));
}

std::string CreateLike(eng::DataFolder& assets, std::string_view path, std::string_view other)
{
    const eng::Type& type = ClassOf(assets, other);
    const std::string name(path.substr(path.rfind('/') + 1)), otherName(other.substr(other.rfind('/') + 1));
    eng::Json members = eng::Json::object({{"Like", other}});
    std::vector<NewText> texts;
    for (const std::string_view member : OwnMembersOf(type)) {
        const std::string term = TextIn(assets, std::string(other), member);
        if (std::optional<NewText> text = TextBeside(assets, term, otherName, name)) {
            members[member] = text->Term;
            texts.push_back(std::move(*text));
        } else if (!term.empty() && term.find('/') == term.npos) { // for reports
            std::string plain = name;
            std::ranges::transform(plain, plain.begin(), [](unsigned char c) { return std::tolower(c); });
            members[member] = plain;
        }
    }
    CreateSettings(assets, path, type.name, members);
    std::string told = std::string(path) + " is like " + std::string(other) + "\n";
    for (const NewText& text : texts) {
        assets.write(text.File, text.Content);
        told += text.File + ": " + text.Term + " is \"" + WithoutNumber(name) + "\"\n";
    }
    return told;
}

std::vector<std::string> ReferencesTo(const SettingsManager& root, std::string_view path)
{
    const SettingObject& target = Require(root, path);
    const std::string id = target.GetId();
    std::vector<std::string> references;
    for (const SettingObject* settings : AllSettings(root))
        ForEachText(*settings, [&](const std::string& member, const eng::TextValue& type, const void* value) {
            if (settings != &target && type.get(value) == id)
                references.push_back(settings->GetPath() + ": " + member);
        });
    return references;
}

std::string Explain(const SettingsManager& root, std::string_view path, const FieldNotes& notes)
{
    const SettingObject& settings = Require(root, path);
    ReadableIds ids;
    for (const SettingObject* other : AllSettings(root))
        ids.Add(other->GetId(), other->GetPath(), eng::toJson(*other));
    const std::vector<SettingsPart> parts = SettingsFiles::PartsOf(path);
    const eng::Json written = ids.In(eng::toJson(settings, Readable()));
    const eng::Type& type = eng::typeOf(settings);
    std::string text = type.name + "\n";
    for (const auto& [name, value] : written.members()) {
        std::string place = "default";
        for (const SettingsPart& part : parts)
            if (const eng::Json* told = part.Json->find(name))
                place = part.PlaceOf(*told);
        text += name + ": " + OnOneLine(value) + "  (" + place + ")\n";
        if (const std::string note = notes.Of(type, name); !note.empty())
            text += "    " + note + "\n";
    }
    std::set<const eng::Type*> told{&type};
    return text + DescribeParts(type, notes, told);
}

} // namespace Corvane
