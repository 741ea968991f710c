/*
 * Gives a control a `clicked` notice, told by click(); an override must call the base version to
 * keep telling it.
 */
#pragma once

#include "engine/objects/Callback.h"
#include "engine/ui/Control.h"

namespace eng {

class Button : public Control, public PointerClickHandler, public SubmitHandler {
    DESCRIBED(Button, Control)

public:
    Notice<> clicked;
    BINDABLE(clicked)

    void pointerClicked(PointerData& pointer) override;
    void submitted(PointerData& pointer) override;

protected:
    virtual void click() { clicked.tell(); }
};

} // namespace eng
