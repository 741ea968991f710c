/*
 * Taps, holds and drags on real buttons in a canvas and counts the clicks and sounds that come of
 * it. Time passes only in frames that the tests ask for, so each pause between two taps is exact.
 * Many tests lay one button below another, to see whether a second tap reaches what the first has
 * uncovered. Waits between the cases keep one case's taps from counting as part of the next.
 */
#include "ui/widgets/GuiButton.h"

#include "CountedSounds.h"
#include "engine/data/DescribedJson.h"
#include "engine/ui/UiTest.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/SpendingButton.h"

using namespace Corvane;

namespace {

struct GuiButtonTest : UiTest {
    CountedSounds Sounds;
    GuiButton& Button = Make({100, 100, 200, 100});
    int Clicks = 0;

    GuiButton& Make(const eng::Rect& place)
    {
        // The new image is the last child and so lies above the earlier ones. The button goes onto
        // that same object.
        element<eng::Image>(canvas.object(), place);
        GuiButton& button = canvas.object().children().back()->add<GuiButton>();
        // The delay that all buttons share is off, so that a test meets only the rule it is about.
        Set(button, R"({"m_ClickSoundAction": "MyIRAFVEd2aImaq7zN3u_w", "m_UseGlobalDelay": false})");
        button.AddListener({this, &GuiButtonTest::OnClick});
        return button;
    }
    /// What its template would say.
    static void Set(GuiButton& button, const std::string& fields)
    {
        // Fields that aren't named should stay as they are: the sound set in Make still plays
        // after the kind has been changed.
        eng::fromJson(eng::Json::parse(fields), button);
    }
    static void SetKind(GuiButton& button, const std::string& kind)
    {
        Set(button, R"({"m_Iteraction": ")" + kind + "\"}");
    }
    void OnClick() { ++Clicks; }
    void Leave() { Button.object().setActive(false); }
    void SpendAll() { Button.setInteractable(false); }

    /// Presses the first button for so long. Finger and window: half of the canvas.
    void Hold(double seconds, eng::Vec2 release = {100, 75})
    {
        // The button's middle is (200, 150) on the canvas, so (100, 75) for the finger.
        feed(eng::PointerEvent::Phase::Down, {100, 75});
        for (double time = 0; time < seconds; time += 0.02)
            frame();
        feed(eng::PointerEvent::Phase::Up, release);
    }
    void Wait(double seconds)
    {
        for (double time = 0; time < seconds; time += 0.02)
            frame();
    }
};

} // namespace

TEST_F(GuiButtonTest, ClicksAsItsKindSays)
{
    struct Case {
        const char* Why;
        const char* Kind;
        double Seconds;
        int Clicks;
        uint32_t Sounds;
    };
    // The repeating kind clicks at 0, 0.3, 0.4, 0.5 and 0.6 s, which makes 5 clicks in 0.66 s, but
    // its sound comes only once.
    const Case cases[] = {
        {"when the finger leaves", "OnRelease", 0.04, 1, 1},
        {"when it comes: what follows at once is the same click", "OnPress", 0.04, 1, 1},
        {"again after 0.3 s, then each 0.1 s", "OnPressAutorepeat", 0.66, 5, 1},
        {"a short press is a click", "HoldToToggleAutoplay", 0.2, 1, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        SetKind(Button, c.Kind);
        Clicks = 0;
        Sounds.Played = 0;
        Hold(c.Seconds);
        EXPECT_EQ(Clicks, c.Clicks);
        EXPECT_EQ(Sounds.Played, c.Sounds);
        Wait(0.5);
    }
}

TEST_F(GuiButtonTest, AFingerThatMovesAwayMeansNo)
{
    // Just within the way a finger may go before it counts as a drag.
    const float near = eng::Canvases::current().pointers().dragThreshold() * 0.9f;
    Hold(0.04, eng::Vec2(100 + near, 75));
    EXPECT_EQ(Clicks, 1) << "no finger stands still";
    Wait(0.5);
    // 130 is 260 on the canvas, and the button reaches from 100 to 300.
    Hold(0.04, eng::Vec2(130, 75));
    EXPECT_EQ(Clicks, 1) << "still on the button, but it was a drag";
    Wait(0.5);
    Hold(0.04, eng::Vec2(400, 600));
    EXPECT_EQ(Clicks, 1);
}

TEST_F(GuiButtonTest, ALongPressLetsItClickByItselfUntilTheNextTap)
{
    SetKind(Button, "HoldToToggleAutoplay");
    Hold(0.6);
    EXPECT_TRUE(Button.AutoplayActive());
    Wait(1);
    EXPECT_GE(Clicks, 8);
    Clicks = 0;
    Hold(0.04);
    EXPECT_FALSE(Button.AutoplayActive());
    Wait(0.5);
    // One click of its own may still fall between the reset and the end of the tap.
    EXPECT_LE(Clicks, 1) << "the tap only ends it";
}

TEST_F(GuiButtonTest, TwoFingersCannotBuyTwice)
{
    GuiButton& other = Make({500, 100, 200, 100});
    for (GuiButton* button : {&Button, &other})
        Set(*button, R"({"m_UseGlobalDelay": true})");
    Wait(0.5);
    // The second tap goes to the other button and comes at once, so it is lost. 0.2 s later the
    // same tap counts.
    tap({100, 75});
    tap({300, 75});
    EXPECT_EQ(Clicks, 1);
    Wait(0.2);
    tap({300, 75});
    EXPECT_EQ(Clicks, 2);
    Wait(0.5);
    using Phase = eng::PointerEvent::Phase;
    for (const int64_t thumb : {1, 2})
        feed(Phase::Down, {300, 75}, thumb);
    feed(Phase::Up, {300, 75}, 1);
    // Longer than the shared delay, so it isn't the delay that stops the second thumb.
    Wait(0.3);
    feed(Phase::Up, {300, 75}, 2);
    EXPECT_EQ(Clicks, 3) << "both lay on the same button";
}

TEST_F(GuiButtonTest, ShrinksWhileItIsPressed)
{
    Button.object().setLocalScale({1, 2, 1});
    // The object's own scale is taken when the press begins: 0.93 x (1, 2, 1). A fixed start value
    // would lose the 2.
    Set(Button, R"({"m_InitScaleSetup": "FromTransformOnScale"})");
    feed(eng::PointerEvent::Phase::Down, {100, 75});
    EXPECT_EQ(Button.object().localScale(), eng::Vec3(0.93f, 1.86f, 0.93f));
    feed(eng::PointerEvent::Phase::Up, {100, 75});
    EXPECT_EQ(Button.object().localScale().x, 0.93f / 0.93f);
}

TEST_F(GuiButtonTest, SpendsNothingOnTheSecondTapForAPageThatHasGone)
{
    struct Case {
        const char* Why;
        const char* Before; // what was tapped on the page
        bool Spends;
        double Pause;
        eng::Vec2 Tap;
        int Clicks;
        const char* Name = "Back"; // as on the page
        const char* Kind = "OnRelease";
        bool WasGrey = false; // what was tapped
    };
    // After 0.3 s a tap on the same place goes through only if the button below has the same name
    // and costs nothing. After 0.5 s another name will do as well, but not if the tapped button
    // was grey.
    const Case cases[] = {
        {"an impatient finger", "GuiButton", true, 0.3, {104, 77}, 0},
        {"it means what it sees by now", "GuiButton", true, 1, {104, 77}, 1},
        {"somewhere else", "GuiButton", true, 0.3, {180, 77}, 1},
        {"what costs nothing: the way back over several pages", "GuiButton", false, 0.3, {104, 77}, 1},
        {"one tap too many: a portrait lay below", "GuiButton", false, 0.3, {104, 77}, 0, "Portrait"},
        {"a quick player", "GuiButton", false, 0.5, {104, 77}, 1, "Portrait"},
        {"once more to go on", "CurtainButton", false, 0.3, {104, 77}, 0},
        {"long after it has gone on", "CurtainButton", false, 1, {104, 77}, 1},
        {"the dice below cost, too", "CurtainButton", false, 0.3, {104, 77}, 0, "Throw",
            "HoldToToggleAutoplay"},
        {"it was grey, and has led to the shop", "GuiButton", true, 0.5, {104, 77}, 0, "Buy", "OnRelease",
            true},
    };
    Button.object().setActive(false); // it lies there, too
    eng::Object& page = element<eng::Image>(canvas.object(), {0, 0, 1080, 1920}).object();
    page.add<SimpleScreen>();
    for (const Case& c : cases) {
        element<eng::Image>(page, {100, 100, 300, 100});
        // The class is added by its name. The button is then found as a GuiButton, whichever of
        // the two it is.
        page.children().back()->add(c.Before);
        page.children().back()->setName("Back");
        page.children().back()->get<GuiButton>()->setInteractable(!c.WasGrey);
        GuiButton& button = Make({100, 100, 300, 100});
        // First means lowest: the page covers this button until it goes.
        button.object().setFirst();
        button.object().setName(c.Name);
        SetKind(button, c.Kind);
        if (c.Spends)
            button.object().add<SpendingButton>();
        Clicks = 0;
        page.setActive(true);
        Wait(1);
        tap({100, 75});
        Wait(0.02);
        page.setActive(false);
        Wait(c.Pause);
        // (104, 77) is nearly the same place. (180, 77) is 360 on the canvas: still on the button,
        // which ends at 400, but far from the first tap.
        tap(c.Tap);
        EXPECT_EQ(Clicks, c.Clicks) << c.Why;
        // Both go, so that the next case finds neither an old button below nor an old one on the
        // page.
        eng::destroy(&button.object());
        eng::destroy(page.children().back());
    }
}

TEST_F(GuiButtonTest, ASecondTapIsNotForTheButtonThatComesInItsPlace)
{
    struct Case {
        const char* Why;
        const char* Next;
        double Pause;
        int Clicks;
    };
    const Case cases[] = {
        {"who takes a gift doesn't buy", "Buy", 0.3, 0},
        {"it means what it sees by now", "Buy", 0.5, 1},
        {"the gift of the next row", "Claim", 0.3, 1},
    };
    GuiButton& next = Make({100, 100, 200, 100});
    next.object().setFirst();
    Button.object().setName("Claim");
    // Takes the place of the counting listener, so Clicks counts only what reaches the button
    // below.
    Button.SetListener({this, &GuiButtonTest::Leave});
    for (const Case& c : cases) {
        next.object().setName(c.Next);
        // The last case's tap has switched it off.
        Button.object().setActive(true);
        Wait(1);
        Clicks = 0;
        tap({100, 75});
        Wait(c.Pause);
        tap({104, 77});
        EXPECT_EQ(Clicks, c.Clicks) << c.Why;
    }
}

TEST_F(GuiButtonTest, ASecondTapDoesNotAskForWhatTheFirstHasSpent)
{
    // The first tap spends and makes the button grey. From then on only Refused can count.
    Button.SetListener({this, &GuiButtonTest::SpendAll});
    Button.Refused.add({this, &GuiButtonTest::OnClick}); // leads to where more is sold
    Wait(1);
    // The last of these comes 0.75 s after the one that has spent, and still it must not ask.
    for (int taps = 0; taps < 4; ++taps) { // as long as it rises
        tap({100, 75});
        Wait(0.25);
    }
    EXPECT_EQ(Clicks, 0);
    // With the 0.25 s from the loop the finger has rested for 0.75 s.
    Wait(0.5);
    tap({100, 75});
    EXPECT_EQ(Clicks, 1) << "now the player asks";
}
