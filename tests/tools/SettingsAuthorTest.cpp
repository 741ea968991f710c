/*
 * Tests the designers' tools on real data: creating settings, copying them, checking them, the
 * notes on fields and the report on a stage. Tests that write do so in a temporary folder, mostly
 * a copy of the game's data. Where the result is to be loaded, the files are written first, then
 * an engine starts on that folder and the settings are loaded from it.
 */
#include "TestGame.h"

#include "castle/campaign/CastleSetting.h"
#include "designer/GameData.h"
#include "designer/SettingsAuthor.h"
#include "designer/SettingsCheck.h"
#include "designer/StageReport.h"
#include "engine/data/Json.h"

#include <filesystem>
#include <fstream>
#include <regex>

namespace Corvane {
namespace {

TEST(SettingsAuthor, NewFilesAreListedAndWhole)
{
    const TemporaryFolder folder;
    std::filesystem::copy("data", folder.Path(), std::filesystem::copy_options::recursive);
    {
        // The block closes this folder before the engine opens the same one.
        eng::DataFolder assets(folder.Path());
        const std::string members = CreateSettings(assets, "Items/Gems/Made by a Test", "GemSetting");
        EXPECT_NE(members.find("\"m_UnlocksAfter\": 1,"), std::string::npos) << members;
        CreateSettings(assets, "Items/BonusAbilityCollection/Made by a Test",
            "BonusAbilityAttributes"); // one of several
        CreateSettings(
            assets, "Items/Player Icons/Made by a Test", "PlayerIconSetting"); // whose siblings share values
        // Refused are a path that was just made, a class that doesn't fit, and a place beneath
        // Ruby, which must not leave a file behind either.
        EXPECT_THROW(CreateSettings(assets, "Items/Gems/Made by a Test", "GemSetting"), eng::Error);
        EXPECT_THROW(CreateSettings(assets, "Items/Gems/Another", "OpalSetting"), eng::Error);
        EXPECT_THROW(CreateSettings(assets, "Items/Gems/Ruby/Inside", "GemSetting"), eng::Error);
        EXPECT_FALSE(assets.exists("settings/Items/Gems/Ruby/Inside.json"));
    }
    eng::EngineOptions options;
    options.files.assetFolder = folder.Path();
    const eng::Engine engine(options);
    const std::vector<std::string> mistakes = LoadAndCheckSettings();
    EXPECT_EQ(mistakes.size(), 7u)
        << "three names, the jewel's rarities, the card's icon, what it gives, and to whom";
    for (const std::string& mistake : mistakes)
        EXPECT_TRUE(mistake.ends_with(": has no ItemName") || mistake.ends_with(": has no m_RI")
            || mistake.starts_with("settings/Items/BonusAbilityCollection/Made by a Test.json:1: "))
            << "nobody could know that: " << mistake;
    const SettingsManager& root = SettingsManager::LoadSetting();
    // Standing among the children of its collection doesn't count as a reference, so the new gem
    // has none.
    EXPECT_EQ(ReferencesTo(root, "Items/Gems/Made by a Test"), std::vector<std::string>());
    EXPECT_EQ(ReferencesTo(root, "Gameplay/Castles/Castles/Main"),
        std::vector<std::string>{"Gameplay/Castles/Castles: MainCastleId"});
    SettingsManager::Unload();
    eng::DataFolder assets(folder.Path()); // whose parent names no class
    // Nothing is compared here: the call passes by not throwing.
    CreateSettings(assets, "MessageCenter/Letters/Made by a Test", "MessageSetting");
}

TEST(SettingsAuthor, WhatIsLikeAnotherHasANameOfItsOwn)
{
    const TemporaryFolder folder;
    std::filesystem::copy("data", folder.Path(), std::filesystem::copy_options::recursive);
    {
        eng::DataFolder assets(folder.Path());
        // The new name is made from the last part of the path: "Frost Brute" becomes
        // ENEMY_FROST_BRUTE in the texts.
        EXPECT_EQ(CreateLike(assets, "Enemies setting/Classes/Frost Brute", "Enemies setting/Classes/Brute"),
            "Enemies setting/Classes/Frost Brute is like Enemies setting/Classes/Brute\n"
            "texts/en/enemies.json: ENEMY_FROST_BRUTE is \"Frost Brute\"\n");
    }
    eng::EngineOptions options;
    options.files.assetFolder = folder.Path();
    const eng::Engine engine(options);
    const SettingsManager& root = SettingsManager::LoadSetting();
    // Unlike the files created from nothing but a class, a copy has no gaps left to fill.
    EXPECT_EQ(FindMistakesIn(root, "Enemies setting/Classes/Frost Brute"), std::vector<std::string>());
    SettingsManager::Unload();
}

TEST(FieldNotes, TellOfAllThatThePageForDesignersNames)
{
    std::stringstream page;
    page << std::ifstream("docs/adding.md").rdbuf();
    const std::string text = page.str();
    const FieldNotes notes = FieldNotes::Read("src");
    // Takes only names of letters and underscores. Something quoted with a dot, a slash or a digit
    // is passed over.
    const std::regex quoted("`([A-Za-z_]+)`");
    int count = 0;
    for (std::sregex_iterator found(text.begin(), text.end(), quoted), end; found != end; ++found, ++count)
        EXPECT_FALSE(notes.IsSilentOn((*found)[1])) << (*found)[1];
    // A page that can't be read gives an empty text, and the loop would then pass without checking
    // anything.
    EXPECT_GT(count, 50);
}

// Adds Iron to a collection written by hand and compares the whole file, so odd spacing and empty
// lines must survive. Iron goes between Coal and Tin by the alphabet, or last with a comma after
// Coal. In the third case a text holds a brace and an escaped quote, which must not be taken for
// the end of Coal.
TEST(SettingsAuthor, LeavesOtherLinesAsTheyAre)
{
    struct Case {
        const char *Why, *Children, *With;
    };
    const Case cases[] = {
        {"between two", "{\n  \"Coal\":{ },\n\n  \"Tin\": {}\n}",
            "{\n  \"Coal\":{ },\n\n  \"Iron\": {},\n  \"Tin\": {}\n}"},
        {"the last one", "{\n  \"Coal\":{ } }", "{\n  \"Coal\":{ },\n  \"Iron\": {} }"},
        {"braces in a text", "{\n  \"Coal\": { \"Groups\": [\"}\\\"\"] } }",
            "{\n  \"Coal\": { \"Groups\": [\"}\\\"\"] },\n  \"Iron\": { \"ID\": \"\" } }"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        const TemporaryFolder folder;
        eng::DataFolder assets(folder.Path());
        assets.makeFolder("settings/Items");
        const std::string head = R"({"$type": "GemSettingCollection", "Children": )";
        // Only the collection has a file; Coal and Tin are mere entries in it.
        assets.write("settings/Items.json", head + c.Children + "}\n");
        CreateSettings(assets, "Items/Iron", "GemSetting");
        // Whatever ID was written is blanked, so that only the layout is compared.
        const std::string written = std::regex_replace(
            assets.readText("settings/Items.json"), std::regex(R"("ID": "[^"]*")"), R"("ID": "")");
        EXPECT_EQ(written, head + c.With + "}\n");
    }
}

TEST(StageReport, TellsWhatPlayersMeet)
{
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    const CastleSetting& castle
        = *SettingsManager::Get<CastleSettingCollection>()->MainCastleId.GetSettings();
    // The number is looked up by path, so the test doesn't depend on where the stage stands in the
    // castle.
    const int lake = castle.GetStageNumber(Named<StageSettingId>("Gameplay/Castles/Stages/30 Raven Lake"));
    const std::string last = DescribeStage(castle, lake);
    for (const char* part : {"1 Winter King", "with a boss", "Health Bonus +", "cards after kills"})
        EXPECT_NE(last.find(part), std::string::npos) << part << " is missing in\n" << last;
    SettingsManager::Unload();
}

} // namespace
} // namespace Corvane
