/*
 * Drives the engine from SDL. In each turn of `run`, `frame` drains the system's events into Input
 * and App, reads the gamepad, takes over the window's size and then advances the engine by the
 * time that has passed. Near the end of that step the engine calls back into `draw`. What the
 * events change in App, such as pausing or quitting, `run` reads afterwards to choose its pace and
 * to stop. The engine has to stand before the window is made and until it is gone, as both
 * constructor and destructor use it.
 */
#include "engine/app/Window.h"

#include "engine/app/End.h"
#include "engine/app/Engine.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/tasks/Stopwatch.h"

#include <SDL.h>

#include <ctime>
#include <thread>

namespace eng {

namespace {

using Phase = PointerEvent::Phase;

constexpr std::pair<SDL_Keycode, Key> Keys[] = {{SDLK_ESCAPE, Key::Escape}, {SDLK_AC_BACK, Key::Escape},
    {SDLK_RETURN, Key::Enter}, {SDLK_KP_ENTER, Key::Enter}, {SDLK_TAB, Key::Tab}, {SDLK_SPACE, Key::Space},
    {SDLK_BACKSPACE, Key::Backspace}, {SDLK_DELETE, Key::Delete}, {SDLK_LEFT, Key::Left},
    {SDLK_RIGHT, Key::Right}, {SDLK_UP, Key::Up}, {SDLK_DOWN, Key::Down}, {SDLK_HOME, Key::Home},
    {SDLK_END, Key::End}, {SDLK_F1, Key::F1}, {SDLK_F2, Key::F2}, {SDLK_F5, Key::F5}, {SDLK_F12, Key::F12}};

// Several codes may lead to one key, as both Enter keys do. A code that isn't in the table still
// reaches Input, as `Key::Unknown`.
Key keyOf(SDL_Keycode code)
{
    const auto* known = std::find_if(
        std::begin(Keys), std::end(Keys), [code](const auto& key) { return key.first == code; });
    return known == std::end(Keys) ? Key::Unknown : known->second;
}

constexpr int UnseenFrames = 20; // a second, while minimised: enough for all that goes on slowly

/// Runs on while the device sleeps, as std::chrono::steady_clock doesn't: after a night in a pocket it is
/// morning in the game too.
double secondsSinceBoot()
{
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

} // namespace

int64_t systemUtcTicks()
{
    // 719,162 days of 864,000,000,000 ticks lie between the start of the year 1 and 1970, where
    // the system's clock begins to count.
    constexpr int64_t TicksIn1970 = 621'355'968'000'000'000;
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return TicksIn1970 + std::chrono::duration_cast<Ticks>(now).count();
}

std::vector<std::string> systemLanguages()
{
    std::vector<std::string> languages;
    SDL_Locale* const locales = SDL_GetPreferredLocales(); // ends with one that has no language
    // The list itself may be null; then the loop is skipped, and SDL_free accepts null as well.
    for (const SDL_Locale* locale = locales; locale && locale->language; ++locale)
        languages.emplace_back(locale->language);
    SDL_free(locales);
    return languages;
}

bool ask(const SystemQuestion& question)
{
    const SDL_MessageBoxButtonData buttons[]
        = {{SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT, 0, question.no.c_str()},
            {SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT, 1, question.yes.c_str()}};
    const SDL_MessageBoxData box{SDL_MESSAGEBOX_ERROR, nullptr, question.title.c_str(), question.text.c_str(),
        static_cast<int>(std::size(buttons)), buttons, nullptr};
    int answer = 0;
    // Just the button with id 1 is a yes. A box that was closed without a button, or couldn't be
    // shown, counts as no.
    return SDL_ShowMessageBox(&box, &answer) == 0 && answer == 1;
}

Window::Window(Engine& engine, const DeviceOptions& options)
    : m_engine(engine)
    , m_device(options)
    , m_isShown(!options.title.empty())
{
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // or each touch would come twice
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"); // the click that brings the game to the front counts
    float dots = 0;
    if (SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(m_device.window()), nullptr, &dots, nullptr) == 0)
        App::current().setDotsPerInch(dots);
    App::current().setMemory(SDL_GetSystemRAM());
    // A window without a title opens neither the sound device nor the gamepads.
    if (m_isShown) {
        Audio::current().openDevice();
        SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER); // without any, nothing is missing
        findGamepad(); // an earlier window was told of it
    }
    // Gives the camera a size before the first frame, for code that asks for it in between.
    fit();
    m_engine.setDrawing([this] { draw(); });
}

Window::~Window()
{
    if (m_gamepad)
        SDL_GameControllerClose(m_gamepad);
    // The function holds `this`, and the engine outlives the window: its next step would otherwise
    // draw with a window that is gone.
    m_engine.setDrawing({});
}

void Window::run()
{
    App& app = App::current();
    double last = secondsSinceBoot();
    double due = last; // the next frame
    do { // one frame in any case: at its end a start that has failed writes why
        const double now = secondsSinceBoot();
        // A gap longer than the longest hitch counts as sleep. The engine still gets the whole gap
        // as its step.
        const bool hasSlept = now > last + Stopwatch::LongestHitch;
        if (hasSlept)
            m_device.renew(); // some drivers lose what the card holds while the machine sleeps
        frame(now - last);
        // `setPaused` tells changes alone, so this pair sends one pause and one return. A window
        // that is minimised is left as it is, and hears of its return when it is restored.
        if (hasSlept && !app.isPaused()) { // as if it had been minimised: the player may still be elsewhere
            app.setPaused(true);
            app.setPaused(false);
        }
        last = now;
        const int framesPerSecond = app.isPaused() ? std::min(m_frameLimit, UnseenFrames) : m_frameLimit;
        // At 60 frames per second a frame due at 10.000 s is followed by one at 10.017. If the
        // work lasts until 10.050, that becomes the new due time, so no burst of frames tries to
        // catch up.
        due = std::max(due + 1. / framesPerSecond, secondsSinceBoot()); // late awakenings don't add up
        // Whoever holds the end still gets frames, behind a hidden window. As `quit` has paused
        // the app, they come at the slow pace and aren't drawn.
        if (app.isQuitting())
            SDL_HideWindow(m_device.window());
        std::this_thread::sleep_for(std::chrono::duration<double>(due - secondsSinceBoot()));
    } while (!hasEnded());
}

void Window::setIcon(const Texture& picture)
{
    std::vector<uint8_t> pixels = picture.pixels();
    const Int2 size = picture.size();
    // The surface borrows the pixels instead of copying them, so the vector has to live until the
    // surface is freed. A row takes 4 bytes per pixel: 256 for a picture 64 wide.
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(
        pixels.data(), size.x, size.y, 32, size.x * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(m_device.window(), icon);
    SDL_FreeSurface(icon);
}

void Window::comeToFront()
{
    if (SDL_GetWindowFlags(m_device.window()) & SDL_WINDOW_MINIMIZED) // else it would lose its full size
        SDL_RestoreWindow(m_device.window());
    SDL_RaiseWindow(m_device.window());
    SDL_FlashWindow(m_device.window(), SDL_FLASH_UNTIL_FOCUSED);
}

void Window::frame(double step)
{
    SDL_Event event;
    while (SDL_PollEvent(&event))
        handle(event);
    // After the events, so that a gamepad found in this frame is read in it and a new size counts
    // before the engine lays anything out.
    readGamepad();
    fit();
    m_engine.advance(step);
}

void Window::fit()
{
    Int2 size = m_device.size();
    if (isShown())
        SDL_GL_GetDrawableSize(m_device.window(), &size.x, &size.y);
    // A size without area is ignored and the camera keeps the last one, by which pointer positions
    // are scaled.
    if (size.x > 0 && size.y > 0)
        Camera::setWindowSize(size);
}

void Window::draw()
{
    if (App::current().isPaused())
        return;
    // Set anew for each drawn frame, as the level is shared by all windows and may change at any
    // time.
    m_renderer.setQuality(s_quality);
    m_renderer.draw(Canvases::current().inWorld(), Canvases::current().overlays());
    m_device.present();
}

void Window::handle(const SDL_Event& event)
{
    switch (event.type) {
    case SDL_QUIT:
        return App::current().quit();
    case SDL_APP_LOWMEMORY:
        // 3 is "high" on the scale of `memoryChanged`, one step short of critical.
        return App::current().memoryChanged.tell(3); // the system only says that it wants some back
    case SDL_WINDOWEVENT:
        return handleWindow(event);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        // Repeats of a held key are passed on, except for Escape: one long press would otherwise
        // go back many times.
        if (const Key key = keyOf(event.key.keysym.sym); !event.key.repeat || key != Key::Escape)
            Input::current().feedKey(key, event.type == SDL_KEYDOWN);
        return;
    case SDL_TEXTINPUT:
        return Input::current().feedText(event.text.text);
    case SDL_MOUSEMOTION:
        // The mouse is always pointer 0; fingers are numbered from 1.
        return feed({Phase::Move, 0, pixelOf(event.motion.x, event.motion.y), {}, 0});
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        return handleButton(event);
    case SDL_MOUSEWHEEL:
        return feed({Phase::Scroll, 0, pixelOf(event.wheel.mouseX, event.wheel.mouseY),
            {event.wheel.preciseX, event.wheel.preciseY}, 0});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        return handleFinger(event);
    case SDL_CONTROLLERDEVICEADDED:
        return findGamepad();
    case SDL_AUDIODEVICEADDED:
    case SDL_AUDIODEVICEREMOVED:
        // The sound may have to move to another device, or find one again. An unseen window stays
        // silent.
        if (m_isShown)
            Audio::current().openDevice();
        return;
    default:
        return;
    }
}

void Window::handleWindow(const SDL_Event& event)
{
    switch (event.window.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
        return App::current().setPaused(true);
    case SDL_WINDOWEVENT_RESTORED:
        return App::current().setPaused(false);
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        SDL_DisableScreenSaver();
        return App::current().setFocus(true);
    case SDL_WINDOWEVENT_FOCUS_LOST:
        SDL_EnableScreenSaver(); // the player is elsewhere: the machine may lock and sleep
        // Key releases go to another window from now on, so Input has to let go of what is held by
        // itself.
        Input::current().loseFocus();
        return App::current().setFocus(false);
    default:
        return;
    }
}

void Window::handleButton(const SDL_Event& event)
{
    const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
    const auto feedButton = [&](int button) {
        feed({isDown ? Phase::Down : Phase::Up, 0, pixelOf(event.button.x, event.button.y), {}, button});
    };
    switch (event.button.button) {
    case SDL_BUTTON_LEFT:
        return feedButton(0);
    case SDL_BUTTON_RIGHT:
        return feedButton(1);
    case SDL_BUTTON_MIDDLE:
        return feedButton(2);
    case SDL_BUTTON_X1: // "back"
        return Input::current().feedKey(Key::Escape, isDown);
    default:
        return;
    }
}

void Window::handleFinger(const SDL_Event& event)
{
    const SDL_TouchFingerEvent& finger = event.tfinger;
    // A finger keeps its number from its first event until it is lifted, and numbers aren't used
    // again: two fingers get 1 and 2, and when the first touches again it is 3.
    const auto [known, isNew] = m_fingers.try_emplace(finger.fingerId, m_lastFinger + 1);
    if (isNew)
        ++m_lastFinger;
    const Vec2 size(Camera::windowSize());
    const Phase phase = event.type == SDL_FINGERDOWN ? Phase::Down
        : event.type == SDL_FINGERUP                 ? Phase::Up
                                                     : Phase::Move;
    // SDL gives fingers as shares of the window, from the top; the engine counts pixels from the
    // bottom. In a window 1000 high, 0.25 becomes 750.
    feed({phase, known->second, {finger.x * size.x, (1 - finger.y) * size.y}, {}, 0});
    // Erased after the feed, which still reads the number through `known`.
    if (phase == Phase::Up)
        m_fingers.erase(known);
}

void Window::findGamepad()
{
    // Stops at the first that opens. While one is held, others that are plugged in change nothing.
    for (int i = 0; i < SDL_NumJoysticks() && !m_gamepad; ++i)
        if (SDL_IsGameController(i))
            m_gamepad = SDL_GameControllerOpen(i);
}

void Window::readGamepad()
{
    // An empty state goes to Input first, or the sticks and buttons held at the moment of
    // unplugging would stay held. Another gamepad that is connected takes over in the same frame.
    if (m_gamepad && !SDL_GameControllerGetAttached(m_gamepad)) {
        SDL_GameControllerClose(m_gamepad);
        m_gamepad = nullptr;
        Input::current().setGamepad({});
        findGamepad();
    }
    if (!m_gamepad)
        return;
    const auto axis = [this](SDL_GameControllerAxis which) {
        // The axis runs from -32768 to 32767, so its lowest value would come out slightly below -1
        // without the limit.
        return std::max(SDL_GameControllerGetAxis(m_gamepad, which) / 32767.f, -1.f);
    };
    const auto button = [this](SDL_GameControllerButton which) {
        return SDL_GameControllerGetButton(m_gamepad, which) != 0;
    };
    Gamepad held;
    held.isThere = true;
    // SDL's sticks grow downwards, the engine's upwards, as does the cross below.
    held.leftStick = {axis(SDL_CONTROLLER_AXIS_LEFTX), -axis(SDL_CONTROLLER_AXIS_LEFTY)};
    held.rightStick = {axis(SDL_CONTROLLER_AXIS_RIGHTX), -axis(SDL_CONTROLLER_AXIS_RIGHTY)};
    // Opposite directions pressed together cancel out to 0.
    held.cross.x = static_cast<float>(
        button(SDL_CONTROLLER_BUTTON_DPAD_RIGHT) - button(SDL_CONTROLLER_BUTTON_DPAD_LEFT));
    held.cross.y
        = static_cast<float>(button(SDL_CONTROLLER_BUTTON_DPAD_UP) - button(SDL_CONTROLLER_BUTTON_DPAD_DOWN));
    held.leftTrigger = axis(SDL_CONTROLLER_AXIS_TRIGGERLEFT);
    held.rightTrigger = axis(SDL_CONTROLLER_AXIS_TRIGGERRIGHT);
    held.south = button(SDL_CONTROLLER_BUTTON_A);
    held.east = button(SDL_CONTROLLER_BUTTON_B);
    held.start = button(SDL_CONTROLLER_BUTTON_START);
    held.leftShoulder = button(SDL_CONTROLLER_BUTTON_LEFTSHOULDER);
    held.rightShoulder = button(SDL_CONTROLLER_BUTTON_RIGHTSHOULDER);
    Input::current().setGamepad(held);
}

void Window::rumble(float strength, int milliseconds)
{
    if (!currentOrNone() || !current().m_gamepad)
        return;
    // A strength of 0 passes even without the focus, so that a running rumble can still be
    // stopped.
    if (strength > 0 && !App::current().hasFocus())
        return; // the player's hands may be at another game
    // Both motors get the same power: 0.5 gives 32767 of 65535, and anything above 1 gives the
    // full 65535.
    const auto power = static_cast<Uint16>(std::clamp(strength, 0.f, 1.f) * 0xFFFF);
    SDL_GameControllerRumble(current().m_gamepad, power, power, static_cast<Uint32>(milliseconds));
}

void Window::copyText(const std::string& text)
{
    SDL_SetClipboardText(text.c_str());
}

void Window::feed(const PointerEvent& event)
{
    Input::current().feed(event);
}

// Turns the system's points, counted from the top, into the engine's pixels, counted from the
// bottom. In a window of 800 by 600 points and 1600 by 1200 pixels, a click at (0, 599) gives (1,
// 1).
Vec2 Window::pixelOf(int x, int y) const
{
    Int2 points(1);
    SDL_GetWindowSize(m_device.window(), &points.x, &points.y);
    const Vec2 size(Camera::windowSize());
    // The middle of the pixel: a click on the lowest row lies inside the window.
    return {(static_cast<float>(x) + 0.5f) * size.x / static_cast<float>(points.x),
        size.y - (static_cast<float>(y) + 0.5f) * size.y / static_cast<float>(points.y)};
}

} // namespace eng
