/*
 * Derives whether a component runs from its own switch, its creation and its object's activity,
 * and tells it only about changes.
 */
#include "engine/objects/Component.h"

#include "engine/base/Log.h"
#include "engine/objects/Scene.h"

namespace eng {

void Component::setEnabled(bool enabled)
{
    m_enabled = enabled;
    refreshRunning();
}

void Component::refreshRunning()
{
    const bool running = m_enabled && m_wasCreated && m_object->m_active;
    if (running == m_running)
        return;
    // Stored before the call, so that a nested setEnabled() compares with the new state.
    m_running = running;
    if (running)
        Scenes::current().joinUpdates(*this);
    guard(this, [this, running] { running ? enabled() : disabled(); });
}

} // namespace eng
