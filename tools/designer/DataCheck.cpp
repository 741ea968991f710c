#include "designer/DataCheck.h"

#include "designer/FigureCheck.h"
#include "designer/SettingsCheck.h"
#include "engine/app/Engine.h"
#include "engine/assets/AssetLoader.h"
#include "engine/base/Log.h"
#include "engine/data/Json.h"
#include "engine/templates/TemplateBuilder.h"
#include "engine/text/MarkedText.h"
#include "inbox/messages/MessageSettings.h"
#include "inbox/messages/MessageTimes.h"
#include "settings/CheckedClass.h"
#include "settings/SettingsManager.h"

#include <map>
#include <set>

namespace Corvane {

namespace {

using namespace eng;

struct Term {
    std::string Place, Text;
};
using Terms = std::map<std::string, Term>;

void ReadTerms(const std::string& file, Terms& terms, std::vector<std::string>& mistakes)
{
    const Json json = Json::parseAuthored(assetFiles().readText(file), file);
    MarkedText marked;
    for (const auto& [name, text] : json.members()) {
        const std::string place = file + ":" + std::to_string(text.line()) + ": ";
        if (!text.isText())
            mistakes.push_back(place + name + " is " + text.kindName() + " where a text belongs");
        else if (const auto [known, isNew] = terms.try_emplace(name, place, text.asText()); !isNew)
            mistakes.push_back(place + name + " has a text already, in " + known->second.Place);
        else if (marked.read(text.asText(), Markup::Tags, 1); marked.hasOpenTags())
            mistakes.push_back(place + name + " begins a tag that it doesn't end");
    }
}

/// "{0} of {1:N0}" has 0 and 1.
std::set<char> ValuesIn(const std::string& text)
{
    std::set<char> values;
    for (size_t at = text.find('{'); at < text.size() - 1; at = text.find('{', at + 1))
        values.insert(text[at + 1]);
    return values;
}

/// Whatever needs such a file is no mistake of others.
std::vector<std::string> FindUnreadable()
{
    std::vector<std::string> mistakes;
    for (const std::string& file : assetFiles().list("**/*.json")) {
        try {
            Json::parseAuthored(assetFiles().readText(file), file);
        } catch (const Error& error) {
            mistakes.emplace_back(error.what());
        }
    }
    return mistakes;
}

/// By language, in the order of Texts::languages().
std::vector<Terms> ReadTexts(std::vector<std::string>& mistakes)
{
    std::vector<Terms> texts;
    for (const Language& language : Texts::current().languages()) {
        Terms& terms = texts.emplace_back();
        for (const std::string& file : assetFiles().list("texts/" + language.code + "/**/*.json"))
            ReadTerms(file, terms, mistakes);
        if (terms.empty())
            mistakes.push_back("texts/languages.json: there are no texts in texts/" + language.code);
    }
    return texts;
}

/// What a language tells otherwise than the first one, or alone.
std::vector<std::string> CompareTexts(const std::vector<Terms>& texts)
{
    const std::vector<Language>& languages = Texts::current().languages();
    const Terms& first = texts.front();
    std::vector<std::string> mistakes;
    for (size_t i = 1; i < texts.size(); ++i) {
        if (first.empty() || texts[i].empty())
            continue; // told already
        for (const auto& [name, term] : first)
            if (const auto other = texts[i].find(name); other != texts[i].end() && !other->second.Text.empty()
                && ValuesIn(other->second.Text) != ValuesIn(term.Text))
                mistakes.push_back(other->second.Place + name + " shows other values than in "
                    + languages.front().name + ": " + term.Text);
        for (const auto& [name, term] : texts[i])
            if (!first.contains(name))
                mistakes.push_back(term.Place + name + " has no text in " + languages.front().name);
    }
    return mistakes;
}

struct File {
    std::string Path;
    std::shared_ptr<AssetUse> Load;
};

std::vector<File> LoadAll()
{
    std::vector<File> files;
    for (const AssetKind& kind : AssetKind::all())
        for (const AssetPlace& place : kind.places)
            for (const std::string& path : assetFiles().list(place.folder + "**/*" + place.ending)) {
                const AssetRequest request{kind.type, [](void* asset) { return asset; }};
                const std::string address = path.substr(0, path.size() - place.ending.size());
                files.push_back({path, Assets::current().load(request, address, {})});
            }
    return files;
}

/// A file fails with all that need it, but only the causes at the bottom say why.
void AddCauses(const std::exception_ptr& failure, const std::string& path, std::set<std::string>& mistakes)
{
    try {
        std::rethrow_exception(failure);
    } catch (const Error& error) {
        for (const std::exception_ptr& cause : error.causes())
            AddCauses(cause, path, mistakes);
        const std::string text = error.what();
        const bool namesFile = error.kind() != ErrorKind::InputOutput // else it names what isn't there
            && (text.find(".xml:") != text.npos || text.find(".json:") != text.npos);
        if (error.causes().empty())
            mistakes.insert(namesFile || text.starts_with(path) ? text : path + ": " + text);
    }
}

/// The settings must stand.
std::set<std::string> CheckAssets(Engine& engine)
{
    const LogListener before = setLogListener([](LogLevel, const std::string&) { }); // tells each once more
    const ReferenceCheck references(SettingsManager::LoadSetting());
    TemplateBuilder::setCheck(
        [&](const TextValue& type, std::string_view name, const std::string& text) {
            if (type.type() == typeid(std::string) && name == "term" && !text.empty())
                return Texts::current().has(text) ? "" : "has no text: " + text;
            return references.MistakeIn(type, text, text);
        },
        [](const Component& component) {
            std::string mistakes;
            for (const std::string& mistake : MistakesOf(component))
                mistakes += (mistakes.empty() ? "" : ", and ") + mistake;
            return mistakes;
        });
    std::set<std::string> mistakes;
    {
        const std::vector<File> files = LoadAll();
        engine.advance(0.02);
        for (const File& file : files) {
            try {
                file.Load->throwUnlessLoaded();
            } catch (...) {
                AddCauses(std::current_exception(), file.Path, mistakes);
            }
        }
    }
    TemplateBuilder::setCheck({}, {});
    setLogListener(before);
    return mistakes;
}

/// The settings must stand.
void CheckFigures(const std::vector<Terms>& texts, std::vector<std::string>& mistakes)
{
    const FigureCheck figures;
    mistakes.insert(mistakes.end(), figures.Mistakes().begin(), figures.Mistakes().end());
    for (const Terms& terms : texts)
        for (const auto& [name, term] : terms)
            for (const std::string& mistake : figures.MistakesIn(name, term.Text))
                mistakes.push_back(term.Place + name + " " + mistake);
}

/// "MUD, HAIL, SNOW and 352 more"
std::string NameSome(const std::vector<std::string>& names)
{
    constexpr size_t Most = 3;
    std::string text;
    for (size_t i = 0; i < std::min(names.size(), Most); ++i)
        text += (i == 0 ? "" : ", ") + names[i];
    return names.size() <= Most ? text : text + " and " + std::to_string(names.size() - Most) + " more";
}

} // namespace

std::vector<std::string> FindUntranslated()
{
    std::vector<std::string> lines, unreadable = FindUnreadable();
    const std::vector<Terms> texts = unreadable.empty() ? ReadTexts(unreadable) : std::vector<Terms>();
    if (!unreadable.empty())
        return {}; // CheckData tells it
    const std::vector<Language>& languages = Texts::current().languages();
    const std::string home = "texts/" + languages.front().code;
    for (size_t i = 1; i < texts.size(); ++i) {
        std::map<std::string, std::vector<std::string>> lacking; // by file
        for (const auto& [name, term] : texts.front())
            if (const auto other = texts[i].find(name); other == texts[i].end() || other->second.Text.empty())
                lacking[term.Place.substr(home.size(), term.Place.find(':') - home.size())].push_back(name);
        for (const auto& [file, names] : lacking)
            lines.push_back("texts/" + languages[i].code + file + ": lacks " + NameSome(names));
    }
    return lines;
}

std::vector<std::string> FindPastLetters(DateTime nowUtc)
{
    std::vector<std::string> lines;
    for (const SettingObject* settings : AllSettings(SettingsManager::LoadSetting())) {
        const auto* letter = dynamic_cast<const MessageSetting*>(settings);
        const auto* days = letter
            ? dynamic_cast<const MessagePublicationTimeCondition*>(letter->TimeCondition.get())
            : nullptr;
        if (days && days->EndDate <= nowUtc)
            lines.push_back(letter->GetPath() + ": nobody gets it any more, its EndDate is over");
    }
    return lines;
}

std::vector<std::string> CheckData(Engine& engine)
{
    std::vector<std::string> mistakes = FindUnreadable();
    if (!mistakes.empty())
        return mistakes;
    const std::vector<Terms> texts = ReadTexts(mistakes);
    const bool areTextsRead = mistakes.empty();
    if (areTextsRead)
        mistakes = CompareTexts(texts);
    const std::vector<std::string> inSettings = LoadAndCheckSettings();
    for (const std::string& mistake : inSettings) {
        const bool isEcho // of a broken file of texts
            = mistake.find(" has no text: ") != mistake.npos
            || std::ranges::find(mistakes, mistake) != mistakes.end();
        if (areTextsRead || !isEcho)
            mistakes.push_back(mistake);
    }
    if (areTextsRead && inSettings.empty()) { // else templates would only repeat it
        for (const std::string& mistake : CheckAssets(engine))
            mistakes.push_back(mistake);
        CheckFigures(texts, mistakes);
    }
    return mistakes;
}

} // namespace Corvane
