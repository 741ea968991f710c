#pragma once

#include "engine/objects/Callback.h"
#include "engine/ui/Control.h"

namespace eng {

/// On or off: switches, check boxes, tabs.
class Toggle : public Control, public PointerClickHandler, public SubmitHandler {
    DESCRIBED(Toggle, Control)
    FIELD(bool, m_isOn, storedAs("on")) = false;
    FIELD(Handle<Object>, m_onPart, storedAs("onPart")); // shown while it is on
    FIELD(Handle<Object>, m_offPart, storedAs("offPart")); // shown while it is off
    /// Of all toggles of one group, which lie below this object, one is on; only another one switches it off.
    FIELD(Handle<Object>, m_group, storedAs("group"));

public:
    bool isOn() const { return m_isOn; }
    void setOn(bool on);
    void setSilently(bool on); // without the notice
    void setGroup(Object* group) { m_group = group; }
    Notice<bool> changed;
    BINDABLE(changed)

    void pointerClicked(PointerData& pointer) override;
    void submitted(PointerData& pointer) override;
    void refreshLook(Showing showing = Showing::Animated) override;

private:
    void choose(); // what a tap does
    std::vector<Toggle*> othersThatAreOn() const; // in its group
};

} // namespace eng
