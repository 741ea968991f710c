#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "shop/IPurchaseService.h"
#include "shop/IShopService.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Shows a part of any screen while one of some products can be had at a price that is announced.
class ShopProductAvailableWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(ShopProductAvailableWidget, ScreenWidget)
    FIELD(std::vector<ShopProductSettingsId>, m_ProductIds); // the first that can be had counts
    FIELD(eng::Handle<eng::Object>, m_GO);
    FIELD(eng::Handle<GuiButton>, m_Button); // leads to the product; may be none
    FIELD(bool, m_UseDirectBuyFlow) = false; // and buys it
    FIELD(bool, m_ShopOnlyBackAction) = true; // there, in place of the tabs
    ShopProductSettingsId m_AvailableProduct;

    void Initialize(IContext&) override
    {
        if (m_Button)
            m_Button->SetListener({this, &ShopProductAvailableWidget::OpenShop});
    }
    void OnShow(bool) override
    {
        Follow(Service<IPurchaseService>().ProductsChanged, {this, &ShopProductAvailableWidget::Refresh});
    }

    void Refresh()
    {
        const auto found = std::ranges::find_if(m_ProductIds, [this](const ShopProductSettingsId& product) {
            const ShopProductPriceTier* tier = Service<IPurchaseService>().CanBuyProduct(product).Tier;
            return tier && tier->m_IsAnnounced;
        });
        m_AvailableProduct = found == m_ProductIds.end() ? ShopProductSettingsId() : *found;
        m_GO->setActive(found != m_ProductIds.end() && Service<IShopService>().IsShopOpened());
    }

    void OpenShop()
    {
        ShopVisit visit = ShopVisit::For(m_AvailableProduct);
        visit.BuysAtOnce = m_UseDirectBuyFlow;
        visit.OnlyBackAction = m_ShopOnlyBackAction;
        Service<IShopService>().OpenShop(visit);
    }
};

} // namespace Corvane
