#include "engine/ui/Toggle.h"

namespace eng {

void Toggle::setOn(bool on)
{
    if (m_isOn == on)
        return;
    setSilently(on);
    changed.tell(on);
}

void Toggle::setSilently(bool on)
{
    m_isOn = on;
    refreshLook();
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
        setOn(!m_isOn);
}

void Toggle::submitted(PointerData&)
{
    if (isUsable())
        setOn(!m_isOn);
}

} // namespace eng
