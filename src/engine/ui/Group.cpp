/*
 * Keeps the alpha, pointer and interaction rules for a subtree. Alpha and pointer changes ask the
 * canvas for a new picture, while interaction goes straight to the controls.
 */
#include "engine/ui/Group.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"

namespace eng {

void Group::attached()
{
    object().getOrAdd<Rectangle>();
}

void Group::changed()
{
    const Rectangle* rectangle = Rectangle::of(object());
    Canvas* canvas = rectangle ? rectangle->canvas() : nullptr;
    if (canvas && &canvas->object() != &object()) // a whole canvas fades without a new picture
        canvas->pictureChanged();
}

void Group::setAlpha(float alpha)
{
    if (m_alpha == alpha)
        return;
    m_alpha = alpha;
    changed();
}

void Group::setTakesPointers(bool takes)
{
    if (m_takesPointers == takes)
        return;
    m_takesPointers = takes;
    changed();
}

void Group::setInteractable(bool interactable)
{
    if (m_interactable == interactable)
        return;
    m_interactable = interactable;
    // Controls keep a look of their own, so each one below must be told; no new picture is asked
    // for here.
    std::vector<Control*> controls;
    object().below(controls);
    for (Control* control : controls)
        control->refreshLook();
}

} // namespace eng
