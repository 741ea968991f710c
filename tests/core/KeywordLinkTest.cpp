/*
 * Checks how a tap on a text finds the link it means, and what the tap then sets off: the action
 * given for the link's tag, or else a tooltip at the word. The fixture puts one label with two
 * links on a canvas. Its helpers turn the index of a character into a point on the screen, and the
 * tests ask the handler about that point or send a click there to the label's object.
 */
#include "core/ui/KeywordLinkHandler.h"
#include "core/ui/TextHandler.h"

#include "engine/app/Engine.h"
#include "engine/data/Files.h"

#include <gtest/gtest.h>

using namespace Corvane;

namespace {

/// Two links in a line, some way apart: "fire and ice".
struct KeywordLinkTest : testing::Test {
    eng::Engine Engine{{}};
    eng::Canvas& Canvas = eng::create("canvas").add<eng::Canvas>();
    eng::Label& Label = eng::createElement("text", Canvas.object()).object().add<eng::Label>();
    TextHandler& Text = Label.object().add<TextHandler>();
    std::string Heard;

    KeywordLinkTest()
    {
        Label.setFont(std::make_shared<eng::Font>(eng::Folder("data").readBytes("fonts/Lato-Black.ttf")));
        // On one line, a step sideways stays beside the words and a step up or down leaves them.
        Label.setWraps(false);
        Label.rectangle().setSize({600, 100});
        Text.SetText(
            TextHandler::FormatLink("fire", "fire") + " and " + TextHandler::FormatLink("ice", "ice"));
    }
    // Adds the handler on first use. The test of actions never calls this, so there it is
    // SetLinkAction that has to make the label take pointers.
    KeywordLinkHandler& Links() { return Label.object().getOrAdd<KeywordLinkHandler>(); }

    /// The middle of a character, on the screen.
    eng::Vec2 At(size_t character) const
    {
        // The index counts the characters that are seen, without the markup of the links: in "fire
        // and ice" the "n" is 6 and the "i" of "ice" is 9.
        const eng::LabelCharacter place = Label.characters().at(character);
        const eng::Rect area = Label.rectangle().area();
        const eng::Vec2 middle = eng::Vec2(area.x, area.y) + (place.low + place.high) * 0.5f;
        return eng::Vec2(Label.object().toWorld(eng::Vec3(middle, 0)));
    }
    void Tap(eng::Vec2 point)
    {
        eng::PointerData pointer;
        pointer.position = point;
        eng::send(Label.object(), &eng::PointerClickHandler::pointerClicked, pointer);
    }
};

constexpr size_t FirstOfFire = 0, LastOfFire = 3, InAnd = 6, FirstOfIce = 9;

} // namespace

TEST_F(KeywordLinkTest, FindsTheLinkUnderOrNearestToTheFinger)
{
    const eng::Vec2 fire = At(LastOfFire), ice = At(FirstOfIce);
    EXPECT_EQ(Links().FindLink(fire, nullptr), 0);
    EXPECT_EQ(Links().FindLink(ice, nullptr), 1);
    EXPECT_EQ(Links().FindLink(At(InAnd), nullptr), -1);
    EXPECT_EQ(Links().FindLink(ice - eng::Vec2(6, 0), nullptr), 1) << "beside its first letter";
    EXPECT_EQ(Links().FindLink(fire + eng::Vec2(0, 60), nullptr), -1);
}

TEST_F(KeywordLinkTest, ActionsHoldUntilTheNextText)
{
    EXPECT_FALSE(Label.takesPointers());
    Text.SetLinkAction("fire", [this] {
        Heard += "fire ";
        // Even the same text set again drops the actions. This happens while the action itself is
        // running, and the second tap then finds nothing to call.
        Text.SetText(Text.GetText());
    });
    EXPECT_TRUE(Label.takesPointers());
    Tap(At(FirstOfFire));
    EXPECT_FALSE(Label.takesPointers());
    Tap(At(FirstOfFire));
    EXPECT_EQ(Heard, "fire ");
}

TEST_F(KeywordLinkTest, OtherLinksShowTheirTooltipOnTheWord)
{
    struct Tooltips final : IKeywordTooltipDisplay {
        std::string Tag;
        eng::Rectangle* Anchor = nullptr;
        void ShowTooltip(std::string_view tag, eng::Rectangle& anchor) override
        {
            Tag = tag;
            Anchor = &anchor;
        }
    } tooltips;
    KeywordLinkHandler::Display = &tooltips;
    Links();
    const eng::Vec2 ice = At(FirstOfIce + 1);
    Tap(ice);
    // Display is shared by all handlers and points to a local object, so it's taken back before
    // the ASSERT, which may leave the test early.
    KeywordLinkHandler::Display = nullptr;
    ASSERT_EQ(tooltips.Tag, "ice");
    // The anchor has to reach to both sides of the "c" that was tapped, yet begin to the right of
    // "and".
    EXPECT_LT(tooltips.Anchor->corners()[0].x, ice.x);
    EXPECT_GT(tooltips.Anchor->corners()[2].x, ice.x);
    EXPECT_GT(tooltips.Anchor->corners()[0].x, At(InAnd).x);
}
