#include "framework/IContext.h"
#include "shop/IShopService.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {

/// Leads to where an item is sold.
class OpenShopButtonWidget final : public ActionButtonWidget {
    DESCRIBED(OpenShopButtonWidget, ActionButtonWidget)
    FIELD(ItemSettingsID, m_Item);
    IShopService* m_ShopService = nullptr;

    void OnInitialize(IContext& context) override
    {
        m_ShopService = context.Services().Require<IShopService>();
    }
    eng::Task<> Act() override
    {
        m_ShopService->OpenShop(ShopVisit::For(m_Item));
        return eng::finished();
    }
};

} // namespace Corvane
