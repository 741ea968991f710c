#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace eng {

struct DropDownOption {
    DESCRIBED(DropDownOption)
    FIELD(std::string, text);
    FIELD(AssetRef<Sprite>, icon);
};

class DropDown;

/// One option in an open list.
class DropDownItem final : public Button {
    DESCRIBED(DropDownItem, Button)
    FIELD(Handle<Label>, m_label, storedAs("label"));
    FIELD(Handle<Image>, m_icon, storedAs("icon"));
    FIELD(Handle<Object>, m_mark, storedAs("mark")); // shown on the chosen one

private:
    friend class DropDown;
    void show(DropDown& owner, int index);
    void click() override;

    Handle<DropDown> m_owner;
    int m_index = 0;
};

/// Shows one of several options and opens a list of them. A tap anywhere else closes it.
class DropDown : public Control, public PointerClickHandler, public SubmitHandler {
    DESCRIBED(DropDown, Control)
    FIELD(std::vector<DropDownOption>, m_options, storedAs("options"));
    FIELD(int, m_value, storedAs("value")) = 0;
    FIELD(Handle<Label>, m_label, storedAs("label"));
    FIELD(Handle<Image>, m_icon, storedAs("icon"));
    FIELD(Handle<Rectangle>, m_list, storedAs("list")); // switched on while it is open
    FIELD(Handle<DropDownItem>, m_item, storedAs("item")); // in the list; copied for each option

public:
    void setParts(Rectangle& list, DropDownItem& item);
    const std::vector<DropDownOption>& options() const { return m_options; }
    void setOptions(std::vector<DropDownOption> options);
    int value() const { return m_value; }
    void setValue(int value);
    void setSilently(int value); // without the notice
    Notice<int> changed;
    BINDABLE(changed)
    Notice<int> chosen; // by the player, who may want what is there already

    bool isOpen() const { return m_isOpen; }
    void open();
    void close();
    void refresh(); // shows the present options

    void pointerClicked(PointerData& pointer) override;
    void submitted(PointerData& pointer) override;

protected:
    void created() override;
    void disabled() override;

private:
    friend class DropDownItem;
    void choose(int index);
    void liftOntoScreen();

    bool m_isOpen = false;
    float m_lift = 0; // of the open list, in its parent's units
    std::vector<Handle<Object>> m_items;
    Handle<Object> m_curtain; // takes the taps beside the list
};

} // namespace eng
