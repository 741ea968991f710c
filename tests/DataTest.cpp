/*
 * Checks authored data in three ways. The real data must pass CheckData and FindUntranslated;
 * small made-up data sets with one mistake each must give exactly the expected message; and the
 * name of each asset must occur somewhere in the data or the sources. The folders are given
 * relative to the working directory, so the tests have to run where data, src and the others lie.
 */
#include "designer/DataCheck.h"
#include "designer/TemporaryFolder.h"
#include "engine/app/Engine.h"
#include "engine/assets/AssetLoader.h"
#include "settings/SettingsManager.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <unordered_set>

// Everything that designers author below data/.

namespace {

using namespace eng;

TEST(Data, HasNoMistakes)
{
    Engine engine{{}};
    // ADD_FAILURE doesn't end the test, so one run lists all mistakes.
    for (const std::string& mistake : Corvane::CheckData(engine))
        ADD_FAILURE() << mistake;
    for (const std::string& file : Corvane::FindUntranslated())
        ADD_FAILURE() << file;
    // Has to come before the engine ends, which loaded settings can't outlive.
    Corvane::SettingsManager::Unload();
}

/// Files that `tools/settings check` and the start of `./run --developer` look at, too.
TEST(Data, TellsWhereAMistakeStands)
{
    // Each case replaces or adds one file of this set, so the set itself must be without mistakes;
    // the first case shows that. The 7 in m_Limits is the figure that a later case looks for in
    // the texts.
    const std::map<std::string, std::string> sound = {
        {"texts/languages.json", R"([{"code": "en", "name": "English"}, {"code": "de", "name": "Deutsch"}])"},
        {"texts/en/ui.json", "{\n\"HAIL\": \"{0} damage\",\n\"MUD\": \"Mud\"}"},
        {"texts/de/ui.json", "{\n\"HAIL\": \"{0} Schaden\",\n\"MUD\": \"Schlamm\"}"},
        {"settings/SettingsManager.json", R"({"$type": "SettingsManager", "ID": "aaaaaaaaaaaaaaaaaaaaaA",
            "Children": {"Inventory": {"$type": "InventorySetting", "ID": "eeeeeeeeeeeeeeeeeeeeeA", "m_Limits": [{"Max": 7}]}}})"},
        {"templates/Sign.xml", "<object/>"},
    };
    struct Case {
        const char *Why, *File, *Text, *Mistake;
    };
    const Case cases[] = {
        {"nothing is wrong", "templates/Sign.xml", "<object name=\"Sign\"/>", ""},
        {"a comma lacks", "texts/en/ui.json", "{\n\"HAIL\": \"\"\n\"MUD\": \"\"}",
            "texts/en/ui.json:2: no ',' or '}' behind that"},
        {"one that all need", "texts/languages.json", "[{\"code\": \"en\"\n\"name\": \"English\"}]",
            "texts/languages.json:1: no ',' or '}' behind that"},
        {"a comment", "texts/en/ui.json", "{\n\"HAIL\": \"\", // says it\n\"MUD\": \"\"}",
            "texts/en/ui.json:2: no name where one belongs. Comments aren't possible here"},
        {"curly quotes", "texts/en/ui.json", "{\n\"HAIL\": “”}",
            "texts/en/ui.json:2: no value where one belongs. Write straight quotes: \""},
        {"another encoding", "texts/en/ui.json", "{\n\"HAIL\": \"B\xF6\"}",
            "texts/en/ui.json:2: letters that aren't UTF-8: save the file with this encoding"},
        {"a figure that its setting has otherwise", "texts/figures.json",
            R"({"MUD": ["Inventory: m_Limits[0].Max"]})",
            "texts/en/ui.json:3: MUD tells no 7, as Inventory: m_Limits[0].Max has it\n"
            "texts/de/ui.json:3: MUD tells no 7, as Inventory: m_Limits[0].Max has it"},
        {"a translation lacks", "texts/de/ui.json", "{\n\"HAIL\": \"{0} Schaden\"}",
            "texts/de/ui.json: lacks MUD"},
        {"nearly all lack", "texts/en/ui.json",
            "{\"HAIL\": \"{0}\", \"FOG\": \"Fog\", \"MUD\": \"Mud\", \"RAIN\": \"Rain\", \"ICE\": \"Ice\", "
            "\"DEW\": \"Dew\"}",
            "texts/de/ui.json: lacks DEW, FOG, ICE and 1 more"},
        {"another value", "texts/de/ui.json", "{\n\"HAIL\": \"{1} Schaden\",\n\"MUD\": \"Schlamm\"}",
            "texts/de/ui.json:2: HAIL shows other values than in English: {0} damage"},
        {"a template's text", "templates/Sign.xml", "<object>\n<Label term=\"MOOD\"/>\n</object>",
            "templates/Sign.xml:2: term has no text: MOOD"},
        {"a tag isn't closed", "templates/Sign.xml",
            "<object>\n<object name=\"a > b\">\n<!-- <p> -->\n<Label/>\n</object>",
            "templates/Sign.xml:1: <object> isn't closed"},
        {"another one is closed", "templates/Sign.xml", "<object>\n<Canvas>\n<Label/>\n</object>",
            "templates/Sign.xml:2: <Canvas> isn't closed"},
        {"one of many alike", "templates/Sign.xml", "<object>\n  <object>\n    <object></object>\n</object>",
            "templates/Sign.xml:2: <object> isn't closed"},
        {"nor one in a text", "texts/de/ui.json",
            "{\n\"HAIL\": \"<b>{0}<b> Schaden\",\n\"MUD\": \"Schlamm\"}",
            "texts/de/ui.json:2: HAIL begins a tag that it doesn't end"},
        {"a setting's class", "settings/SettingsManager.json",
            "{\"ID\": \"aaaaaaaaaaaaaaaaaaaaaA\",\n\"$type\": \"Manager\"}",
            "settings/SettingsManager.json:2: unknown class \"Manager\""},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        // A fresh copy, so that no case sees the file of the one before.
        std::map<std::string, std::string> files = sound;
        files[c.File] = c.Text;
        // Stands before the engine, so that it is destroyed after it.
        const TemporaryFolder folder;
        for (const auto& [name, text] : files) {
            const std::filesystem::path path = folder.Path() + "/" + name;
            // An ofstream makes no folders, and texts/de/ui.json needs two.
            std::filesystem::create_directories(path.parent_path());
            // The unnamed stream closes at the end of this statement, so the file is complete
            // before the engine starts.
            std::ofstream(path) << text;
        }
        EngineOptions options;
        options.files.assetFolder = folder.Path();
        Engine engine(options);
        std::string told;
        // Mistakes come first, then what is untranslated, with line breaks only between the lines.
        for (const auto& lines : {Corvane::CheckData(engine), Corvane::FindUntranslated()})
            for (const std::string& line : lines)
                told += (told.empty() ? "" : "\n") + line;
        // The whole text is compared, so a second message that nobody expected fails the case as
        // well.
        EXPECT_EQ(told, c.Mistake);
        Corvane::SettingsManager::Unload();
    }
}

/// All that stands between two quotes somewhere, and each word of it.
std::unordered_set<std::string> quotedAnywhere()
{
    std::unordered_set<std::string> quoted;
    for (const char* folder : {"data", "src", "tests", "bench", "tools"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            const std::string ending = entry.path().extension();
            if (ending != ".json" && ending != ".xml" && ending != ".cpp" && ending != ".h")
                continue;
            std::ifstream file(entry.path());
            // Cuts at each quote, so the stretches outside quotes are kept, too: from a "b c" d
            // come the three parts and the words a, b, c and d.
            for (std::string part; std::getline(file, part, '"');) {
                std::istringstream words(part);
                for (std::string word; words >> word;)
                    quoted.insert(word);
                // Comes after the words, since the move takes the text away; getline clears the
                // string before it fills it again.
                quoted.insert(std::move(part));
            }
        }
    return quoted;
}

TEST(Data, HasNoAssetThatNothingNames)
{
    const Engine engine{{}};
    const std::unordered_set<std::string> quoted = quotedAnywhere();
    std::string unnamed;
    for (const AssetKind& kind : AssetKind::all())
        for (const AssetPlace& place : kind.places) {
            // Scenes, and models that others build on.
            const bool isCalledByName = place.folder == "scenes/" || place.folder == "models/";
            for (const std::string& path : assetFiles().list(place.folder + "**/*" + place.ending)) {
                // With the ending .json, scenes/Menu.json gives the address scenes/Menu and the
                // name Menu. Only the first folder is cut off, so deeper ones stay part of the
                // name.
                const std::string address = path.substr(0, path.size() - place.ending.size());
                const std::string name = address.substr(address.find('/') + 1);
                // The address counts for assets of each kind, the mere name only in the two
                // folders above.
                if (!quoted.contains(address) && !(isCalledByName && quoted.contains(name)))
                    unnamed += path + "\n";
            }
        }
    // Gathered in one string, so that a failure shows all the unnamed files together.
    EXPECT_EQ(unnamed, "");
}

} // namespace
