/*
 * Copies the drop-down's options a frame after the show, adds the icons by index and sets them
 * again, unless the counts differ.
 */
#include "ui/widgets/DropdownImageFillerWidget.h"

#include "engine/tasks/Wait.h"

namespace Corvane {

eng::Task<> DropdownImageFillerWidget::Fill()
{
    co_await eng::nextFrame(eng::life(*this));
    std::vector<eng::DropDownOption> options = m_Dropdown->options();
    if (options.size() != m_DropDownIcons.size()) {
        eng::logError("Dropdown icon count does not equal dropdown options count!", this);
        co_return;
    }
    for (size_t i = 0; i < options.size(); ++i)
        options[i].icon = m_DropDownIcons[i];
    // Kept across the replacement, and restored without telling listeners of a choice.
    const int value = m_Dropdown->value();
    m_Dropdown->setOptions(std::move(options));
    m_Dropdown->setSilently(value);
}

} // namespace Corvane
