#include "framework/IContext.h"
#include "shop/IShopService.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {

/// Leads to where an item is sold.
class OpenShopButtonWidget final : public ActionButtonWidget {
    DESCRIBED(OpenShopButtonWidget, ActionButtonWidget)
    FIELD(ItemSettingsID, m_Item);
    FIELD(bool, m_UseDirectBuyFlow) = false; // and buys what is suggested for it
    FIELD(bool, m_OnlyBackAction) = false; // there, in place of the tabs

    eng::Task<> Act() override
    {
        ShopVisit visit = ShopVisit::For(m_Item);
        visit.BuysAtOnce = m_UseDirectBuyFlow;
        visit.OnlyBackAction = m_OnlyBackAction;
        Service<IShopService>().OpenShop(visit);
        return eng::finished();
    }
};

} // namespace Corvane
