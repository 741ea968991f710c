#include "castle/buildings/VendorScreen.h"
#include "framework/IContext.h"
#include "shop/IPurchaseService.h"

namespace Corvane {

/// What a building has made, its next level, and a price to have the next piece at once.
class MineScreen final : public VendorScreen {
    DESCRIBED(MineScreen, VendorScreen)
    FIELD(eng::Handle<VendorUpgradeWidget>, m_Upgrade);
    FIELD(eng::Handle<TimerWidget>, m_NextTimerWidget); // to the next piece
    FIELD(eng::Handle<GuiButton>, m_FinishNextButton);
    FIELD(eng::Handle<TextHandler>, m_FinishNextPrice);

    void Initialize(IContext& context) override
    {
        VendorScreen::Initialize(context);
        m_FinishNextButton->SetListener({this, &MineScreen::FinishNext});
    }

    void Refresh() override
    {
        VendorScreen::Refresh();
        m_Upgrade->SetVendor(Vendor());
        const ResourceData* next = Buildings().GetVendor(Vendor()).InProgress();
        m_NextTimerWidget->SetEndTime(next ? next->m_TimeLeft : eng::DateTime::min());
        const bool canHurry = next && !Vendor()->m_FinishProduct.IsEmpty();
        m_FinishNextButton->object().setActive(canHurry);
        if (canHurry)
            m_FinishNextPrice->SetText(
                Service<IPurchaseService>().GetPriceLabel(Vendor()->m_FinishProduct).Text);
    }

    void FinishNext() // the service hears of the purchase
    {
        eng::detach(Service<IPurchaseService>().BuyShopProduct(Vendor()->m_FinishProduct));
    }
};

} // namespace Corvane
