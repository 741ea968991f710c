/*
 * Passes clicks of button 0 and submits to click() while the control is usable.
 */
#include "engine/ui/Button.h"

namespace eng {

void Button::pointerClicked(PointerData& pointer)
{
    if (pointer.button == 0 && isUsable())
        click();
}

void Button::submitted(PointerData&)
{
    if (isUsable())
        click();
}

} // namespace eng
