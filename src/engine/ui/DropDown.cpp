/*
 * Shows the chosen option of a drop-down and opens a list with a copy of the pattern item for each
 * option. A click on an item goes through `choose`, which closes the list and sets the value.
 * While the list is open, a curtain over the root canvas takes the taps beside it. New values and
 * options pass through `refresh`, which keeps the value in range and rebuilds an open list.
 */
#include "engine/ui/DropDown.h"

#include "engine/ui/Canvases.h"

namespace eng {

namespace {

constexpr int ListOrder = 30'000; // above all that screens use

/// Closes the list of a drop-down when something beside it is tapped.
class DropDownCurtain final : public Component, public PointerClickHandler {
    DESCRIBED(DropDownCurtain, Component)
public:
    Handle<DropDown> m_Owner;
    void pointerClicked(PointerData&) override
    {
        if (m_Owner.exists())
            m_Owner->close();
    }
};

} // namespace

void DropDownItem::show(DropDown& owner, int index)
{
    m_owner = &owner;
    m_index = index;
    const DropDownOption& option = owner.options()[static_cast<size_t>(index)];
    if (m_label.exists())
        m_label->setText(option.text);
    if (m_icon.exists()) {
        m_icon->setSprite(option.icon);
        m_icon->object().setActive(!option.icon.isEmpty() || option.icon);
    }
    if (m_mark.exists())
        m_mark->setActive(index == owner.value());
}

void DropDownItem::click()
{
    if (m_owner.exists())
        m_owner->choose(m_index);
    Button::click();
}

void DropDown::created()
{
    Control::created();
    if (m_list.exists() && m_item.exists())
        setParts(*m_list, *m_item);
    refresh();
}

void DropDown::setParts(Rectangle& list, DropDownItem& item)
{
    m_list = &list;
    m_item = &item;
    list.object().setActive(false);
    item.object().setActive(false);
}

void DropDown::disabled()
{
    // The curtain lies below the root canvas, not in this object's tree, and would stay behind.
    close();
    Control::disabled();
}

// --- the value

void DropDown::setOptions(std::vector<DropDownOption> options)
{
    m_options = std::move(options);
    refresh();
}

void DropDown::setValue(int value)
{
    const int before = m_value;
    setSilently(value);
    // Compared after clamping: with three options and the value 2, setting 7 gives 2 again and no
    // notice.
    if (m_value != before)
        changed.tell(m_value);
}

void DropDown::setSilently(int value)
{
    m_value = value;
    refresh();
}

void DropDown::refresh()
{
    // Without options the upper limit is 0 rather than -1, since std::clamp needs limits in order.
    m_value = std::clamp(m_value, 0, std::max(0, static_cast<int>(m_options.size()) - 1));
    const DropDownOption option
        = m_options.empty() ? DropDownOption() : m_options[static_cast<size_t>(m_value)];
    if (m_label.exists())
        m_label->setText(option.text);
    if (m_icon.exists()) {
        m_icon->setSprite(option.icon);
        m_icon->object().setActive(!option.icon.isEmpty() || option.icon);
    }
    if (m_isOpen) { // anew, with the new options
        close();
        open();
    }
}

void DropDown::choose(int index)
{
    // Closed first, or `refresh` would build the list again for the new value.
    close();
    setValue(index);
    chosen.tell(index);
}

// --- the list

void DropDown::open()
{
    if (m_isOpen || !m_list.exists() || !m_item.exists() || !isUsable())
        return;
    m_isOpen = true;
    // Old items go here and not in `close`, which runs in the middle of an item's own click.
    for (const Handle<Object>& old : std::exchange(m_items, {}))
        destroy(old);
    Object& pattern = m_item->object();
    for (int i = 0; i < static_cast<int>(m_options.size()); ++i) {
        auto& item = copy(*m_item, pattern.parent());
        // Filled while still switched off; the pattern itself stays off.
        item.show(*this, i);
        item.object().setActive(true);
        m_items.push_back(&item.object());
    }
    m_list->object().getOrAdd<Canvas>().setOrder(ListOrder);
    m_list->object().setActive(true);

    if (!m_curtain.exists()) {
        // Its order is one below the list's, 29,999 against 30,000, so the items get their taps
        // first.
        Rectangle& curtain = createElement("curtain", rectangle().canvas()->root().object());
        curtain.stretch();
        curtain.object().add<Image>().setAlpha(0);
        curtain.object().add<DropDownCurtain>().m_Owner = this;
        curtain.object().add<Canvas>().setOrder(ListOrder - 1);
        m_curtain = &curtain.object();
    }
    m_curtain->setActive(true);
    liftOntoScreen();
}

/// A long list may reach below it.
void DropDown::liftOntoScreen()
{
    // The corners are read right below, and the new items may have changed the list's size.
    Canvases::current().layoutNow(m_list.get());
    const float bottom = m_list->canvas()->root().rectangle().corners()[0].y;
    // If the screen ends at 0 and the list at -120, 120 are hidden; with a parent scale of 2 the
    // lift is 60. A list that fits gets 0.
    const float hidden = std::max(bottom - m_list->corners()[0].y, 0.f);
    m_lift = hidden / m_list->object().parent()->scale().y;
    m_list->setPosition(m_list->position() + Vec2(0, m_lift));
}

void DropDown::close()
{
    // A repeated call ends here, so the lift is taken back just once for each opening.
    if (!std::exchange(m_isOpen, false))
        return;
    if (m_list.exists()) {
        m_list->object().setActive(false);
        m_list->setPosition(m_list->position() - Vec2(0, m_lift));
    }
    destroy(m_curtain);
}

void DropDown::pointerClicked(PointerData& pointer)
{
    if (pointer.button == 0)
        m_isOpen ? close() : open();
}

void DropDown::submitted(PointerData&)
{
    // Unlike a click, this leaves an open list open.
    open();
}

} // namespace eng
