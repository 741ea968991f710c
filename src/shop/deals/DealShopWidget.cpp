#include "framework/IContext.h"
#include "shop/deals/DealShopSystem.h"
#include "shop/screens/ShopGroupWidget.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// Shows what a travelling merchant has brought, and when other things come.
class DealShopWidget final : public ScreenWidget {
    DESCRIBED(DealShopWidget, ScreenWidget)
    FIELD(DealShopSettingId, m_SystemSettingId);
    FIELD(eng::Handle<ShopGroupWidget>, m_Content); // hidden while the merchant is away
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        Service<DealShopSystem>().UpdateSystem(m_SystemSettingId);
        ShowProducts();
        return eng::finished();
    }
    void OnUpdate(float, bool) override
    {
        if (Service<DealShopSystem>().UpdateSystem(m_SystemSettingId))
            ShowProducts();
    }

    void ShowProducts()
    {
        auto& dealShopSystem = Service<DealShopSystem>();
        m_TimerWidget->SetEndTime(dealShopSystem.GetEndTime(m_SystemSettingId));
        m_Content->SetProducts(dealShopSystem.IsSystemActive(m_SystemSettingId)
                ? dealShopSystem.GetCurrentProducts(m_SystemSettingId)
                : std::vector<ShopProductSettingsId>());
    }
};

} // namespace Corvane
