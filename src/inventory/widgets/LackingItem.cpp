#include "inventory/widgets/LackingItem.h"

#include "framework/IContext.h"
#include "shop/IShopService.h"
#include "shop/ShopCommonSetting.h"
#include "ui/tooltips/Tooltip.h"

namespace Corvane {

void LeadToMore(IContext& context, const ItemSettingsID& lacking, eng::Object& price)
{
    const auto& shop = context.Settings<ShopCommonSetting>();
    const bool isSold
        = !shop.GetSuggestedProduct(lacking).IsEmpty() || !shop.GetSuggestedScenery(lacking).IsEmpty();
    if (isSold && context.Service<IShopService>().IsShopOpened())
        return context.Service<IShopService>().OpenShop(ShopVisit::For(lacking));
    TooltipScreenSceneryData told = TooltipScreenSceneryData::Of({lacking});
    told.Anchor = &eng::Rectangle::require(price);
    ShowTooltip(context, std::move(told));
}

} // namespace Corvane
