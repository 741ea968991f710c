#pragma once

#include "engine/ui/DropDown.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Gives the options of a drop-down their pictures. Another widget has filled in the texts by the next frame.
class DropdownImageFillerWidget final : public ScreenWidget {
    DESCRIBED(DropdownImageFillerWidget, ScreenWidget)
    FIELD(eng::Handle<eng::DropDown>, m_Dropdown);
    FIELD(std::vector<eng::AssetRef<eng::Sprite>>, m_DropDownIcons); // one for each option

public:
    size_t GetCount() const { return m_DropDownIcons.size(); }

private:
    void OnShow(bool) override { eng::detach(Fill()); }
    eng::Task<> Fill();
};

} // namespace Corvane
