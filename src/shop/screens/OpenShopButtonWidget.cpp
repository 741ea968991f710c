#include "framework/IContext.h"
#include "shop/IShopService.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {

/// Leads to where an item is sold.
class OpenShopButtonWidget final : public ActionButtonWidget {
    DESCRIBED(OpenShopButtonWidget, ActionButtonWidget)
    FIELD(ItemSettingsID, m_Item);

    eng::Task<> Act() override
    {
        Service<IShopService>().OpenShop(ShopVisit::For(m_Item));
        return eng::finished();
    }
};

} // namespace Corvane
