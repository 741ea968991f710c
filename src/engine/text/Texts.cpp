#include "engine/text/Texts.h"

#include "engine/base/Log.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <fstream>

namespace eng {

namespace {

nlohmann::json readJson(const std::filesystem::path& path)
{
    std::ifstream stream(path, std::ios::binary);
    if (!stream)
        throw Error(ErrorKind::InputOutput, "can't read " + path.string());
    try {
        return nlohmann::json::parse(stream);
    } catch (const nlohmann::json::exception& failure) {
        throw Error(ErrorKind::InvalidData, path.string() + ": " + failure.what());
    }
}

const std::string Missing;

} // namespace

void Texts::load(const std::filesystem::path& folder)
{
    std::vector<Language> languages;
    for (const auto& entry : readJson(folder / "languages.json"))
        languages.push_back({entry.value("code", ""), entry.value("name", "")});
    if (languages.empty())
        throw Error(ErrorKind::InvalidData, "no languages in " + folder.string());
    m_folder = folder;
    m_languages = std::move(languages);
    m_tables.clear();
    m_current = 0;
}

const Language& Texts::language() const
{
    if (m_languages.empty())
        throw Error(ErrorKind::InvalidState, "no texts are loaded");
    return m_languages[m_current];
}

bool Texts::setLanguage(std::string_view language)
{
    const Language* const wanted = find(language);
    if (!wanted)
        return false;
    const auto index = static_cast<size_t>(wanted - m_languages.data());
    if (std::exchange(m_current, index) != index)
        languageChanged.tell();
    return true;
}

const std::string& Texts::translate(std::string_view id)
{
    return m_languages.empty() ? Missing : translate(id, m_languages[m_current].code);
}

const std::string& Texts::translate(std::string_view id, std::string_view language)
{
    const Language* const wanted = find(language);
    if (!wanted)
        return Missing;
    const Table& terms = table(*wanted);
    const auto found = terms.find(id);
    return found == terms.end() ? Missing : found->second;
}

bool Texts::has(std::string_view id) { return !translate(id).empty(); }

const Language* Texts::find(std::string_view language) const
{
    const auto found = std::find_if(m_languages.begin(), m_languages.end(),
        [&](const Language& one) { return one.code == language || one.name == language; });
    return found == m_languages.end() ? nullptr : &*found;
}

/// Reads the language's files on the first call. A broken one is reported, and the others still count.
const Texts::Table& Texts::table(const Language& language)
{
    const auto known = m_tables.find(language.code);
    if (known != m_tables.end())
        return known->second;
    Table& terms = m_tables[language.code];
    const std::filesystem::path folder = m_folder / language.code;
    if (!std::filesystem::is_directory(folder))
        return terms;
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() == ".json")
            files.push_back(entry.path());
    }
    std::sort(files.begin(), files.end());
    for (const std::filesystem::path& file : files) {
        guard(nullptr, [&] {
            for (const auto& [id, text] : readJson(file).items()) {
                if (!text.is_string())
                    throw Error(ErrorKind::InvalidData, file.string() + ": no text for " + id);
                if (!terms.emplace(id, text.get<std::string>()).second)
                    logError(file.string() + ": " + id + " stands in another file too, which counts");
            }
        });
    }
    return terms;
}

} // namespace eng
