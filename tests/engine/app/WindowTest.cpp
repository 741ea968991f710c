#include "engine/app/Window.h"

#include "engine/app/Engine.h"

#include <gtest/gtest.h>

#include <SDL.h>

using namespace eng;

namespace {

/// Pushes what the system would tell, runs a frame, and quits.
void run(Window& window, std::initializer_list<SDL_Event> events)
{
    for (SDL_Event event : events)
        SDL_PushEvent(&event);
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

} // namespace

TEST(Window, GivesTouchesToTheGameAndEndsWhenTheSystemWants)
{
    Engine engine{{}};
    Window window(engine, {"", {200, 400}});

    run(window, {finger(SDL_FINGERDOWN, 0.25f, 0.25f)});

    EXPECT_TRUE(App::current().isQuitting());
    EXPECT_TRUE(Input::current().wasPressed());
    EXPECT_EQ(Input::current().pointer(), 1);
    EXPECT_EQ(Input::current().position(), Vec2(50, 300)); // from the lower left corner
}

TEST(Window, StopsDrawingButNotTheGameWhileItIsMinimised)
{
    Engine engine{{}};
    Window window(engine, {"", {200, 400}});
    SDL_Event minimised{}, lost{};
    minimised.type = lost.type = SDL_WINDOWEVENT;
    minimised.window.event = SDL_WINDOWEVENT_MINIMIZED;
    lost.window.event = SDL_WINDOWEVENT_FOCUS_LOST;

    run(window, {finger(SDL_FINGERDOWN, 0.5f, 0.5f), minimised, lost});

    EXPECT_TRUE(App::current().isPaused());
    EXPECT_FALSE(App::current().hasFocus());
    EXPECT_FALSE(Input::current().isPressed());
    EXPECT_EQ(Renderer::current().frame(), 0u);
    EXPECT_EQ(Time::current().frame(), 1);
}
