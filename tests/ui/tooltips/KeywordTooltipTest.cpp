/*
 * Checks how tags in square brackets become coloured links. The test fills the keyword settings
 * first and then compares processed texts, including tags that are unknown, unclosed or nested.
 */
#include "ui/tooltips/KeywordTooltipsSetting.h"

#include "TestGame.h"
#include "core/ui/TextHandler.h"

namespace Corvane {
namespace {

TEST(KeywordTooltips, LinkTheWordsThatTheyKnow)
{
    TestGame game;
    auto& settings = game.Settings<KeywordTooltipsSetting>();
    settings.DefaultDarkColor = eng::Colour{0, 0, 0, 1};
    settings.Keywords.resize(3);
    settings.Keywords[0].Tag = "Burn";
    settings.Keywords[1].Tag = "Ice_2";
    settings.Keywords[1].OverrideColor = true;
    settings.Keywords[1].Color = eng::Colour{0, 0, 1, 1};
    settings.Keywords[2].Tag = "Burn";
    settings.Keywords[2].DisplayName = LocalizedTermId("OK"); // the later one counts

    // This keyword overrides no colour, so on light text it gets the default one.
    const std::string burn = "<link=\"Burn\"><color=#FFEB04FF>All right</color></link>";
    const std::pair<const char*, std::string> cases[] = {
        {"", ""},
        {"Deals [Burn] damage", "Deals " + burn + " damage"},
        {"[Burn][Burn]", burn + burn},
        {"[Unknown] stays, [Burn too", "[Unknown] stays, [Burn too"},
        {"[a [Burn]]", "[a " + burn + "]"},
        {"[Ice_2]", "<link=\"Ice_2\"><color=#0000FFFF>Ice_2</color></link>"},
    };
    auto& words = game.Service<IKeywordTextProcessor>();
    for (const auto& [text, linked] : cases)
        EXPECT_EQ(words.ProcessKeywords(text, eng::Colour{1, 1, 1, 1}), linked);
    // The text's colour decides: on this dark one DefaultDarkColor is used.
    EXPECT_EQ(words.ProcessKeywords("[Burn]", eng::rgb(0x2A1A3E)),
        "<link=\"Burn\"><color=#000000FF>All right</color></link>")
        << "in a dark text";
}

} // namespace
} // namespace Corvane
