/*
 * Feeds SDL events to a Window and reads the outcome from the current App, Input, Renderer and
 * Time. The helpers build single events, and run() puts them in SDL's queue and lets the window
 * work through them until it meets the quit event. Each test makes its Engine before the Window
 * that refers to it. The test of End needs no window and moves the time on by itself.
 */
#include "engine/app/Window.h"

#include "engine/app/End.h"
#include "engine/app/Engine.h"

#include <gtest/gtest.h>

#include <SDL.h>

using namespace eng;

namespace {

/// Pushes what the system would tell, runs a frame, and quits.
void run(Window& window, std::initializer_list<SDL_Event> events)
{
    // Taken by value, since SDL_PushEvent wants a pointer to an event that isn't const, and the
    // list's elements are.
    for (SDL_Event event : events)
        SDL_PushEvent(&event);
    // Pushed last, as the queue keeps its order: the events before it are handled, and then
    // window.run() returns.
    SDL_Event quit{};
    quit.type = SDL_QUIT;
    SDL_PushEvent(&quit);
    window.run();
}

SDL_Event finger(uint32_t type, float x, float y)
{
    SDL_Event event{};
    event.type = type;
    event.tfinger.fingerId = 77;
    event.tfinger.x = x;
    event.tfinger.y = y;
    return event;
}

SDL_Event button(Uint8 which)
{
    SDL_Event event{};
    event.type = SDL_MOUSEBUTTONDOWN;
    event.button.button = which;
    return event;
}

SDL_Event heldKey(SDL_Keycode which)
{
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    event.key.repeat = 1;
    event.key.keysym.sym = which;
    return event;
}

/// A gamepad that only the program sees.
struct VirtualGamepad {
    // The members are initialised in this order, so the device is attached before it is opened by
    // its index.
    int index = SDL_JoystickAttachVirtual(
        SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX, SDL_CONTROLLER_BUTTON_MAX, 0);
    SDL_Joystick* open = SDL_JoystickOpen(index);
    ~VirtualGamepad() { SDL_JoystickClose(open); }
};

} // namespace

TEST(Window, GivesTouchesToTheGameAndEndsWhenTheSystemWants)
{
    Engine engine{{}};
    Window window(engine, {"", {200, 400}});

    run(window, {finger(SDL_FINGERDOWN, 0.25f, 0.25f)});

    EXPECT_TRUE(App::current().isQuitting());
    EXPECT_TRUE(Input::current().wasPressed());
    // The finger's id was 77, so the pointer's number isn't the one that the system gave.
    EXPECT_EQ(Input::current().pointer(), 1);
    // Of 200 by 400, a quarter is 50 across. SDL counts y down from the top, so 400 - 100 leaves
    // 300.
    EXPECT_EQ(Input::current().position(), Vec2(50, 300)); // from the lower left corner
}

TEST(End, WaitsForWhoHoldsItButNotForEver)
{
    for (const bool letsGo : {true, false}) {
        Engine engine{{}};
        Subscription hold = holdEnd();
        EXPECT_FALSE(hasEnded());
        App::current().quit();
        EXPECT_TRUE(App::current().isPaused()) << "no battle goes on unseen";
        // After 2.5 seconds the hold still counts. Letting go then ends it with no further frame,
        // while one more second, 3.5 in all, ends it although `hold` is still there.
        engine.advance(2.5);
        EXPECT_FALSE(hasEnded());
        letsGo ? hold.end() : engine.advance(1);
        EXPECT_TRUE(hasEnded());
    }
}

TEST(Window, StopsDrawingButNotTheGameWhileItIsMinimised)
{
    Engine engine{{}};
    Window window(engine, {"", {200, 400}});
    SDL_Event minimised{}, lost{};
    minimised.type = lost.type = SDL_WINDOWEVENT;
    minimised.window.event = SDL_WINDOWEVENT_MINIMIZED;
    lost.window.event = SDL_WINDOWEVENT_FOCUS_LOST;

    // The finger comes first and isn't lifted, so that the loss of the focus has a touch to let go
    // of.
    run(window, {finger(SDL_FINGERDOWN, 0.5f, 0.5f), minimised, lost});

    EXPECT_TRUE(App::current().isPaused());
    EXPECT_FALSE(App::current().hasFocus());
    EXPECT_FALSE(Input::current().isPressed());
    // One frame has passed for Time, but none for the Renderer.
    EXPECT_EQ(Renderer::current().frame(), 0u);
    EXPECT_EQ(Time::current().frame(), 1);
    EXPECT_TRUE(SDL_IsScreenSaverEnabled()) << "the machine may sleep";
}

TEST(Window, TakesOnlyTheLeftButtonForATap)
{
    const struct {
        const char* why;
        Uint8 which;
        bool taps, goesBack;
    } cases[] = {
        {"the left one", SDL_BUTTON_LEFT, true, false},
        {"the thumb's \"back\" leaves the page", SDL_BUTTON_X1, false, true},
        {"\"forward\" leads nowhere", SDL_BUTTON_X2, false, false},
        {"some mice have more", 8, false, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.why);
        Engine engine{{}};
        Window window(engine, {"", {200, 400}});
        run(window, {button(c.which)});
        EXPECT_EQ(Input::current().wasPressed(), c.taps);
        EXPECT_EQ(Input::current().wasKeyPressed(Key::Escape), c.goesBack);
    }
}

TEST(Window, LeavesOnlyOnePageWhileAKeyIsHeld)
{
    Engine engine{{}};
    Window window(engine, {"", {200, 400}});
    // These are repeats without a first press. If they counted for Escape, one long press would
    // leave page after page.
    run(window, {heldKey(SDLK_ESCAPE), heldKey(SDLK_AC_BACK), heldKey(SDLK_BACKSPACE)});
    EXPECT_FALSE(Input::current().wasKeyPressed(Key::Escape));
    EXPECT_TRUE(Input::current().wasKeyPressed(Key::Backspace)) << "it goes on erasing";
}

TEST(Window, TurnsToTheOtherGamepadWhenTheFirstIsGone)
{
    // Virtual joysticks can be attached only once SDL's joysticks have been started, which the
    // game controllers bring with them.
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    Engine engine{{}};
    Window window(engine, {"", {200, 400}});
    const VirtualGamepad first, second;
    // Without events of its own, this run gives the window the chance to notice both gamepads.
    run(window, {});
    ASSERT_TRUE(Input::current().gamepad().isThere);

    SDL_JoystickDetachVirtual(first.index);
    run(window, {});

    EXPECT_TRUE(Input::current().gamepad().isThere);
}
