#include "framework/IContext.h"
#include "shop/deals/DealShopSystem.h"
#include "shop/screens/ShopGroupWidget.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// Shows what a travelling merchant has brought, and when other things come.
class DealShopWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(DealShopWidget, ScreenWidget)
    FIELD(DealShopSettingId, m_SystemSettingId);
    FIELD(eng::Handle<ShopGroupWidget>, m_Content); // hidden while the merchant is away
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);
    DealShopSystem* m_DealShopSystem = nullptr;

    void Initialize(IContext& context) override
    {
        m_DealShopSystem = context.Services().Require<DealShopSystem>();
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_DealShopSystem->UpdateSystem(m_SystemSettingId);
        ShowProducts();
        return eng::finished();
    }
    void OnUpdate(float, bool) override
    {
        if (m_DealShopSystem->UpdateSystem(m_SystemSettingId))
            ShowProducts();
    }

    void ShowProducts()
    {
        m_TimerWidget->SetEndTime(m_DealShopSystem->GetEndTime(m_SystemSettingId));
        m_Content->SetProducts(m_DealShopSystem->IsSystemActive(m_SystemSettingId)
                ? m_DealShopSystem->GetCurrentProducts(m_SystemSettingId)
                : std::vector<ShopProductSettingsId>());
    }
};

} // namespace Corvane
