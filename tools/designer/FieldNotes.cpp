#include "designer/FieldNotes.h"

#include "engine/data/Text.h"

#include <fstream>

namespace Corvane {

namespace {

/// Between the last of `before` and the next `after`; empty without them.
std::string Between(const std::string& line, const std::string& before, const std::string& after)
{
    const size_t start = line.find(before);
    if (start == line.npos)
        return "";
    const size_t from = start + before.size();
    return line.substr(from, std::min(line.find_first_of(after, from), line.size()) - from);
}

/// FIELD(int, m_Level, eng::storedAs("L")) is "L".
std::string StoredName(const std::string& line)
{
    if (const std::string stored = Between(line, "storedAs(\"", "\""); !stored.empty())
        return stored;
    size_t at = line.find("FIELD(") + 6;
    for (int depth = 0; at < line.size() && (line[at] != ',' || depth > 0); ++at)
        depth += line[at] == '<' || line[at] == '(' ? 1 : line[at] == '>' || line[at] == ')' ? -1 : 0;
    return Between(line.substr(std::min(at, line.size())), ", ", ",)");
}

} // namespace

FieldNotes FieldNotes::Read(const std::filesystem::path& sources)
{
    FieldNotes notes;
    if (std::filesystem::exists(sources))
        for (const auto& entry : std::filesystem::recursive_directory_iterator(sources))
            if (entry.path().extension() == ".h" || entry.path().extension() == ".cpp")
                notes.AddFile(entry.path());
    return notes;
}

/// A field's comment follows it, or stands in the lines above.
void FieldNotes::AddFile(const std::filesystem::path& path)
{
    std::ifstream file(path);
    std::string name, above;
    for (std::string line; std::getline(file, line);) {
        const std::string code(eng::trimmed(line.substr(0, line.find("//"))));
        const std::string note(
            eng::trimmed(line.substr(std::min(line.find_first_not_of("/ ", line.find("//")), line.size()))));
        if (code.empty()) {
            if (!note.empty())
                above += (above.empty() ? "" : " ") + note;
            continue;
        }
        if (code.starts_with("DESCRIBED("))
            name = Between(code, "DESCRIBED(", ",)");
        else if (code.starts_with("FIELD("))
            m_Notes[{name, StoredName(code)}] = note.empty() ? above : note;
        above.clear();
    }
}

std::string FieldNotes::Of(const eng::Type& type, const std::string& field) const
{
    for (const eng::Type* part = &type; part; part = part->base)
        if (const auto note = m_Notes.find({part->name, field}); note != m_Notes.end())
            return note->second;
    return "";
}

} // namespace Corvane
