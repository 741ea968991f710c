/*
 * Keeps the program's state and tells others when it changes. The flag is set before anybody hears
 * of it, and the scenes hear before the subscribers. Quitting pauses on its way, and failing is
 * quitting with a reason.
 */
#include "engine/app/App.h"

#include "engine/objects/Scene.h"
#include "engine/render/Camera.h"

namespace eng {

void App::setPaused(bool isPaused)
{
    if (std::exchange(m_isPaused, isPaused) == isPaused)
        return;
    Scenes::current().tellPaused(isPaused);
    paused.tell(isPaused);
}

void App::setFocus(bool hasFocus)
{
    if (std::exchange(m_hasFocus, hasFocus) == hasFocus)
        return;
    Scenes::current().tellFocused(hasFocus);
    focused.tell(hasFocus);
}

void App::quit()
{
    if (std::exchange(m_isQuitting, true))
        return;
    setPaused(true);
    quitWanted.tell();
}

void App::fail(const std::string& why)
{
    // Stored first, so that those who hear `quitWanted` can already read it.
    m_failure = why;
    quit();
}

Rect App::safeArea() const
{
    const Vec2 window(Camera::windowSize());
    return m_safeArea.value_or(Rect{0, 0, window.x, window.y});
}

} // namespace eng
