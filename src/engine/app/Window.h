#pragma once

#include "engine/render/Device.h"
#include "engine/render/Renderer.h"

#include <chrono>
#include <unordered_map>

union SDL_Event;
struct _SDL_GameController;

namespace eng {

class Engine;
struct PointerEvent;

/// The system's date in 100 ns since the year 1: what an engine in real time starts with.
int64_t systemUtcTicks();

/// Their codes ("de"), the one that the player likes best first. Empty where the system doesn't tell.
std::vector<std::string> systemLanguages();

/// A question that the system asks, in a window of its own: it needs no engine and none of the game's files.
struct SystemQuestion {
    std::string title, text, yes, no;
};
bool ask(const SystemQuestion& question); // no, where nothing can be shown

/// Lets the engine run in real time, gives it what the player's hands do, and shows its frames. Without a
/// title it does the same unseen.
class Window : public Single<Window> {
public:
    Window(Engine& engine, const DeviceOptions& options);
    ~Window();

    /// Until somebody has called `App::quit`, and nobody holds the end.
    void run();

    bool isShown() const { return m_isShown; } // minimised or not; others are only for pictures
    void setIcon(const Texture& picture); // where the system lists windows
    void comeToFront(); // or, where the system doesn't allow that, asks the player to look

    int frameLimit() const { return m_frameLimit; }
    void setFrameLimit(int framesPerSecond) { m_frameLimit = std::max(framesPerSecond, 1); }
    /// How fine all windows draw, as `Renderer::setQuality` takes it.
    static void setQuality(int level) { s_quality = level; }
    /// Lets the gamepad tremble, as strongly as 0 to 1 says; without one or a window, nothing happens.
    static void rumble(float strength, int milliseconds);
    /// Lets the player paste it elsewhere.
    static void copyText(const std::string& text);

private:
    void frame(double step);
    void draw();
    void fit(); // takes over the window's size
    void handle(const SDL_Event& event);
    void handleWindow(const SDL_Event& event);
    void handleButton(const SDL_Event& event);
    void handleFinger(const SDL_Event& event);
    void findGamepad();
    void readGamepad();
    void feed(const PointerEvent& event);
    Vec2 pixelOf(int x, int y) const;

    Engine& m_engine;
    Device m_device;
    const bool m_isShown;
    Renderer m_renderer{m_device};
    std::unordered_map<int64_t, int64_t> m_fingers; // the system's ids and ours
    int64_t m_lastFinger = 0;
    _SDL_GameController* m_gamepad = nullptr; // the first that was there
    int m_frameLimit = 60;
    static inline int s_quality = 2;
};

} // namespace eng
