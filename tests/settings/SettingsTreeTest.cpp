/*
 * Writes small trees of settings files into a temporary folder, loads them with a real engine and
 * compares what stands afterwards and what was reported. Tests change the fixture's map of files,
 * then call Load, or Write followed by LoadAndCheckSettings, which reads the tree itself. Loading
 * forgives many mistakes and reports them, while the check returns them as a list with file and
 * line. The loaded tree is static and shared, so it is unloaded before every writing and after
 * every test. The last test checks the settings found with the engine's default options instead.
 */
#include "Reports.h"
#include "TestGame.h"

#include "designer/SettingsCheck.h"
#include "engine/app/Engine.h"
#include "inventory/InventorySetting.h"
#include "inventory/items/CurrencyCollections.h"
#include "settings/SettingsManager.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>

namespace Corvane {
namespace {

/// A small tree of files, which each test changes.
struct SettingsTree : testing::Test {
    // Keys are paths below the settings folder without .json, so a key that starts with ../texts
    // lands beside it. In the containers "K" lists the children by their "N", and "G" the groups
    // for which a child has a file of its own, here Items/Gems-3. The two limits refer to their
    // items in both possible ways, by path and by id.
    std::map<std::string, std::string> files = {
        {"SettingsManager", R"({"$type": "SettingsManager", "ID": "aaaaaaaaaaaaaaaaaaaaaA",
            "K": [{"N": "Items"}, {"N": "Inventory"}]})"},
        {"Items", R"({"$type": "CurrencySettingsCollection", "ID": "bbbbbbbbbbbbbbbbbbbbbA",
            "K": [{"N": "Coins"}, {"N": "Gems", "G": [3]}]})"},
        {"Items/Coins",
            R"({"$type": "CurrencySettings", "ID": "cccccccccccccccccccccA", "ItemName": "COINS"})"},
        {"Items/Gems",
            R"({"$type": "CurrencySettings", "ID": "dddddddddddddddddddddA", "ItemName": "GEMS"})"},
        {"Items/Gems-3",
            R"({"$type": "CurrencySettings", "ID": "dddddddddddddddddddddA", "ItemName": "RUBIES"})"},
        {"Inventory", R"({"$type": "InventorySetting", "ID": "eeeeeeeeeeeeeeeeeeeeeA",
            "m_Limits": [{"Item": "Items/Gems", "Max": 7}, {"Item": "cccccccccccccccccccccA", "Max": 8}]})"},
    };
    // Declared before the engine and so destroyed after it: the files stay there as long as the
    // engine does.
    TemporaryFolder folder;
    std::optional<eng::Engine> engine;
    Reports reports;

    // Runs before the members are destroyed, so the static tree goes while its engine still
    // stands, and the next test finds none.
    void TearDown() override { SettingsManager::Unload(); }
    // Brings the files to disk and starts a new engine on them, without loading the settings.
    // Files are overwritten but not removed: what a test erases from the map after a first Write
    // stays on disk until the folder goes.
    void Write()
    {
        // The old tree goes first, because the engine it was loaded with is replaced below.
        SettingsManager::Unload();
        for (const auto& [path, text] : files) {
            const std::string file = folder.Path() + "/settings/" + path + ".json";
            // Paths such as Items/Coins need their folder, which ofstream doesn't make.
            std::filesystem::create_directories(std::filesystem::path(file).parent_path());
            // The stream is a temporary and closes at the end of the statement, so the text is
            // complete on disk before anything reads it.
            std::ofstream(file) << text;
        }
        std::filesystem::create_directories(folder.Path() + "/models");
        // Settings that need a valid asset name models/thing; an address such as icons/none has no
        // file here.
        std::ofstream(folder.Path() + "/models/thing.json"); // stands in for all assets
        engine.reset();
        eng::EngineOptions options;
        options.files.assetFolder = folder.Path();
        engine.emplace(options);
    }
    // Needed after each change of the files, as LoadSetting alone would give back a tree that
    // already stands.
    SettingsManager& Load(uint32_t group = 0)
    {
        Write();
        return SettingsManager::LoadSetting(group);
    }
    // Needs a loaded tree: without one Get gives a null pointer.
    const CurrencySettingsCollection& Items() { return *SettingsManager::Get<CurrencySettingsCollection>(); }
};

TEST_F(SettingsTree, FindsReferencesByPathAndById)
{
    Load();
    // The first limit names a path and the second the id of Coins; both must lead to items of the
    // loaded tree, without a report.
    const auto& limits = SettingsManager::Get<InventorySetting>()->m_Limits;
    EXPECT_EQ(limits.at(0).Item->ItemLocalizedName().GetTerm(), "GEMS");
    EXPECT_EQ(limits.at(1).Item->ItemLocalizedName().GetTerm(), "COINS");
    EXPECT_EQ(reports.text(), "");
}

TEST_F(SettingsTree, TakesTheFilesOfItsGroupAndEnvironmentFirst)
{
    // No container lists this file. It is picked by its ending for the environment, whatever the
    // group, so REAL_COINS is expected in all three rounds.
    files["Items/Coins-Prod"]
        = R"({"$type": "CurrencySettings", "ID": "cccccccccccccccccccccA", "ItemName": "REAL_COINS"})";
    // Gems lists group 3 alone, so groups 0 and 2 get the plain file and 3 gets Items/Gems-3.
    for (const auto& [group, name] : {std::pair(0u, "GEMS"), {2u, "GEMS"}, {3u, "RUBIES"}}) {
        Load(group);
        EXPECT_EQ(Items()[0].ItemName.GetTerm(), "REAL_COINS");
        EXPECT_EQ(Items()[1].ItemName.GetTerm(), name) << group;
    }
    // The tree of group 3 still stands here, and the path tells which file was taken, ending
    // included.
    EXPECT_EQ(Items()[1].GetPath(), "Items/Gems-3");
}

TEST_F(SettingsTree, ListsGoOnWithoutAChildButContainersDont)
{
    struct Case {
        const char *Why, *File, *Text, *Report;
    };
    // Each case spoils the second currency in another way, by its absence or by its text, so that
    // Coins alone is left. The damaged text breaks off in its second line, hence the :2 in its
    // report.
    const Case lists[] = {
        {"missing", "Items", R"({"$type": "CurrencySettingsCollection", "ID": "bbbbbbbbbbbbbbbbbbbbbA",
            "K": [{"N": "Dust"}, {"N": "Coins"}]})",
            "Settings file Dust Type CurrencySettings is missing in "
            "collection Items !"},
        {"damaged", "Items/Gems", "{\n\"ID\": ", "settings/Items/Gems.json:2"},
        {"of another kind", "Items/Gems", R"({"$type": "InventorySetting", "ID": "dddddddddddddddddddddA"})",
            "settings/Items/Gems.json"},
        {"without an id", "Items/Gems", R"({"$type": "CurrencySettings"})", "\"ID\" is missing"},
    };
    // The limits would refer to Items/Gems, which these cases take away, so the inventory goes
    // without them.
    files["Inventory"] = R"({"$type": "InventorySetting", "ID": "eeeeeeeeeeeeeeeeeeeeeA"})";
    const auto whole = files;
    for (const Case& c : lists) {
        SCOPED_TRACE(c.Why);
        // Starts from the sound files again, so that one case's damage doesn't reach the next;
        // Write then overwrites the spoiled file too.
        files = whole;
        files[c.File] = c.Text;
        Load();
        // Stops here on failure, because Items()[0] is read next.
        ASSERT_EQ(Items().GetChildCount(), 1u);
        EXPECT_EQ(Items()[0].GetName(), "Coins");
        EXPECT_TRUE(reports.tell(c.Report)) << reports.text();
    }
    // The inventory is a direct child of SettingsManager, which can't go on without it: loading
    // throws instead of reporting and skipping. Afterwards the tree doesn't count as ready.
    files["Inventory"] = R"({"$type": "InventorySetting", "ID": 3})";
    EXPECT_THROW(Load(), eng::Error);
    EXPECT_FALSE(SettingsManager::IsReady());
    EXPECT_THROW(SettingsManager::Locator(), eng::Error) << "half a tree is left";
    // The same for a child whose file doesn't exist at all.
    files["SettingsManager"]
        = R"({"$type": "SettingsManager", "ID": "aaaaaaaaaaaaaaaaaaaaaA", "K": [{"N": "No"}]})";
    EXPECT_THROW(Load(), eng::Error);
}

TEST_F(SettingsTree, ChildrenStandOverDefaultsAndModels)
{
    // Children may be written out in the file of their collection. Values come from the child
    // itself, then from the one it is "Like", then from "Defaults": Coins takes the icon of the
    // defaults, and Rubies the icon of Gems with a name of its own. The empty Gems has its own
    // file, which lacks a name and so gets THING. Dust is like itself and Sand like nothing, and
    // both are dropped.
    files["Items"] = R"({"$type": "CurrencySettingsCollection", "ID": "bbbbbbbbbbbbbbbbbbbbbA",
        "Defaults": {"ItemName": "THING", "MainIcon": "icons/thing"},
        "Children": {"Coins": {"ID": "cccccccccccccccccccccA", "ItemName": "COINS"},
            "Gems": {},
            "Rubies": {"ID": "ddddddddddddddddddddAA", "Like": "Items/Gems", "ItemName": "RUBIES"},
            "Dust": {"ID": "ggggggggggggggggggggAA", "Like": "Items/Dust"},
            "Sand": {"ID": "hhhhhhhhhhhhhhhhhhhhAA", "Like": "Items/Nothing"}}})";
    files["Items/Gems"]
        = R"({"$type": "CurrencySettings", "ID": "dddddddddddddddddddddA", "MainIcon": "icons/gem"})";
    Load();
    std::string seen;
    // One line per child with path, name and icon, so that a single comparison also shows that
    // Dust and Sand are missing.
    for (size_t i = 0; i < Items().GetChildCount(); ++i)
        seen += Items()[i].GetPath() + " " + Items()[i].ItemName.GetTerm() + " " + Items()[i].MainIcon.text()
            + "\n";
    EXPECT_EQ(
        seen, "Items/Coins COINS icons/thing\nItems/Gems THING icons/gem\nItems/Rubies RUBIES icons/gem\n");
    // The id is not among the things that "Like" hands on.
    EXPECT_NE(Items()[2].GetId(), Items()[1].GetId());
    EXPECT_TRUE(reports.tell("settings/Items.json:6: \"Like\" leads back to itself")) << reports.text();
    EXPECT_TRUE(reports.tell("settings/Items.json:7: \"Like\" leads nowhere")) << reports.text();
}

TEST_F(SettingsTree, AnswersOnlyOnceItStandsAndLoadsOnce)
{
    const SettingsManager& root = Load();
    // While a tree stands, LoadSetting gives back the same object and doesn't turn to the group
    // asked for, here 5 instead of 0.
    EXPECT_EQ(&SettingsManager::LoadSetting(5), &root);
    EXPECT_EQ(Items()[1].ItemName.GetTerm(), "GEMS");
    SettingsManager::Unload();
    // Asking too early gives null and a report, not an exception.
    EXPECT_EQ(SettingsManager::Get<InventorySetting>(), nullptr);
    EXPECT_TRUE(reports.tell("BUG: Somebody wants settings data before settings load!!!"));
}

TEST_F(SettingsTree, TheNextOneIsReadAnew)
{
    Load();
    // Lives on across the second Load, which must still read the file again and find PEARLS, not
    // the GEMS of the first tree.
    ItemSettingsID gems;
    gems.setText("Items/Gems"); // as a template asks for it, beside the tree
    files["Items/Gems"]
        = R"({"$type": "CurrencySettings", "ID": "dddddddddddddddddddddA", "ItemName": "PEARLS"})";
    Load();
    EXPECT_EQ(Items()[1].ItemName.GetTerm(), "PEARLS");
}

TEST_F(SettingsTree, ChecksTellWhatLoadingForgives)
{
    files["Items/Coins"]
        = R"({"$type": "CurrencySettings", "ID": "cccccccccccccccccccccA", "MainIcon": "icons/none",
        "ItemNam": "COINS", "m_Description": "COINS_INFO", "ItemRarity": "eeeeeeeeeeeeeeeeeeeeeA"})";
    files["Items/Gems"] = R"({"$type": "CurrencySettings", "ID": "dddddddddddddddddddddA",
        "ItemRarity": "ffffffffffffffffffffAA"})";
    // Has all the mistakes of Coins, but belongs to no collection, so it is told as no child and
    // its content is not looked into.
    files["Items/Dust"] = files["Items/Coins"];
    // Names a language without giving it any texts, so COINS_INFO can't be found.
    files["../texts/languages"] = R"([{"code": "en", "name": "English"}])";
    // The order counts, as whole vectors are compared: the children in the order of their
    // collection, and the file without a parent last.
    const std::vector<std::string> expected = {
        "settings/Items/Coins.json:2: ItemNam is unknown there",
        "settings/Items/Coins.json:1: MainIcon names no asset: icons/none",
        "settings/Items/Coins.json:2: ItemRarity leads to Inventory, which is no RaritySetting",
        "settings/Items/Coins.json:2: m_Description has no text: COINS_INFO",
        "settings/Items/Coins.json:1: has no ItemName",
        "settings/Items/Gems.json:2: ItemRarity leads nowhere: ffffffffffffffffffffAA",
        "settings/Items/Gems.json:1: has no ItemName",
        "settings/Items/Dust.json: is no child of settings/Items.json",
    };
    // The tree stands already when the check starts. Most tests below just call Write and leave
    // the loading to the check.
    Load();
    EXPECT_EQ(LoadAndCheckSettings(), expected);
}

TEST_F(SettingsTree, ABrokenFileIsToldOnceAndWithoutWhatFollows)
{
    // Gems is the whole text of Items/Gems.json, and Mistake the one line that may be told about
    // it.
    struct Case {
        const char *Why, *Gems, *Mistake;
    };
    const Case cases[] = {
        {"a comma is missing", "{\n\"ID\": \"dddddddddddddddddddddA\"\n\"ItemName\": \"GEMS\"}",
            "settings/Items/Gems.json:2: no ',' or '}' behind that"},
        {"a number for a text", "{\"ID\": \"dddddddddddddddddddddA\",\n\"ItemName\": 7}",
            "settings/Items/Gems.json:2: ItemName: a whole number where a text belongs"},
        {"no id", "{\"ItemName\": \"GEMS\"}", "settings/Items/Gems.json:1: \"ID\" is missing"},
        {"half an id", "{\n\"ID\": \"dd\"}", "settings/Items/Gems.json:2: ID: \"dd\" is no id"},
        {"nothing where a name belongs",
            "{\"ID\": \"dddddddddddddddddddddA\", \"ItemName\": \"GEMS\",\n\"ItemRarity\": \"\"}",
            "settings/Items/Gems.json:2: ItemRarity is empty: leave it out"},
        {"like a thing of another class",
            "{\"$type\": \"CurrencySettings\", \"ID\": \"dddddddddddddddddddddA\", \"ItemName\": "
            "\"GEMS\",\n\"Like\": \"Inventory\"}",
            "settings/Items/Gems.json:2: is no InventorySetting, as Inventory is"},
    };
    files["../texts/languages"] = R"([{"code": "en", "name": "English"}])";
    files["../texts/en/items"] = R"({"COINS": "Coins", "GEMS": "Gems"})";
    // Dust is like Gems, and the inventory limits Gems, so both suffer when Gems breaks. Neither
    // may add a line of its own.
    files["Items/Dust"]
        = R"({"$type": "CurrencySettings", "ID": "ggggggggggggggggggggAA", "Like": "Items/Gems",
        "ItemName": "COINS"})";
    // All three have files of their own. Dust must be listed, or it would be told as no child.
    files["Items"] = R"({"$type": "CurrencySettingsCollection", "ID": "bbbbbbbbbbbbbbbbbbbbbA",
        "Children": {"Coins": {}, "Gems": {}, "Dust": {}}})";
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        files["Items/Gems"] = c.Gems;
        Write();
        EXPECT_EQ(LoadAndCheckSettings(), std::vector<std::string>{c.Mistake});
    }
}

TEST_F(SettingsTree, WhatIsLikeAnotherIsReportedByItsOwnName)
{
    // Replaces the fixture's files; these are not on disk yet, as nothing has been written in this
    // test. The one file holds the whole tree, so every place in the reports is a line of it.
    files = {{"../texts/languages", R"([{"code": "en", "name": "English"}])"}};
    // Iron is like Gold but writes its own m_InventorySource, which is enough even though it is
    // empty. Lead and Clay write none. Clay is like Lead, yet the report names Iron, from which
    // the value really comes. Its line is 7, where its "Like" stands, and not 6, where the entry
    // begins.
    files["SettingsManager"] = R"({"$type": "SettingsManager", "ID": "aaaaaaaaaaaaaaaaaaaaaA", "Children": {
        "Leagues": {"$type": "LeaguesSettingCollection", "ID": "bbbbbbbbbbbbbbbbbbbbbA", "Children": {
            "Gold": {"ID": "cccccccccccccccccccccA", "m_InventorySource": {"m_GroupName": "gold"}, "m_Leagues": [{"Tiers": [{}]}]},
            "Iron": {"ID": "dddddddddddddddddddddA", "Like": "Leagues/Gold", "m_InventorySource": {}},
            "Lead": {"ID": "eeeeeeeeeeeeeeeeeeeeeA", "Like": "Leagues/Iron"},
            "Clay": {"ID": "ggggggggggggggggggggAA",
                "Like": "Leagues/Lead"}}}}})";
    Write();
    const std::vector<std::string> expected
        = {"settings/SettingsManager.json:5: m_InventorySource is that of Leagues/Iron: write its own",
            "settings/SettingsManager.json:7: m_InventorySource is that of Leagues/Iron: write its own"};
    EXPECT_EQ(LoadAndCheckSettings(), expected);
}

TEST_F(SettingsTree, ChecksTellWhatIsLeftOut)
{
    files = {{"../texts/languages", R"([{"code": "en", "name": "English"}])"}};
    // Puts entries with gaps side by side, most of them on lines of their own, so that the line
    // tells which is meant. Gold is not told for its second league without Tiers, since its first
    // has some. The first group of Chest is complete with guaranteed items alone. The others lack
    // in turn the possible items, the items to draw, the RollCount, and everything.
    files["SettingsManager"] = R"({"$type": "SettingsManager", "ID": "aaaaaaaaaaaaaaaaaaaaaA", "Children": {
        "Coins": {"$type": "CurrencySettings", "ID": "ddddddddddddddddddddAA", "ItemName": "COINS"},
        "Leagues": {"$type": "LeaguesSettingCollection", "ID": "bbbbbbbbbbbbbbbbbbbbbA", "Children": {
            "Empty": {"ID": "cccccccccccccccccccccA"},
            "Gold": {"ID": "dddddddddddddddddddddA", "m_Leagues": [
                { "Tiers": [{ "SeasonalRewards": [
                    { "Sid": "Coins", "Count": 0 }] }] },
                { "Tiers": [] }]}}},
        "Card": {"$type": "BonusAbilityAttributes", "ID": "eeeeeeeeeeeeeeeeeeeeeA", "ItemName": "COINS",
            "m_AttributeBonusProviders": [{}]},
        "Arena": {"$type": "ArenaSettings", "ID": "ffffffffffffffffffffAA"},
        "Skill": {"$type": "WallSkillSetting", "ID": "gggggggggggggggggggggA", "m_SkillName": "COINS",
            "Price": [{ "Sid": "Coins", "Count": 1 }]},
        "Chest": {"$type": "RollTableSetting", "ID": "hhhhhhhhhhhhhhhhhhhhhA", "m_Groups": [
            { "m_GuaranteedItems": [{ "PossibleItems": [{ "Item": "Coins" }] }] },
            { "m_GuaranteedItems": [{}] },
            { "m_GuaranteedItems": [{ "PossibleItems": [{ "Item": "Coins" }] }],
                "m_GenericItems": { "RollCount": [{ "Count": 2 }] }},
            { "m_GenericItems": { "Items": [{ "Item": "Coins" }] }},
            {}]},
        "Gate": {"$type": "ConditionWrapperSetting", "ID": "iiiiiiiiiiiiiiiiiiiiiA"}}})";
    // Gives COINS a text, so that the names used above add no mistakes about texts.
    files["../texts/en/items"] = R"({"COINS": "Coins"})";
    Write();
    const std::vector<std::string> expected = {"settings/SettingsManager.json:4: has no m_Leagues with Tiers",
        "settings/SettingsManager.json:7: m_Leagues[0].Tiers[0].SeasonalRewards[0] has 0 of Coins",
        "settings/SettingsManager.json:10: m_AttributeBonusProviders[0] has no Attrs",
        "settings/SettingsManager.json:9: helps nobody: it has no m_Unit and no m_GroupId",
        "settings/SettingsManager.json:9: has no MainIcon",
        "settings/SettingsManager.json:11: has no WinCountRewards: its days pay nothing",
        "settings/SettingsManager.json:12: has no m_Icon",
        "settings/SettingsManager.json:12: has no m_SkillDescription",
        "settings/SettingsManager.json:12: has no m_Tiers",
        "settings/SettingsManager.json:16: m_Groups[1].m_GuaranteedItems[0] has no PossibleItems",
        "settings/SettingsManager.json:17: m_Groups[2] has no Items to draw from in its m_GenericItems",
        "settings/SettingsManager.json:19: m_Groups[3] has Items in its m_GenericItems, but no RollCount",
        "settings/SettingsManager.json:20: m_Groups[4] has no Items to draw from in its m_GenericItems",
        "settings/SettingsManager.json:21: has no m_Condition: if it always holds, write a TrueCondition"};
    EXPECT_EQ(LoadAndCheckSettings(), expected);
}

/// Each of these is sound by itself.
TEST_F(SettingsTree, ChecksTellWhatDoesntSuitTheOthers)
{
    files = {{"../texts/languages", R"([{"code": "en", "name": "English"}])"}};
    // CooldownPerElement covers both elements and AttackPerElement just Fire, so Storm is missing
    // there. The first goal is right and stands for comparison: "Of" narrows ItemEarned down to
    // Coins, while "With" wants a rarity, and BattleWon takes no "Of". In the Bestiary Elite comes
    // twice and Boss once.
    files["SettingsManager"] = R"({"$type": "SettingsManager", "ID": "aaaaaaaaaaaaaaaaaaaaaA", "Children": {
        "Coins": {"$type": "CurrencySettings", "ID": "bbbbbbbbbbbbbbbbbbbbbA", "ItemName": "COINS"},
        "Elements": {"$type": "ElementSettingCollection", "ID": "ccccccccccccccccccccAA", "Children": {
            "Fire": {"ID": "dddddddddddddddddddddA"}, "Storm": {"ID": "eeeeeeeeeeeeeeeeeeeeeA"}}},
        "Common": {"$type": "GameplayCommonSetting", "ID": "ffffffffffffffffffffAA",
            "CooldownPerElement": [{ "Element": "Elements/Fire" }, { "Element": "Elements/Storm" }],
            "AttackPerElement": [{ "Element": "Elements/Fire" }]},
        "Quest": {"$type": "QuestSettings", "ID": "gggggggggggggggggggggA",
            "Rewards": [{ "Sid": "Coins", "Count": 1 }], "Goals": [
                { "$type": "CountingGoalSettings", "ID": "hhhhhhhhhhhhhhhhhhhhAA", "What": "ItemEarned", "Of": ["Coins"] },
                { "$type": "CountingGoalSettings", "ID": "iiiiiiiiiiiiiiiiiiiiAA", "What": "ItemEarned", "With": ["Coins"] },
                { "$type": "CountingGoalSettings", "ID": "jjjjjjjjjjjjjjjjjjjjAA", "What": "BattleWon", "Of": ["Coins"] }]},
        "Bestiary": {"$type": "BestiarySetting", "ID": "gggggggggggggggggggggw",
            "m_ECTR": [{ "EnemyClass": "Elite" }, { "EnemyClass": "Boss" }, { "EnemyClass": "Elite" }]},
        "Blow": {"$type": "ProjectileAttackActionSetting", "ID": "gggggggggggggggggggggg"},
        "Card": {"$type": "BonusAbilityAttackItem", "ID": "hhhhhhhhhhhhhhhhhhhhhA", "ItemName": "COINS",
            "MainIcon": "models/thing", "m_Description": "MENDS", "AttackActionId": "Blow"}}})";
    // MENDS has a place for a value, but Card with its Blow supplies none, so filling the text
    // fails at {0}.
    files["../texts/en/items"] = R"({"COINS": "Coins", "MENDS": "Mends {0}"})";
    Write();
    const std::vector<std::string> expected
        = {"settings/SettingsManager.json:5: has no AttackPerElement for Elements/Storm",
            "settings/SettingsManager.json:11: Goals[1] With leads to Coins, which is no RaritySetting",
            "settings/SettingsManager.json:12: Goals[2] Of can't narrow down BattleWon",
            "settings/SettingsManager.json:8: has several Goals: players read of the first alone",
            "settings/SettingsManager.json:13: has two ladders in m_ECTR for Elite",
            "settings/SettingsManager.json:16: can't fill its m_Description: format \"Mends {0}\": there is "
            "no value 0"};
    EXPECT_EQ(LoadAndCheckSettings(), expected);
}

/// Each of these would load, and then never come, never end or give everything away.
TEST_F(SettingsTree, ChecksTellWhatCantWork)
{
    // Settings are the members of an entry called Thing, without its braces and its ID. Mistake is
    // what is told about it, without file and line.
    struct Case {
        const char *Settings, *Mistake;
    };
    // Numbers worth following: the area block has 3 enemies but no AreaTotalCount and no
    // AreaCoords, so 0 of them come. The level condition wants 4, while the table in "Levels"
    // below has four entries and so ends at level 3. The shop gives 100 Coins for 50 of the same
    // Coins. A migration with number 17 stands behind one with 21. The wrapper asks for "Thing",
    // which is the name it gets itself.
    const Case cases[] = {
        {R"("$type": "StageSetting", "LocationName": "T", "ArenaTemplate": "models/thing", "SpawnPreset": "Sound", "EnergyCost": -5)",
            "EnergyCost is -5: it can't be below 0"},
        {R"("$type": "SpawnSetting", "Waves": [{ "Blocks": [{ "IsPositional": true }] }])",
            "brings nobody with wave 1"},
        {R"("$type": "SpawnSetting", "Waves": [{ "Blocks": [{ "IsArea": true, "AreaCountAtOnce": 2,
            "Enemies": [{ "Type": "Grunt", "ECount": 3 }] }] }])",
            "Waves[0].Blocks[0] sends only 0 of its 3 Enemies: look at AreaTotalCount, AreaCountAtOnce and "
            "AreaCoords"},
        {R"("$type": "EnemySetting", "EnemyName": "T", "Template": "models/thing",
            "AttributeData": { "Attributes": [{ "Sid": "Health", "V": -30 }], "Resources": [{ "Attr": "Health" }] })",
            "has -30 Health: it must be more than 0"},
        {R"("$type": "EnemySetting", "EnemyName": "T", "Template": "models/thing",
            "AttributeData": { "Resources": [{ "Attr": "Health" }] })",
            "has no Health among its Attributes: its Resources need it"},
        {R"("$type": "ConditionWrapperSetting", "m_Condition": { "$type": "ConditionIsConditionWrapper",
            "m_ConditionWrapperSettingId": "Thing" })",
            "asks itself, and so has no answer"},
        {R"("$type": "ConditionWrapperSetting", "m_Condition": { "$type": "ConditionTimeAnnualDate", "m_StartMonth": 13 })",
            "m_Condition has an m_StartMonth of 13"},
        {R"("$type": "ConditionWrapperSetting", "m_Condition": { "$type": "ConditionUserLevel", "C": "BiggerEqual", "L": 4 })",
            "m_Condition never holds: players rise to level 3"},
        {R"("$type": "UserLevelSettings", "m_XpToLevelCumulative": [0, 90, 13, 200])",
            "has an m_XpToLevelCumulative that doesn't rise from 90 to 13"},
        {R"("$type": "QuestSettings", "Rewards": [{ "Sid": "Coins" }], "Goals": [
            { "$type": "CountingGoalSettings", "What": "BattleWon", "Description": "WIN" }])",
            "Goals[0] can't fill its Description: format \"Win {2}\": there is no value 2"},
        {R"("$type": "ShopProductSettings", "Rewards": [{ "Sid": "Coins", "Count": 100 }],
            "m_PriceTiers": [{ "Data": { "x": 1, "z": 1 }, "PriceItems": [{ "Sid": "Coins", "Count": 50 }] }])",
            "gives 100 Coins for 50"},
        {R"("$type": "MigrationSettingCollection", "Children": {
            "First": { "$type": "Migration21_AchievementIntroductoryTiers", "ID": "gggggggggggggggggggggw" },
            "Heroes": { "$type": "Migration17_NewHeroes", "ID": "gggggggggggggggggggggg" } })",
            "has Heroes with the number 17 behind First: old players never get it. Make it a "
            "NewItemsOfUpdate "
            "with a Number above 21"},
    };
    // What the cases refer to, sound in itself so that it adds no mistakes. Sound is a valid spawn
    // for the stage, and Levels sets the highest level. The text ends with a comma, because Thing
    // follows directly.
    const std::string others
        = R"("Coins": {"$type": "CurrencySettings", "ID": "bbbbbbbbbbbbbbbbbbbbbA", "ItemName": "T"},
        "Health": {"$type": "BonusMultiplyAttributeSetting", "ID": "ccccccccccccccccccccAA"},
        "Grunt": {"$type": "EnemySetting", "ID": "dddddddddddddddddddddA", "EnemyName": "T", "Template": "models/thing"},
        "Sound": {"$type": "SpawnSetting", "ID": "eeeeeeeeeeeeeeeeeeeeeA", "Waves": [{ "Blocks": [
            { "IsPositional": true, "Enemies": [{ "Type": "Grunt", "ECount": 99 }] }] }]},
        "Levels": {"$type": "UserLevelSettings", "ID": "ffffffffffffffffffffAA", "m_XpToLevelCumulative": [0, 1, 2, 3]},)";
    // T serves wherever a name is needed. WIN asks for a value 2, which the goal of the quest case
    // can't supply.
    files = {{"../texts/languages", R"([{"code": "en", "name": "English"}])"},
        {"../texts/en/all", R"({"T": "Thing", "WIN": "Win {2}"})"}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Mistake);
        // Uses the same key in each round, so the tree of the case before is overwritten.
        files["SettingsManager"]
            = R"({"$type": "SettingsManager", "ID": "aaaaaaaaaaaaaaaaaaaaaA", "Children": {)" + others
            + "\n\"Thing\": {\"ID\": \"hhhhhhhhhhhhhhhhhhhhhA\", " + c.Settings + "}}}";
        Write();
        std::vector<std::string> mistakes = LoadAndCheckSettings();
        // One mistake and no more: this also shows that the helpers are complete. It must stop on
        // failure, as the first element is read next.
        ASSERT_EQ(mistakes.size(), 1u) << testing::PrintToString(mistakes);
        // Cuts off file and line. The first colon with a blank behind it is the one after the line
        // number, so colons within the mistake stay, as in "has -30 Health: it must be more than
        // 0".
        EXPECT_EQ(mistakes[0].substr(mistakes[0].find(": ") + 2), c.Mistake);
    }
}

TEST_F(SettingsTree, WhatMayBeMeantIsOnlyAHint)
{
    files = {{"../texts/languages", R"([{"code": "en", "name": "English"}])"},
        {"../texts/en/all", R"({"T": "Thing"})"}};
    files["SettingsManager"] = R"({"$type": "SettingsManager", "ID": "aaaaaaaaaaaaaaaaaaaaaA", "Children": {
        "Grunt": {"$type": "EnemySetting", "ID": "dddddddddddddddddddddA", "EnemyName": "T", "Template": "models/thing"},
        "Brute": {"$type": "EnemySetting", "ID": "ffffffffffffffffffffAA", "EnemyName": "T", "Template": "models/thing",
            "DiedEvent": { "EnemyToSpawn": "Grunt", "EnemyCount": 1 }}}})";
    Write();
    // The check itself must stay silent; what is merely unusual comes from FindHints alone.
    EXPECT_EQ(LoadAndCheckSettings(), std::vector<std::string>());
    EXPECT_EQ(FindHints(SettingsManager::LoadSetting()),
        std::vector<std::string>{"settings/SettingsManager.json:3: is named by nothing: it never comes"});
}

TEST_F(SettingsTree, ACopiedEntryIsToldWithAnIdOfItsOwn)
{
    files["../texts/languages"] = R"([{"code": "en", "name": "English"}])";
    files["../texts/en/items"] = R"({"COINS": "Coins", "GEMS": "Gems"})";
    files["Inventory"] = R"({"$type": "AudioSystemSettings", "ID": "eeeeeeeeeeeeeeeeeeeeeA", "Actions": [
        { "m_ID": { "I": "ffffffffffffffffffffAA", "Name": "Bell" } },
        { "m_ID": { "I": "ffffffffffffffffffffAA", "Name": "Gong" } },
        { "m_ID": { "Name": "Horn" } }]})";
    Write();
    const std::vector<std::string> mistakes = LoadAndCheckSettings();
    // Both elements are read below, so a wrong number has to end the test here.
    ASSERT_EQ(mistakes.size(), 2u);
    // Ends with the opening quote of the proposed id. That id is not known beforehand, so only the
    // beginning of the message is compared.
    const std::string copied
        = "settings/Inventory.json:3: Actions[1] has the id of another entry: write \"I\": \"";
    EXPECT_TRUE(mistakes[0].starts_with(copied)) << mistakes[0];
    EXPECT_TRUE(mistakes[1].starts_with("settings/Inventory.json:4: Actions[2] has no id of its own: write"))
        << mistakes[1];
    eng::Guid fresh;
    // Takes the 22 characters behind the quote, the length of an id as text, and reads them back
    // to show that the proposal can be used as it is.
    fresh.setText(mistakes[0].substr(copied.size(), 22));
    EXPECT_FALSE(fresh.isEmpty());
}

TEST_F(SettingsTree, ACopyThatKeepsItsIdIsToldWithBothPlaces)
{
    // Gems gets the id of Coins, in its second line. Coins is loaded first, so Gems is the one
    // reported, with the place of Coins beside it.
    files["Items/Gems"] = "{\n\"$type\": \"CurrencySettings\", \"ID\": \"cccccccccccccccccccccA\"}";
    Load();
    EXPECT_TRUE(reports.tell("settings/Items/Gems.json:2: has the same ID as settings/Items/Coins.json:1"))
        << reports.text();
}

// Doesn't use the fixture: the engine gets default options, so the settings come from its usual
// asset folder and not from a temporary one.
TEST(SettingsData, HasNoMistakes)
{
    const eng::Engine engine({});
    // Adds a failure for each mistake and goes on, so one run shows the whole list and Unload is
    // still reached.
    for (const std::string& mistake : LoadAndCheckSettings())
        ADD_FAILURE() << mistake;
    // The tree is static and would outlast the engine, which ends with this scope.
    SettingsManager::Unload();
}

} // namespace
} // namespace Corvane
