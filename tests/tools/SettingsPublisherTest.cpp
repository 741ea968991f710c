/*
 * Checks what may reach players without a new version of the game. The first test edits a small
 * snapshot and compares it with an untouched one; the second writes a header, reads its
 * declarations and asks what is new since an earlier reading. In both, the complete list of
 * complaints is compared, so an extra one fails as well.
 */
#include "designer/SettingsPublisher.h"

#include "designer/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <fstream>

namespace Corvane {
namespace {

constexpr const char* Town = "Items/Gems";

/// A game with a collection of two, a field of each kind, and something beside the collections.
SettingsSnapshot SmallGame()
{
    SettingsSnapshot game;
    // Enters settings under their id and appends the id to its parent's children, so the order of
    // the calls is the order of the children.
    const auto add = [&game](const std::string& id, const std::string& path, const std::string& parent,
                         const char* fields) {
        const bool isCollection = path == Town;
        // The third value is "Settings/Audio" for Audio, which has no parent, and
        // "Settings/Items/Gems" for the collection and both gems.
        game.ById[id] = {path, "GemSetting", "Settings/" + (parent.empty() ? path : std::string(Town)),
            isCollection, eng::Json::parse(fields), {}};
        game.Children[parent].push_back(id);
    };
    add("t", Town, "Items", R"({"ID": "t"})");
    // Ruby comes before Opal, so the children are r, o until one of the cases reverses them.
    add("r", "Items/Gems/Ruby", Town, R"({"ID": "r", "Price": 5, "Icon": "icons/ruby"})");
    add("o", "Items/Gems/Opal", Town, R"({"ID": "o", "Price": 6, "Icon": "icons/opal"})");
    add("a", "Audio", "", R"({"ID": "a", "Volume": 1})");
    game.TextsAndAssets = {"icons/ruby", "icons/opal"};
    return game;
}

TEST(SettingsPublisher, RefusesWhatPlayersCantLoad)
{
    struct Case {
        const char* Refusal; // none: it travels
        void (*Edit)(SettingsSnapshot& game);
    };
    const Case cases[] = {
        {nullptr, [](SettingsSnapshot& game) { game.ById["r"].Fields["Price"] = 7; }},
        {"Items/Gems/Jade is new",
            [](SettingsSnapshot& game) { (game.ById["j"] = game.ById["r"]).Path = "Items/Gems/Jade"; }},
        {"Items/Gems/Ruby is gone", [](SettingsSnapshot& game) { game.ById.erase("r"); }},
        {"Items/Gems/Rubin was Items/Gems/Ruby",
            [](SettingsSnapshot& game) { game.ById["r"].Path = "Items/Gems/Rubin"; }},
        {"Items/Gems/Ruby is a Potato now, no GemSetting",
            [](SettingsSnapshot& game) { game.ById["r"].Class = "Potato"; }},
        {"Items/Gems: its children stand in another order",
            [](SettingsSnapshot& game) { std::ranges::reverse(game.Children[Town]); }},
        {nullptr, [](SettingsSnapshot& game) { game.ById["a"].Fields["Volume"] = 2; }},
        {"Items/Gems/Ruby: Icon names icons/new, which is new",
            [](SettingsSnapshot& game) {
                // The new icon is missing from TextsAndAssets, which is why this edit is refused
                // while a new price travels.
                game.ById["r"].Fields["Icon"] = "icons/new";
                game.ById["r"].Names["Icon"] = "icons/new";
            }},
    };
    for (const Case& c : cases) {
        // Each case starts from a fresh game, so edits don't add up.
        SettingsSnapshot now = SmallGame();
        c.Edit(now);
        const SettingsChanges changes = SettingsChanges::Between(SmallGame(), now);
        EXPECT_EQ(changes.OnlyWithAVersion,
            c.Refusal ? std::vector<std::string>{c.Refusal} : std::vector<std::string>());
    }
}

TEST(SettingsPublisher, KnowsWhatTheCodeOfPlayersTakes)
{
    const TemporaryFolder folder;
    // Writes the header anew with the given fields and reads it. The width of Button is the length
    // of that text, so it changes between cases. No news of it is expected: Button is neither a
    // SettingObject nor held by one, as Cut is.
    const auto read = [&folder](const std::string& gem) {
        // The stream is a temporary, closed at the end of this statement, so the file is complete
        // before Read opens it.
        std::ofstream(folder.Path() + "/Gem.h")
            << "struct Cut { DESCRIBED(Cut)\n FIELD(int, Sides) = 6;\n};\n"
               "struct GemSetting : SettingObject { DESCRIBED(GemSetting, SettingObject)\n"
               " FIELD(std::vector<Cut>, Cuts); // the usual first\n"
            << gem
            << "};\nstruct SettingObject { DESCRIBED(SettingObject)\n};\n"
               "struct Button { DESCRIBED(Button)\n FIELD(int, Width) = "
            << gem.size() << ";\n};\n";
        return Declarations::Read(folder.Path());
    };
    // Has to be read before the cases write over the file.
    const Declarations released = read("FIELD(int, Price) = 5;");
    struct Case {
        const char *Gem, *News;
    };
    const Case cases[] = {
        {"FIELD(int, Price) = 5; // coins", nullptr},
        {"FIELD(int, Price) = 6;", "GemSetting has another FIELD(int, Price) = 6"},
        {"FIELD(int, Price) = 5; FIELD(int, Idle);", nullptr},
        {"FIELD(int, Price) = 5; FIELD(int, Glow);", "GemSetting has a new FIELD(int, Glow)"},
    };
    // The set of names decides about new fields: Idle isn't in it and makes no news, Glow is and
    // does. A changed default, 6 instead of 5, is news without being named there.
    for (const Case& c : cases)
        EXPECT_EQ(read(c.Gem).NewsSince(released, {"Glow"}),
            c.News ? std::vector<std::string>{c.News} : std::vector<std::string>())
            << c.Gem;
}

} // namespace
} // namespace Corvane
