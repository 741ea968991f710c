#pragma once

#include "engine/base/Values.h"
#include "engine/objects/Callback.h"
#include "engine/types/Single.h"

namespace eng {

/// The program as its system sees it: whether somebody looks at it, and when it ends. Without a window it has
/// the focus and is never paused; tests say otherwise through the same doors as the window.
class App : public Single<App> {
public:
    bool isPaused() const { return m_isPaused; } // its window is minimised
    bool hasFocus() const { return m_hasFocus; }
    /// Also tell the components' hooks; the same answer twice is told once.
    void setPaused(bool isPaused);
    void setFocus(bool hasFocus);
    Notice<bool> paused, focused;

    /// Nobody can refuse. The frame that is running goes on to its end; nobody sees those that may follow, so
    /// the game rests as if its window were minimised.
    void quit();
    bool isQuitting() const { return m_isQuitting; }
    /// The same, since the game can't go on; whoever runs it tells the player why.
    void fail(const std::string& why);
    const std::string& failure() const { return m_failure; } // empty: none
    Notice<> quitWanted;
    /// The program ends: no task waits any longer, and everything else still stands.
    Notice<> ending;

    /// How full the device's memory is: 1 low, 2 medium, 3 high, 4 critical. The system says it, not the
    /// engine.
    Notice<int> memoryChanged;

    int memory() const { return m_memory; } // of the device, in megabytes; 0: unknown
    void setMemory(int megabytes) { m_memory = megabytes; }
    float dotsPerInch() const { return m_dotsPerInch; } // 0: unknown
    void setDotsPerInch(float dots) { m_dotsPerInch = dots; }
    /// The part of the window that no notch or rounded corner covers, in pixels.
    Rect safeArea() const;
    void setSafeArea(const std::optional<Rect>& pixels) { m_safeArea = pixels; } // none: all of the window

private:
    bool m_isPaused = false, m_hasFocus = true, m_isQuitting = false;
    std::string m_failure;
    int m_memory = 0;
    float m_dotsPerInch = 0;
    std::optional<Rect> m_safeArea;
};

} // namespace eng
