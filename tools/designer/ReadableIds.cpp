/*
 * Learns a readable path for each id, then puts these paths in place of the ids in JSON.
 * Everything must be added before In is called, since an unknown id stays as it is. An id that is
 * added twice keeps the later path.
 */
#include "designer/ReadableIds.h"

namespace Corvane {

void ReadableIds::Add(const std::string& id, const std::string& path, const eng::Json& fields)
{
    m_Paths[id] = path;
    AddRecords(path, fields);
}

void ReadableIds::AddRecords(const std::string& path, const eng::Json& json)
{
    if (json.isList())
        for (const eng::Json& item : json.items())
            AddRecords(path, item);
    if (!json.isObject())
        return;
    const eng::Json *id = json.find("I"), *name = json.find("Name");
    // A record named Bow in the file Cards/Rare becomes Cards/Rare#Bow. Records inside it are
    // searched too, even if it has no name itself, and get the same file's path.
    if (id && name && id->isText() && name->isText() && !id->asText().empty())
        m_Paths[id->asText()] = path + "#" + name->asText();
    for (const auto& [member, value] : json.members())
        AddRecords(path, value);
}

std::string ReadableIds::operator()(const std::string& id) const
{
    const auto known = m_Paths.find(id);
    return known == m_Paths.end() ? id : known->second;
}

eng::Json ReadableIds::In(eng::Json json) const
{
    if (json.isText())
        return (*this)(json.asText());
    if (json.isList())
        for (eng::Json& item : json.items())
            item = In(std::move(item));
    if (json.isObject())
        for (auto& [name, value] : json.members())
            if (name != "ID" && name != "I") // whose own it is
                value = In(std::move(value));
    return json;
}

} // namespace Corvane
