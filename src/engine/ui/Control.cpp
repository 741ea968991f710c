/*
 * Works out whether a control is normal, pressed or disabled and shows it on the graphics of its
 * tree. The pointer handlers set two flags, from which `state` is derived anew at each call.
 * `changeState` compares the result with the state last shown and refreshes the look only if they
 * differ.
 */
#include "engine/ui/Control.h"

#include "engine/ui/Group.h"
#include "engine/ui/Image.h"

namespace eng {

void Control::created()
{
    if (!m_target.exists())
        m_target = object().get<Graphic>();
}

void Control::enabled()
{
    refreshLook(Showing::AtOnce);
}

void Control::disabled()
{
    // Otherwise a control that is switched off while held would come back pressed.
    m_isDown = m_isInside = false;
    refreshLook(Showing::AtOnce);
}

void Control::afterReading()
{
    if (isRunning())
        refreshLook(Showing::AtOnce);
}

bool Control::isUsable() const
{
    if (!m_interactable || !isRunning())
        return false;
    // One running or enabled group that isn't interactable is enough, on this object or anywhere
    // above; disabled groups don't count.
    for (const Object* above = &object(); above; above = above->parent())
        if (const Group* group = above->get<Group>(); group && group->isEnabled() && !group->isInteractable())
            return false;
    return true;
}

void Control::setInteractable(bool interactable)
{
    if (m_interactable == interactable)
        return;
    m_interactable = interactable;
    changeState();
}

ControlState Control::state() const
{
    if (!isUsable())
        return ControlState::Disabled;
    return isPressed() ? ControlState::Pressed : ControlState::Normal;
}

void Control::changeState()
{
    if (state() != m_shown)
        refreshLook();
}

void Control::refreshLook(Showing showing)
{
    // `state` would say Disabled for a control that isn't running.
    m_shown = isRunning() ? state() : ControlState::Normal;
    if (Graphic* target = m_target.get()) {
        const bool isPressed = m_shown == ControlState::Pressed,
                   isDisabled = m_shown == ControlState::Disabled;
        target->setTint(isPressed ? m_pressedTint : isDisabled ? m_disabledTint : Colour());
        // In the normal state this takes the state's sprite off again. An image is left alone if
        // the control has neither sprite.
        if (Image* image = as<Image>(target); image && (m_pressedSprite || m_disabledSprite))
            image->setStateSprite(isPressed ? m_pressedSprite.share()
                    : isDisabled            ? m_disabledSprite.share()
                                            : nullptr);
    }
    showBelow(object(), m_shown, showing);
}

void Control::showBelow(Object& object, ControlState state, Showing showing)
{
    const Control* control = object.get<Control>();
    if (control && control != this)
        return; // what belongs to another control shows that one's state
    for (Component* component : object.components())
        if (Graphic* graphic = as<Graphic>(component))
            graphic->showState(state, showing);
    for (Object* child : object.children())
        showBelow(*child, state, showing);
}

void Control::pointerDown(PointerData& pointer)
{
    if (pointer.button != 0)
        return;
    // A press counts as inside even if no entering was told before.
    m_isDown = m_isInside = true;
    changeState();
}

void Control::pointerUp(PointerData&)
{
    m_isDown = false;
    changeState();
}

void Control::pointerEntered(PointerData&)
{
    m_isInside = true;
    changeState();
}

void Control::pointerLeft(PointerData&)
{
    // m_isDown stays, so a held pointer that comes back shows the control pressed again.
    m_isInside = false;
    changeState();
}

} // namespace eng
