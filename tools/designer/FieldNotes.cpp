/*
 * Gathers the comments that stand beside fields in the C++ sources and finds them again by class
 * and stored name. Read walks a folder and AddFile scans each source line by line, as text: a
 * DESCRIBED line sets the class, and the FIELD lines after it belong to that class. Of looks
 * through a type and its bases and then falls back on UsualNote, while IsSilentOn finds names for
 * which neither has a word.
 */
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
    // Here after is a set of characters, and the first of them ends the text. Without one it runs
    // to the end of the line.
    return line.substr(from, std::min(line.find_first_of(after, from), line.size()) - from);
}

/// FIELD(int, m_Level, eng::storedAs("L")) is "L".
std::string StoredName(const std::string& line)
{
    if (const std::string stored = Between(line, "storedAs(\"", "\""); !stored.empty())
        return stored;
    // Without storedAs the name is the second argument. Commas inside brackets belong to the type:
    // in FIELD(Pair<A, B>, m_X) the depth is 1 at the first comma and 0 at the second, so m_X
    // comes out.
    size_t at = line.find("FIELD(") + 6;
    for (int depth = 0; at < line.size() && (line[at] != ',' || depth > 0); ++at)
        depth += line[at] == '<' || line[at] == '(' ? 1 : line[at] == '>' || line[at] == ')' ? -1 : 0;
    return Between(line.substr(std::min(at, line.size())), ", ", ",)");
}

/// What programmers see from the name. Elsewhere the sources say it.
const char* UsualNote(std::string_view field)
{
    static const std::map<std::string_view, const char*> notes{
        {"AttackActionId", "how it fights: one of Gameplay/Attack Actions"},
        {"AttributeProviderSetting", "how strong its enemies are, with AttributeRules UseLocal"},
        {"Attributes", "what it begins with: health, speed, damage"},
        {"Attrs", "what changes, and by how much: 0.3 is 30% more"},
        {"AwardName", "what players call it"},
        {"ConditionText", "what players read while it is locked"},
        {"Description", "what players read of it"},
        {"EpicDifficultyRule", "what is different at the hard difficulty"},
        {"Icon", "a drawing in data/icons, without its ending"},
        {"IsArea", "they come scattered over AreaCoords"},
        {"IsPositional", "they come one by one, out of GlobalGridCell"},
        {"LocationName", "what players call it"},
        {"MainIcon", "its picture: a drawing in data/icons, without its ending"},
        {"OfferName", "what players call it"},
        {"ProductName", "what players call it"},
        {"Rewards", "what players get"},
        {"Sid", "what it is"},
        {"Tiers", "its steps, each with a goal and rewards"},
        {"Type", "which kind"},
        {"UnlockCondition", "when it opens"},
        {"m_AttributeBonusProviders", "what it gives"},
        {"m_Description", "what players read of it"},
        {"m_InventorySource", "by which reports tell what it has given"},
        {"m_Rewards", "what players get"},
        {"m_iOSProductId", "the product's name in the store of iPhones"},
        {"totalDays", "how long it takes until it begins anew; days count from 0"},
    };
    const auto note = notes.find(field);
    return note == notes.end() ? "" : note->second;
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
        // Skips slashes and spaces, so // and /// read alike. A line without a comment gives an
        // empty note.
        const std::string note(
            eng::trimmed(line.substr(std::min(line.find_first_not_of("/ ", line.find("//")), line.size()))));
        // Blank lines come here too and leave above as it is, so a comment still reaches a field
        // beyond a gap.
        if (code.empty()) {
            if (!note.empty() && !note.starts_with("---")) // that is a headline
                above += (above.empty() ? "" : " ") + note;
            continue;
        }
        // A field without a comment is stored with an empty note, which tells IsSilentOn that the
        // field exists.
        if (code.starts_with("DESCRIBED("))
            name = Between(code, "DESCRIBED(", ",)");
        else if (code.starts_with("FIELD("))
            m_Notes[{name, StoredName(code)}] = note.empty() ? above : note;
        // Other code ends a comment's reach, so what is said of a method doesn't pass to the next
        // field.
        above.clear();
    }
}

std::string FieldNotes::Of(const eng::Type& type, const std::string& field) const
{
    // The type itself comes first, so its own note wins over that of a base. An empty note sends
    // the search on to the base.
    for (const eng::Type* part = &type; part; part = part->base)
        if (const auto note = m_Notes.find({part->name, field});
            note != m_Notes.end() && !note->second.empty())
            return note->second;
    return UsualNote(field);
}

// One note in any class is enough for false, and so is a usual note or a name that no class has.
bool FieldNotes::IsSilentOn(const std::string& field) const
{
    bool isKnown = false;
    for (const auto& [place, note] : m_Notes)
        if (place.second == field) {
            isKnown = true;
            if (!note.empty())
                return false;
        }
    return isKnown && *UsualNote(field) == 0;
}

} // namespace Corvane
