#pragma once

#include "engine/objects/Callback.h"
#include "engine/types/Single.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace eng {

class Folder;
class Font;
class Preferences;

struct Language {
    std::string code; // "en", also the name of its folder
    std::string name; // "English"; both are understood wherever a language is asked for
};

/// Every text that players read, by term id and language. data/texts/languages.json lists the languages; each
/// has a folder of files with terms, as many as features like. All is read when it is first needed.
class Texts : public Single<Texts> {
public:
    Texts(const Folder& assets, Preferences& preferences);

    const std::vector<Language>& languages();
    /// The one that the player chose last, or the first.
    const Language& language();
    bool setLanguage(std::string_view language); // false for an unknown one, and nothing has changed
    Notice<> languageChanged;

    /// What labels show in place of their own fonts, found by those fonts' addresses; "" is for all others.
    using Fonts = std::map<std::string, std::shared_ptr<Font>, std::less<>>;
    void setFonts(Fonts fonts); // empty: their own
    std::shared_ptr<Font> fontInPlaceOf(std::string_view address) const; // none: that one itself

    /// Empty when the term is missing.
    const std::string& translate(std::string_view id);
    const std::string& translate(std::string_view id, std::string_view language);
    bool has(std::string_view id); // in the current language

private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    using Table = std::unordered_map<std::string, std::string, Hash, std::equal_to<>>;

    const Language* find(std::string_view language);
    const Table& table(const Language& language);
    void readFile(const std::string& name, Table& terms);

    const Folder& m_assets;
    Preferences& m_preferences;
    std::vector<Language> m_languages;
    std::map<std::string, Table, std::less<>> m_tables; // by code
    size_t m_current = 0;
    Fonts m_fonts;
};

inline const std::string& translate(std::string_view id)
{
    return Texts::current().translate(id);
}
inline const std::string& translate(std::string_view id, std::string_view language)
{
    return Texts::current().translate(id, language);
}

} // namespace eng
