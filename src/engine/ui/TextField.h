#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Label.h"

namespace eng {

/// A line that players type. It is shown raw: whatever they write, it is text.
class TextField : public Control, public PointerClickHandler, public SubmitHandler {
    DESCRIBED(TextField, Control)
    FIELD(Handle<Label>, m_label, storedAs("label"));
    FIELD(Handle<Object>, m_hint, storedAs("hint")); // shown while the field is empty
    FIELD(Handle<Rectangle>, m_caret, storedAs("caret")); // below the label
    FIELD(std::string, m_value, storedAs("value"));
    FIELD(int, m_limit, storedAs("limit")) = 0; // in UTF-16 units; 0: none

public:
    const std::string& value() const { return m_value; }
    void setValue(std::string_view value);
    void setSilently(std::string_view value); // without the notice
    void setLimit(int units) { m_limit = units; }

    bool hasFocus() const { return m_hasFocus; }
    void focus();
    void leave();

    Notice<const std::string&> changed;
    BINDABLE(changed)
    Notice<const std::string&> submittedText; // Enter
    BINDABLE(submittedText)
    Notice<const std::string&> focusLost;
    BINDABLE(focusLost)

    void pointerClicked(PointerData& pointer) override;
    void submitted(PointerData& pointer) override;
    void refreshLook(Showing showing = Showing::Animated) override;

protected:
    void disabled() override;
    void update() override;

private:
    void type(std::string_view text);
    void erase(size_t from, size_t to);
    void edit(std::string value, size_t caret);
    size_t step(size_t from, int way) const; // to the next character's first byte
    void placeCaret();

    bool m_hasFocus = false;
    std::string m_valueBefore; // the focus came: Escape gives it back
    size_t m_caretAt = 0; // in bytes
};

} // namespace eng
