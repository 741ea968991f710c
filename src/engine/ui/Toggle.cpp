/*
 * Switches a state on or off and, within a group, switches off the others that are on. Clicks and
 * submits go through choose(), which in a group can only switch on.
 */
#include "engine/ui/Toggle.h"

namespace eng {

void Toggle::setOn(bool on)
{
    if (m_isOn == on)
        return;
    // Collected before setSilently, which switches them off, so that they could no longer be
    // found. The notices come once all states are settled.
    const std::vector<Toggle*> left = on ? othersThatAreOn() : std::vector<Toggle*>();
    setSilently(on);
    for (Toggle* other : left)
        other->changed.tell(false);
    changed.tell(on);
}

void Toggle::setSilently(bool on)
{
    if (on)
        for (Toggle* other : othersThatAreOn())
            other->setSilently(false);
    m_isOn = on;
    refreshLook();
}

std::vector<Toggle*> Toggle::othersThatAreOn() const
{
    std::vector<Toggle*> others;
    if (m_group)
        m_group->below(others, Inactive::Include);
    std::erase_if(others, [this](const Toggle* other) {
        // A group may have toggles of another group below it; those are left alone.
        return other == this || !other->isOn() || other->m_group.get() != m_group.get();
    });
    return others;
}

void Toggle::choose()
{
    setOn(m_group ? true : !m_isOn);
}

void Toggle::refreshLook(Showing showing)
{
    if (m_onPart.exists())
        m_onPart->setActive(m_isOn);
    if (m_offPart.exists())
        m_offPart->setActive(!m_isOn);
    Control::refreshLook(showing);
}

void Toggle::pointerClicked(PointerData& pointer)
{
    if (pointer.button == 0 && isUsable())
        choose();
}

void Toggle::submitted(PointerData&)
{
    if (isUsable())
        choose();
}

} // namespace eng
