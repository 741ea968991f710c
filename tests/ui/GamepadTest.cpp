/*
 * Plays with a made-up gamepad and looks at what the mouse and the keys do. A test changes the pad
 * and then holds it for a while, which hands it to the input and lets the game run. The window is
 * 540 x 960, and the expected distances follow from that.
 */
#include "TestGame.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"

using namespace Corvane;

namespace {

struct GamepadTest : testing::Test {
    TestGame game;
    eng::Input& input = eng::Input::current();
    eng::Gamepad pad;

    GamepadTest()
    {
        eng::Camera::setWindowSize({540, 960});
        game.Start();
        pad.isThere = true;
        Hold(0.1);
    }
    void Hold(double seconds)
    {
        input.setGamepad(pad);
        game.Advance(seconds);
    }
};

} // namespace

TEST_F(GamepadTest, TheSticksMoveTheMouse)
{
    struct Case {
        const char* Why;
        float Stick, Trigger;
        float Pixels; // to the right in 0.1 s
    };
    // Full speed is 1.2 x 540 = 648 pixels a second, so 64.8 in 0.1 s. The first 0.12 of the way
    // count for nothing and the rest is squared: (0.56 - 0.12) / 0.88 = 0.5, and 0.5 x 0.5 x 64.8
    // = 16.2.
    const Case cases[] = {
        {"1.2 times the narrower side in a second", 1, 0, 64.8f},
        {"half way out is a quarter of the speed", 0.56f, 0, 16.2f},
        {"the trigger makes it exact", 1, 1, 16.2f},
        {"a stick that hangs a little", 0.12f, 0, 0},
    };
    pad.south = true;
    Hold(0.1); // the cursor comes
    pad.south = false;
    Hold(0.1);
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        const float before = input.position().x;
        pad.leftStick = {c.Stick, 0};
        pad.leftTrigger = c.Trigger;
        Hold(0.1);
        pad.leftStick = {};
        pad.leftTrigger = 0;
        Hold(0.1);
        EXPECT_NEAR(input.position().x - before, c.Pixels, 0.5f);
    }
    pad.leftStick = {1, -1};
    // Far longer than the way to either edge takes.
    Hold(5);
    EXPECT_EQ(input.position(), eng::Vec2(539, 0)) << "it stays in the window";
}

TEST_F(GamepadTest, ItsButtonsPressAndGoBack)
{
    pad.south = true;
    Hold(0.1);
    EXPECT_TRUE(input.isPressed());
    // South stays down here, so the press has to end although its button is still held.
    pad.east = true;
    Hold(0.02);
    game.Advance(0.02);
    EXPECT_TRUE(input.wasKeyPressed(eng::Key::Escape));
    EXPECT_FALSE(input.isPressed()) << "the press is forgotten";
    Hold(0.1);
    EXPECT_FALSE(input.isPressed()) << "before all buttons are up";
    pad = {.isThere = true};
    Hold(0.1);
    pad.south = true;
    Hold(0.1);
    EXPECT_TRUE(input.isPressed());
}
