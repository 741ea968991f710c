/*
 * Works out the numbers that texts should repeat and tells which are absent. The constructor reads
 * the sources for each term, and ReadSum and ReadMember turn them into values from the loaded
 * settings; a source that they refuse becomes a mistake with its line. MistakesIn then takes the
 * figures out of a text and looks among them for each value of its term.
 */
#include "designer/FigureCheck.h"

#include "castle/campaign/CastleSetting.h"
#include "designer/SettingsCheck.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Files.h"
#include "settings/SettingsManager.h"

#include <charconv>
#include <regex>
#include <set>

namespace Corvane {

namespace {

constexpr const char* File = "texts/figures.json";

/// "Beat 2,500 enemies" has 2500; German writes 2.500. Tags and values that are filled in don't count.
std::set<int64_t> FiguresIn(const std::string& text)
{
    // Groups of three digits are tried first, so 2.500 is one figure; 1.5 has no such group and
    // gives 1 and 5. A space joins groups as well: 10 000 is 10000.
    static const std::regex tags("<[^>]*>|\\{[^}]*\\}"), figure("\\d{1,3}([., ]\\d{3})+(?!\\d)|\\d+");
    const std::string plain = std::regex_replace(text, tags, " ");
    std::set<int64_t> figures;
    for (std::sregex_iterator found(plain.begin(), plain.end(), figure), end; found != end; ++found) {
        std::string digits = found->str();
        std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
        figures.insert(std::stoll(digits));
    }
    return figures;
}

[[noreturn]] void Refuse(const std::string& source)
{
    throw eng::Error(eng::ErrorKind::InvalidData, "there is no number " + source);
}

int64_t ReadMember(const std::string& path, const std::string& member)
{
    SettingsID<SettingObject> id;
    id.setText(path);
    const eng::Json settings = id.IsValid() ? eng::toJson(*id) : eng::Json();
    const eng::Json* value = FindMember(settings, member);
    if (member.empty() || !value || !(value->isNumber() || value->isText()))
        Refuse(path + ": " + member);
    if (value->isNumber())
        return value->asInteger();
    // A text is taken for a stage, which counts by its number in the main castle.
    StageSettingId stage;
    stage.setText(value->asText());
    return SettingsManager::Get<CastleSettingCollection>()->MainCastleId->GetStageNumber(stage);
}

/// "Awards/Achievements/Victories: Tiers[0].Goal + Tiers[1].Goal": what follows is of the same settings,
/// unless it names others, or a plain number.
int64_t ReadSum(const std::string& source)
{
    int64_t sum = 0;
    std::string path;
    for (size_t start = 0; start < source.size();) {
        const size_t next = std::min({source.find(" + ", start), source.find(" - ", start), source.size()});
        std::string part = source.substr(start, next - start);
        // The path stays for later parts: in "A: X + Y" both X and Y are read from A.
        if (const size_t colon = part.find(": "); colon != part.npos) {
            path = part.substr(0, colon);
            part = part.substr(colon + 2);
        }
        int64_t number = 0;
        const bool isPlain
            = std::from_chars(part.data(), part.data() + part.size(), number).ec == std::errc();
        if (!isPlain)
            number = ReadMember(path, part);
        // By now start is just behind the three characters that join two parts, so the sign is at
        // start - 2. In "10 - 4" start is 5 and source[3] is '-', which makes 6.
        sum += start > 0 && source[start - 2] == '-' ? -number : number;
        start = next + 3;
    }
    return sum;
}

} // namespace

FigureCheck::FigureCheck()
{
    if (!eng::assetFiles().exists(File))
        return;
    const eng::Json file = eng::Json::parseAuthored(eng::assetFiles().readText(File), File);
    for (const auto& [term, sources] : file.members())
        for (const eng::Json& source : sources.items()) {
            // Caught for each source, so that one bad entry doesn't hide the rest.
            try {
                m_Figures[term].push_back({ReadSum(source.asText()), source.asText()});
            } catch (const eng::Error& error) {
                m_Mistakes.push_back(
                    std::string(File) + ":" + std::to_string(source.line()) + ": " + error.what());
            }
        }
}

// A term without figures and an empty text yield no mistakes. Other numbers in the text don't
// matter, and one number may serve several figures.
std::vector<std::string> FigureCheck::MistakesIn(const std::string& term, const std::string& text) const
{
    std::vector<std::string> mistakes;
    const auto known = m_Figures.find(term);
    if (known == m_Figures.end() || text.empty())
        return mistakes;
    const std::set<int64_t> figures = FiguresIn(text);
    for (const Figure& figure : known->second)
        if (!figures.contains(figure.Value))
            mistakes.push_back(
                "tells no " + std::to_string(figure.Value) + ", as " + figure.Source + " has it");
    return mistakes;
}

} // namespace Corvane
