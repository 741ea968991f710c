/*
 * Turns queued pointer, key and text events into state that holds for one frame. Feeding only
 * appends; advance drops what lasted a frame, takes over keys and text, and passes the queued
 * pointer events in order to handle. That updates the wheel or the main pointer, then the touches,
 * and tells the handler last, so the handler sees a state that already includes the event.
 */
#include "engine/input/Input.h"

namespace eng {

using Phase = PointerEvent::Phase;

void Input::loseFocus()
{
    for (const Touch& touch : m_touches)
        feed({Phase::Cancel, touch.id, touch.position, {}, 0});
    if (m_touches.empty() && m_main.isPressed)
        feed({Phase::Cancel, m_main.id, m_main.position, {}, 0});
    // Goes by index and copies the event, since feed appends to this same vector and may move its
    // storage. Counting down from the old size leaves out the cancels added here.
    for (size_t i = m_pointerEvents.size(); i-- > 0;) { // those that the game hasn't seen yet
        if (const PointerEvent event = m_pointerEvents[i]; event.phase == Phase::Down)
            feed({Phase::Cancel, event.id, event.position, {}, 0});
    }
    focusLost.tell();
}

void Input::advance()
{
    m_main.wasPressed = m_main.wasReleased = false;
    m_wheel = 0;
    // An ended touch stays listed through the frame of its Up or Cancel and leaves only now.
    std::erase_if(m_touches,
        [](const Touch& touch) { return touch.phase == Phase::Up || touch.phase == Phase::Cancel; });

    m_pressedKeys.clear();
    for (const auto& [key, down] : m_keyEvents)
        if (down)
            m_pressedKeys.push_back(key);
    m_keyEvents.clear();
    m_typed = std::exchange(m_text, {});

    m_now.clear();
    m_now.swap(m_pointerEvents); // what handlers feed waits for the next frame
    for (const PointerEvent& event : m_now)
        handle(event);
}

void Input::handle(const PointerEvent& event)
{
    if (event.phase == Phase::Scroll)
        m_wheel += event.scroll.y;
    else
        follow(event);
    if (event.id > 0) {
        const auto known = std::find_if(
            m_touches.begin(), m_touches.end(), [&](const Touch& t) { return t.id == event.id; });
        if (known != m_touches.end())
            *known = {event.id, event.phase, event.position};
        else if (event.phase == Phase::Down)
            m_touches.push_back({event.id, event.phase, event.position});
    }
    if (m_pointerHandler)
        guard(m_pointerHandler.thing(), [&] { m_pointerHandler(event); });
}

void Input::follow(const PointerEvent& event)
{
    // The old wasReleased is kept, so a release and a new press within one frame both show.
    if (event.phase == Phase::Down && !m_main.isPressed && event.button == 0) {
        m_main = {event.id, event.position, true, true, m_main.wasReleased};
        return;
    }
    if (event.id != m_main.id && m_main.isPressed)
        return;
    m_main.position = event.position;
    if (!m_main.isPressed)
        m_main.id = event.id;
    if ((event.phase == Phase::Up || event.phase == Phase::Cancel) && event.button == 0 && m_main.isPressed) {
        m_main.isPressed = false;
        m_main.wasReleased = true;
    }
}

bool Input::wasKeyPressed(Key key) const
{
    return std::find(m_pressedKeys.begin(), m_pressedKeys.end(), key) != m_pressedKeys.end();
}

} // namespace eng
