#include "shop/screens/ShopGroupWidget.h"

#include "framework/IContext.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

void ShopGroupWidget::SetProducts(std::vector<ShopProductSettingsId> products)
{
    ShopProducts = std::move(products);
    std::vector<ShopProductSettingsId> offered;
    std::ranges::copy_if(ShopProducts, std::back_inserter(offered),
        [this](const ShopProductSettingsId& product) { return m_PurchaseService->IsOffered(product); });
    object().setActive(!offered.empty());
    const std::vector<ShopProductWidget*> tiles = PopulateChildWidgets(
        *m_ShopProductContent, *m_ShopProductWidget, offered.size(), Widgets(), Surplus::Hide);
    for (size_t i = 0; i < tiles.size(); ++i) {
        tiles[i]->object().setName(offered[i]->GetName());
        tiles[i]->SetProduct(offered[i]);
    }
}

} // namespace Corvane
