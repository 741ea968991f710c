/*
 * Finds the text for a term id in the player's language, and falls back on the other languages
 * when that one lacks it. The list of languages and each language's table of terms are read on
 * first demand and then kept. Nearly every path starts in find or languages, which fill
 * m_languages before m_current is used as an index into it. One notice, languageChanged, covers
 * both a new language and new fonts.
 */
#include "engine/text/Texts.h"

#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"

#include <algorithm>

namespace eng {

namespace {

constexpr std::string_view LanguagesFile = "texts/languages.json", Preference = "Language";
const std::string Missing;

} // namespace

Texts::Texts(const Folder& assets, Preferences& preferences)
    : m_assets(assets)
    , m_preferences(preferences)
{
}

const std::vector<Language>& Texts::languages()
{
    if (!m_languages.empty())
        return m_languages;
    // Entries are gathered in a local list first, so a faulty entry throws and leaves m_languages
    // empty; the next call then reads the file again.
    const Json list = Json::parse(m_assets.readText(LanguagesFile), LanguagesFile);
    std::vector<Language> languages;
    for (const Json& entry : list.items()) {
        const Json &code = entry["code"], &name = entry["name"];
        if (!code.isText() || !name.isText())
            throw Error(ErrorKind::InvalidData,
                std::string(LanguagesFile) + ":" + std::to_string(entry.line())
                    + ": a language needs a \"code\" and a \"name\"");
        languages.push_back({code.asText(), name.asText()});
    }
    if (languages.empty())
        throw Error(ErrorKind::InvalidData, std::string(LanguagesFile) + " names no language");
    // This must come before find, which itself calls languages: with m_languages still empty the
    // two would call each other without end. An unknown preference leaves m_current at 0, the
    // first language.
    m_languages = std::move(languages);
    if (const Language* const chosen = find(m_preferences.text(Preference)))
        m_current = static_cast<size_t>(chosen - m_languages.data());
    return m_languages;
}

const Language& Texts::language()
{
    return languages()[m_current];
}

bool Texts::setLanguage(std::string_view language)
{
    const Language* const wanted = find(language);
    if (!wanted)
        return false;
    // The code is stored even if the name was given: "English" is kept as "en". Listeners hear of
    // it last, when language() already gives the new one, and not at all if it was the current
    // one.
    m_preferences.set(Preference, wanted->code);
    const auto index = static_cast<size_t>(wanted - m_languages.data());
    if (std::exchange(m_current, index) != index)
        languageChanged.tell();
    return true;
}

void Texts::setFonts(Fonts fonts)
{
    if (m_fonts == fonts)
        return;
    m_fonts = std::move(fonts);
    // New fonts can change what translate answers, so whoever shows texts has to ask again.
    languageChanged.tell();
}

std::shared_ptr<Font> Texts::fontInPlaceOf(std::string_view address) const
{
    auto found = m_fonts.find(address);
    if (found == m_fonts.end())
        found = m_fonts.find("");
    return found == m_fonts.end() ? nullptr : found->second;
}

/// A language whose fonts can't be had (that for all labels is none) would show boxes: the first one speaks.
const std::string& Texts::translate(std::string_view id)
{
    const auto font = m_fonts.find("");
    const bool canBeRead = font == m_fonts.end() || font->second;
    return translate(id, canBeRead ? language().code : languages().front().code);
}

/// What a language lacks is said in the first one that has it: players had better read English than a key.
const std::string& Texts::translate(std::string_view id, std::string_view language)
{
    const Language* const wanted = find(language);
    if (!wanted)
        return Missing;
    // An empty text counts as a missing one. The return type is spelled out because a lambda would
    // otherwise return a copy, and the references handed out below would dangle.
    const auto textIn = [&](const Language& one) -> const std::string& {
        const Table& terms = table(one);
        const auto found = terms.find(id);
        return found == terms.end() ? Missing : found->second;
    };
    if (const std::string& text = textIn(*wanted); !text.empty())
        return text;
    for (const Language& other : m_languages)
        if (const std::string& text = textIn(other); !text.empty())
            return text;
    return Missing;
}

bool Texts::has(std::string_view id)
{
    return !translate(id).empty();
}

const Language* Texts::find(std::string_view language)
{
    const std::vector<Language>& all = languages();
    const auto found = std::find_if(all.begin(), all.end(),
        [&](const Language& one) { return one.code == language || one.name == language; });
    return found == all.end() ? nullptr : &*found;
}

const Texts::Table& Texts::table(const Language& language)
{
    // The entry stays even if no file yields a term, so a language's folder is listed once. A
    // std::map keeps its tables in place when others are added, so references to texts stay valid.
    const auto [place, isNew] = m_tables.try_emplace(language.code);
    Table& terms = place->second;
    if (isNew) {
        for (const std::string& file : m_assets.list("texts/" + language.code + "/**/*.json"))
            guard(nullptr, [&] { readFile(file, terms); }); // a broken file doesn't silence the others
    }
    return terms;
}

void Texts::readFile(const std::string& name, Table& terms)
{
    const Json file = Json::parse(m_assets.readText(name), name);
    for (const auto& [id, text] : file.members()) {
        if (!terms.emplace(id, text.asText()).second)
            logError(name + ": " + id + " already has a text, which stays");
    }
}

} // namespace eng
