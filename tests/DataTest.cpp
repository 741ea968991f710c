#include "Reports.h"
#include "engine/app/Engine.h"
#include "engine/assets/AssetLoader.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/templates/TemplateBuilder.h"
#include "engine/text/Texts.h"
#include "settings/SettingsCheck.h"
#include "settings/SettingsManager.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>
#include <unordered_set>

// Everything that designers author below data/. The settings have a check of their own.

namespace {

using namespace eng;

struct File {
    std::string path;
    std::shared_ptr<AssetUse> load;
};

std::vector<File> loadAll()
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
void addMistakes(const std::exception_ptr& failure, const std::string& path, std::set<std::string>& mistakes)
{
    try {
        std::rethrow_exception(failure);
    } catch (const Error& error) {
        for (const std::exception_ptr& cause : error.causes())
            addMistakes(cause, path, mistakes);
        const std::string text = error.what();
        if (error.causes().empty())
            mistakes.insert(text.find(".xml:") != std::string::npos || text.starts_with(path)
                    ? text
                    : path + ": " + text);
    }
}

std::string mistakesIn(const std::vector<File>& files)
{
    std::set<std::string> mistakes;
    for (const File& file : files) {
        try {
            file.load->throwUnlessLoaded();
        } catch (...) {
            addMistakes(std::current_exception(), file.path, mistakes);
        }
    }
    std::string text;
    for (const std::string& mistake : mistakes)
        text += mistake + "\n";
    return text;
}

TEST(Data, HasTextsInAllLanguages)
{
    const Engine engine{{}};
    const Reports reports;
    for (const Language& language : Texts::current().languages())
        translate("", language.code); // reads all its files
    EXPECT_EQ(reports.text(), "");
}

/// "{0} of {1:N0}" has 0 and 1.
std::set<char> valuesIn(const std::string& text)
{
    std::set<char> values;
    for (size_t at = text.find('{'); at < text.size() - 1; at = text.find('{', at + 1))
        values.insert(text[at + 1]);
    return values;
}

TEST(Data, IsTranslatedWhole)
{
    const Engine engine{{}};
    const std::vector<Language>& languages = Texts::current().languages();
    std::string mistakes;
    for (const std::string& file : assetFiles().list("texts/" + languages.front().code + "/*.json")) {
        const Json terms = Json::parse(assetFiles().readText(file), file);
        for (const auto& [term, text] : terms.members())
            for (const Language& language : languages)
                if (const std::string& other = translate(term, language.code); other.empty())
                    mistakes += language.name + " lacks " + term + " of " + file + "\n";
                else if (valuesIn(other) != valuesIn(text.asText()))
                    mistakes += language.name + " shows other values in " + term + "\n";
    }
    EXPECT_EQ(mistakes, "");
}

TEST(Data, HasNoMistakes)
{
    setLogListener([](LogLevel, const std::string&) { }); // it would tell each mistake once more
    Engine engine{{}};
    const bool areSettingsFine = Corvane::LoadAndCheckSettings().empty();
    EXPECT_TRUE(areSettingsFine) << "SettingsData.HasNoMistakes tells them";
    if (areSettingsFine) { // else templates would only repeat it
        const Corvane::ReferenceCheck references(Corvane::SettingsManager::LoadSetting());
        TemplateBuilder::setCheck([&](const TextValue& type, std::string_view name, const std::string& text) {
            if (type.type() == typeid(std::string) && name == "term" && !text.empty())
                return Texts::current().has(text) ? "" : "has no text: " + text;
            return references.MistakeIn(type, text, text);
        });
        const std::vector<File> files = loadAll();
        engine.advance(0.02);
        EXPECT_GT(files.size(), 300u);
        if (const std::string mistakes = mistakesIn(files); !mistakes.empty())
            ADD_FAILURE() << mistakes;
    }
    TemplateBuilder::setCheck({});
    Corvane::SettingsManager::Unload();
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
            for (std::string part; std::getline(file, part, '"');) {
                std::istringstream words(part);
                for (std::string word; words >> word;)
                    quoted.insert(word);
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
        for (const AssetPlace& place : kind.places)
            for (const std::string& path : assetFiles().list(place.folder + "**/*" + place.ending)) {
                const std::string address = path.substr(0, path.size() - place.ending.size());
                const std::string name = address.substr(address.find('/') + 1); // so scenes are called
                if (!quoted.contains(address) && !quoted.contains(name))
                    unnamed += path + "\n";
            }
    EXPECT_EQ(unnamed, "");
}

} // namespace
