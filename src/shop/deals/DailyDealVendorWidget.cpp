#include "framework/IContext.h"
#include "shop/deals/DailyDealService.h"
#include "shop/screens/ShopGroupWidget.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// Shows what a vendor of daily deals sells, for how long, and what other products cost.
class DailyDealVendorWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(DailyDealVendorWidget, ScreenWidget)
    FIELD(DailyDealVendorSettingId, m_VendorSettingId);
    FIELD(eng::Handle<ShopGroupWidget>, m_Content);
    FIELD(eng::Handle<PayButtonWidget>, m_ManualRefreshButton);
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);

    void Initialize(IContext&) override
    {
        m_ManualRefreshButton->Bought.add({this, &DailyDealVendorWidget::UpdateData});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        UpdateData();
        return eng::finished();
    }
    void OnUpdate(float, bool) override
    {
        if (!m_TimerWidget->IsRunning())
            UpdateData(); // a new day has begun in the shop
    }

    void UpdateData()
    {
        auto& dailyDealService = Service<DailyDealService>();
        dailyDealService.UpdateVendor(m_VendorSettingId);
        m_TimerWidget->SetEndTime(dailyDealService.GetVendorEndTime(m_VendorSettingId));
        m_Content->SetProducts(dailyDealService.GetCurrentShopProducts(m_VendorSettingId));
        m_ManualRefreshButton->SetProduct(m_VendorSettingId->RerollShopProduct);
    }
};

} // namespace Corvane
