#include "engine/text/Texts.h"

#include "designer/TemporaryFolder.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/text/FirstLanguage.h"

using namespace eng;

namespace {

/// A folder of its own with two languages; the second has a broken file beside a good one.
class TextFolder {
public:
    TextFolder()
        : data(home.Path())
    {
        data.makeFolder("texts/en");
        data.makeFolder("texts/de");
        data.write("texts/languages.json",
            R"([{"code": "en", "name": "English"}, {"code": "de", "name": "Deutsch"}])");
        data.write("texts/en/masons.json", R"({"MASONS_DONE": "The wall stands.", "EMPTY": ""})");
        data.write("texts/en/shop.json", R"({"BUY": "Buy", "HAIL": "Hail", "MASONS_DONE": "Sold."})");
        data.write("texts/de/a.json", R"({"BUY": )");
        data.write("texts/de/b.json", R"({"MASONS_DONE": "Die Mauer steht.", "HAIL": "", "MUD": "Matsch"})");
    }

    const TemporaryFolder home;
    DataFolder data;
};

} // namespace

TEST(Texts, MergesTheFilesOfALanguage)
{
    std::vector<std::string> errors;
    const auto old = setLogListener([&](LogLevel, const std::string& text) { errors.push_back(text); });
    TextFolder folder;
    const Folder assets(folder.home.Path());
    Preferences preferences(folder.data);
    Texts texts(assets, preferences);
    struct Case {
        const char *why, *id, *language, *text;
    };
    const Case cases[] = {
        {"a second text for a term doesn't count", "MASONS_DONE", "en", "The wall stands."},
        {"from another file", "BUY", "English", "Buy"},
        {"missing in this language", "BUY", "de", "Buy"},
        {"left empty in it", "HAIL", "de", "Hail"},
        {"missing in the first one", "MUD", "en", "Matsch"},
        {"missing everywhere", "RAIN", "de", ""},
        {"beside a broken file", "MASONS_DONE", "Deutsch", "Die Mauer steht."},
        {"no such language", "BUY", "fr", ""},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        EXPECT_EQ(translate(c.id, c.language), c.text);
    }
    EXPECT_EQ(errors.size(), 2u); // the second text and the broken file, each once
    EXPECT_FALSE(texts.has("EMPTY"));
    setLogListener(old);
}

TEST(Texts, RemembersTheChosenLanguage)
{
    TextFolder folder;
    const Folder assets(folder.home.Path());
    Preferences preferences(folder.data);
    {
        Texts texts(assets, preferences);
        EXPECT_EQ(texts.language().name, "English");
        EXPECT_FALSE(texts.setLanguage("Klingon"));
        static int changes;
        changes = 0;
        texts.languageChanged.add(+[] { ++changes; });
        EXPECT_TRUE(texts.setLanguage("Deutsch"));
        EXPECT_TRUE(texts.setLanguage("de"));
        EXPECT_EQ(changes, 1);
        EXPECT_EQ(translate("MASONS_DONE"), "Die Mauer steht.");
    }
    EXPECT_EQ(Texts(assets, preferences).language().code, "de");
}

TEST(Texts, BeginInTheSystemsLanguage)
{
    struct Case {
        const char* why;
        std::vector<std::string> system;
        const char *chosen, *spoken;
    };
    const Case cases[] = {
        {"the first one that the game knows", {"fr", "de", "en"}, "", "de"},
        {"one that it speaks anyway, before another that it knows", {"en", "de"}, "", "en"},
        {"none that it knows", {"fr"}, "", "en"},
        {"the player has chosen", {"en"}, "de", "de"},
        {"... what the game spoke anyway, and the system has changed", {"de"}, "en", "en"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        TextFolder folder;
        const Folder assets(folder.home.Path());
        Preferences preferences(folder.data);
        Texts texts(assets, preferences);
        texts.setLanguage(c.chosen);
        speakAsTheSystem(c.system);
        EXPECT_EQ(texts.language().code, c.spoken);
        EXPECT_EQ(preferences.text("Language"), c.chosen) << "the next start looks at the system again";
    }
}
