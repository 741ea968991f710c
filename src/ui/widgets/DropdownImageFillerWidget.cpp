#include "engine/tasks/Wait.h"
#include "engine/ui/DropDown.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Gives the options of a drop-down their pictures. Another widget has filled in the texts by the next frame.
class DropdownImageFillerWidget final : public ScreenWidget {
    DESCRIBED(DropdownImageFillerWidget, ScreenWidget)
    FIELD(eng::Handle<eng::DropDown>, m_Dropdown);
    FIELD(std::vector<eng::AssetRef<eng::Sprite>>, m_DropDownIcons); // one for each option

    void OnShow(bool) override { eng::detach(Fill()); }
    eng::Task<> Fill()
    {
        co_await eng::nextFrame(eng::life(*this));
        std::vector<eng::DropDownOption> options = m_Dropdown->options();
        if (options.size() != m_DropDownIcons.size()) {
            eng::logError("Dropdown icon count does not equal dropdown options count!", this);
            co_return;
        }
        for (size_t i = 0; i < options.size(); ++i)
            options[i].icon = m_DropDownIcons[i];
        const int value = m_Dropdown->value();
        m_Dropdown->setOptions(std::move(options));
        m_Dropdown->setSilently(value);
    }
};

} // namespace Corvane
