#include "castle/buildings/VendorScreen.h"
#include "inventory/widgets/PayButtonWidget.h"

namespace Corvane {

/// What a building has made, its next level, and a price to have the next piece at once.
class MineScreen final : public VendorScreen {
    DESCRIBED(MineScreen, VendorScreen)
    FIELD(eng::Handle<VendorUpgradeWidget>, m_Upgrade);
    FIELD(eng::Handle<TimerWidget>, m_NextTimerWidget); // to the next piece
    FIELD(eng::Handle<PayButtonWidget>, m_FinishNext);

    void Refresh() override
    {
        VendorScreen::Refresh();
        m_Upgrade->SetVendor(Vendor());
        const ResourceData* next = Buildings().GetVendor(Vendor()).InProgress();
        m_NextTimerWidget->SetEndTime(next ? next->m_TimeLeft : Deadline());
        m_FinishNext->SetProduct(next ? Vendor()->m_FinishProduct : ShopProductSettingsId());
        m_FinishNext->SetUse({.Items = {Buildings().GetVendorResource(Vendor())}});
    }
};

} // namespace Corvane
