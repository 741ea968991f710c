#include "designer/SettingsAuthor.h"

#include "engine/data/DescribedJson.h"
#include "engine/data/Files.h"
#include "settings/SettingsCheck.h"

namespace Corvane {

namespace {

constexpr size_t Width = 106;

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

} // namespace

std::string LayOut(const eng::Json& json)
{
    std::string text;
    LayOut(json, 0, text);
    return text + "\n";
}

std::string CreateSettings(eng::DataFolder& assets, std::string_view path, std::string_view className)
{
    const auto made = eng::make<SettingObject>(className);
    made->SetGuid(eng::Guid::random());
    if (assets.exists(FileOf(path)))
        throw eng::Error(eng::ErrorKind::Argument, FileOf(path) + " exists already");

    const size_t slash = path.rfind('/');
    const std::string parentFile
        = FileOf(slash == std::string_view::npos ? "SettingsManager" : path.substr(0, slash));
    eng::Json parent = eng::Json::parse(assets.readText(parentFile), parentFile);
    if (!parent["K"].isList())
        throw eng::Error(eng::ErrorKind::Argument, parentFile + " lists no children");
    const eng::Json child = eng::Json::object({{"N", path.substr(slash + 1)}});
    const auto byName
        = [](const eng::Json& a, const eng::Json& b) { return a["N"].asText() < b["N"].asText(); };
    eng::Json::List& children = parent["K"].items();
    const bool ordered = std::is_sorted(children.begin(), children.end(), byName);
    children.insert(
        ordered ? std::upper_bound(children.begin(), children.end(), child, byName) : children.end(), child);

    if (slash != std::string_view::npos)
        assets.makeFolder("settings/" + std::string(path.substr(0, slash)));
    assets.write(FileOf(path), LayOut(eng::Json::object({{"$type", className}, {"ID", made->GetId()}})));
    assets.write(parentFile, LayOut(parent));
    return LayOut(eng::toJson(*made));
}

std::vector<std::string> ReferencesTo(const SettingsManager& root, std::string_view path)
{
    const std::vector<const SettingObject*> all = AllSettings(root);
    const auto target = std::find_if(
        all.begin(), all.end(), [&](const SettingObject* settings) { return settings->GetPath() == path; });
    if (target == all.end())
        throw eng::Error(eng::ErrorKind::Argument, "there are no settings " + std::string(path));
    const std::string id = (*target)->GetId();
    std::vector<std::string> references;
    for (const SettingObject* settings : all)
        ForEachText(*settings, [&](const std::string& member, const eng::TextValue& type, const void* value) {
            if (settings != *target && type.get(value) == id)
                references.push_back(FileOf(settings->GetPath()) + ": " + member);
        });
    return references;
}

} // namespace Corvane
