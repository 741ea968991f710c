#pragma once

#include "engine/objects/Callback.h"
#include "engine/ui/Control.h"

namespace eng {

/// A value on a line, from the left to the right or from the bottom up.
class Slider : public Control, public DragHandler {
    DESCRIBED(Slider, Control)
    FIELD(float, m_lowest, storedAs("lowest")) = 0;
    FIELD(float, m_highest, storedAs("highest")) = 1;
    FIELD(bool, m_isWhole, storedAs("whole")) = false; // whole numbers only
    FIELD(float, m_value, storedAs("value")) = 0;
    FIELD(bool, m_isVertical, storedAs("vertical")) = false;
    FIELD(Handle<Rectangle>, m_fill, storedAs("fill")); // its upper anchor follows the value
    FIELD(Handle<Rectangle>, m_handle, storedAs("handle")); // both its anchors do

public:
    float value() const { return m_value; }
    float share() const; // 0..1
    void setValue(float value);
    void setSilently(float value); // without the notice
    void setRange(float lowest, float highest); // also tells if the value has to change
    void setWhole(bool isWhole) { m_isWhole = isWhole; }
    Notice<float> changed;
    BINDABLE(changed)

    void pointerDown(PointerData& pointer) override;
    void dragged(PointerData& pointer) override;
    void refreshLook(Showing showing = Showing::Animated) override;

private:
    void follow(const PointerData& pointer);
    float allowed(float value) const;
};

} // namespace eng
